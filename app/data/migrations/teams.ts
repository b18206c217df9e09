import { schemaMigration } from './schemaMigration';
import { createMissingTable, inTurn } from './steps';

// Synchronisation then fetches every team again, with its workouts.
export const Create_TeamWorkout = schemaMigration('Create_TeamWorkout', 1597861462204, [
  createMissingTable(
    'TeamWorkout',
    `teamId int
     workoutId int
     CONSTRAINT PrimaryKey PRIMARY KEY (teamId, workoutId)`,
  ),
  inTurn('DELETE FROM Team', 'DELETE FROM TeamMember'),
]);
