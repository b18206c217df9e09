/**
 * The outside services to which planned workouts are pushed, as rows and the web service number them. The enumeration
 * of the same name among the shared ones holds their names as texts.
 */
export enum ExternalWorkoutProviderType {
  Garmin = 0,
  Wahoo = 6,
  Hammerhead = 7,
  Stages = 9,
  Apple = 13,
}
