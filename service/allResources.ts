import { credentialResources } from './accounts/credentials';
import { memberDate, members } from './accounts/members';
import { timeZones } from './accounts/timeZones';
import { applicationLogResources } from './logs/applicationLogs';
import { realtimeLogging } from './logs/realtimeLogging';
import { internalActivity } from './resources/career';
import { cyclingRungmarkDecay } from './resources/cyclingRungmarks';
import { genders } from './resources/genders';
import { massUpdates } from './resources/massUpdates';
import type { Resource } from './server/Resource';
import { memberSettings, settings } from './settings/settings';
import { workoutFavorite, workoutFavorites } from './workouts/workoutFavorites';

export const allResources: readonly Resource[] = [
  { path: 'v1/ping', isOpen: true, get: () => ({ body: 'pong' }) },
  members,
  memberDate,
  ...credentialResources,
  memberSettings,
  settings,
  timeZones,
  realtimeLogging,
  ...applicationLogResources,
  internalActivity,
  cyclingRungmarkDecay,
  massUpdates,
  genders,
  workoutFavorites,
  workoutFavorite,
];
