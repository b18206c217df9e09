/*
 * Gathers the resources of the service's areas into one flat list, in which each entry holds a
 * path and the handlers for the methods that it answers. The handlers themselves live in the
 * imported modules, apart from the ping. The tests beside it walk through this same list, so a
 * resource that is added here is also tried with another rider's token and with garbage.
 */
import { credentialResources } from './accounts/credentials';
import { rideSyncResources } from './accounts/rideSync';
import { timeZones } from './accounts/timeZones';
import { activityResources } from './activities/activities';
import { workoutRecordResources } from './activities/workoutRecords';
import { annotations } from './calendar/annotations';
import { dayColorResources } from './calendar/dayColors';
import { recurrenceResources } from './calendar/recurrences';
import { symptomTracking } from './calendar/symptomTracking';
import { catalogueResources } from './catalogue/catalogue';
import { detectionResources } from './detection/detection';
import { levelResources } from './levels/levels';
import { applicationLogResources } from './logs/applicationLogs';
import { realtimeLogging } from './logs/realtimeLogging';
import { memberResources } from './members';
import { adaptationResources } from './plans/adaptation/adaptation';
import { adaptationHistoryResources } from './plans/adaptationHistory';
import { blueprintResources } from './plans/blueprint';
import { prime } from './prime';
import { returnedRowResources } from './returnedRows';
import { plannedActivityGroups, stageRaces } from './scheduling/groups';
import { plannedActivityResources } from './scheduling/plannedActivities';
import { seriesChanges } from './scheduling/seriesChanges';
import { weekResources } from './scheduling/weeks';
import type { Resource } from './server/Resource';
import { memberSettings, settings } from './settings/settings';
import { surveyResources } from './surveys/surveys';
import { massUpdates } from './synchronisation/MassUpdate';
import { watchResources } from './watch/watch';
import { alternates } from './workouts/alternates';
import { groupWorkoutResources } from './workouts/groupWorkouts';
import { suggestions } from './workouts/suggestions';
import { teams } from './workouts/teams';
import { favoriteResources } from './workouts/workoutFavorites';

/**
 * Modules that export several resources are spread, and those that export a single one stand as
 * they are: plannedActivityGroups and stageRaces come from one module, yet are two separate
 * entries. The ping answers with a fixed text and reads nothing from the request. A new resource
 * that stores rows also needs a right body in WRITES of the test, or its rows are not among those
 * that the test writes and compares.
 */
export const allResources: readonly Resource[] = [
  { path: 'v1/ping', isOpen: true, get: () => ({ body: 'pong' }) },
  ...memberResources,
  ...credentialResources,
  timeZones,
  ...rideSyncResources,
  memberSettings,
  settings,
  prime,
  massUpdates,
  ...returnedRowResources,
  ...blueprintResources,
  ...catalogueResources,
  ...favoriteResources,
  teams,
  ...workoutRecordResources,
  ...activityResources,
  ...plannedActivityResources,
  ...recurrenceResources,
  plannedActivityGroups,
  seriesChanges,
  stageRaces,
  ...weekResources,
  ...adaptationResources,
  ...adaptationHistoryResources,
  ...dayColorResources,
  alternates,
  suggestions,
  annotations,
  symptomTracking,
  ...surveyResources,
  ...levelResources,
  ...detectionResources,
  ...watchResources,
  ...applicationLogResources,
  realtimeLogging,
  ...groupWorkoutResources,
];
