import { slot } from './slot';

/** The primary side panel that connects the watch and Health. Offer it only where `useCanUseWorkoutKit` says so. */
export const AppleSyncSetupOverview = slot('AppleSyncSetupOverview');

/** The slides that introduce the watch, in a full-screen modal. */
export const AppleSyncIntro = slot('AppleSyncIntro');

/** Invites the rider to connect the watch, above an outside workout's details. */
export const AppleSyncSetupCTA = slot('AppleSyncSetupCTA', null);

/** Puts an outside workout on the watch. It shows once the rider has given the permission. */
export const PushToAppleWatchButton = slot<{ readonly workoutId: number }>('PushToAppleWatchButton', null);
