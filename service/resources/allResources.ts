/*
 * Gathers the resources of this folder into one typed list, each with its own path and handlers. A
 * resource that is added to the folder must be entered here as well to be part of it.
 */
import type { Resource } from '../server/Resource';
import { applicationLog, applicationLogBlocks, applicationLogCompletion } from './applicationLogs';
import { internalActivity } from './career';
import { emailChange, passwordChange, usernameChange } from './credentials';
import { cyclingRungmarkDecay } from './cyclingRungmarks';
import { genders } from './genders';
import { massUpdates } from './massUpdates';
import { memberDate, members } from './members';
import { ping } from './ping';
import { realtimeLogging } from './realtimeLogging';
import { memberSettings, settings } from './settings';
import { timeZones } from './timeZones';
import { workoutFavorite, workoutFavorites } from './workoutFavorites';

/**
 * The path with :name also fits the word stream, but the two share no method: one has head and
 * get, the other post.
 */
export const allResources: readonly Resource[] = [
  ping,
  members,
  memberDate,
  emailChange,
  usernameChange,
  passwordChange,
  memberSettings,
  settings,
  timeZones,
  realtimeLogging,
  applicationLog,
  applicationLogBlocks,
  applicationLogCompletion,
  internalActivity,
  cyclingRungmarkDecay,
  massUpdates,
  genders,
  workoutFavorites,
  workoutFavorite,
];
