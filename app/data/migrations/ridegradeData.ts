/**
 * The ratings that come with the application: those of the two field tests, the catalogue workouts whose ids never
 * change. Synchronisation brings the others. Every value is a text, which the columns turn into what they hold.
 */
export const ridegradeData = `
INSERT INTO 'Ridegrade' (id, workoutId, progressionId, isPrimary, updated, value) VALUES
('1', '1270', '83', '1', '2022-11-17T20:19:47.3210492', '5.0'),
('2', '1270', '33', '0', '2022-11-17T20:19:47.3210492', '2.1'),
('3', '1271', '83', '1', '2022-11-17T20:19:47.3210492', '5.4'),
('4', '1271', '85', '0', '2022-11-17T20:19:47.3210492', '3.2')`;
