/**
 * The permission states that the app knows, and the two functions that turn a native text into one
 * of them. Both compare the exact text and throw when nothing matches, so callers never receive an
 * unknown state.
 */
export enum WorkoutKitAuthState {
  NotDetermined = 'notDetermined',
  Authorized = 'authorized',
  Denied = 'denied',
  Restricted = 'restricted',
}

export enum PushNotificationStatus {
  NotDetermined = 'notDetermined',
  Denied = 'denied',
  Authorized = 'authorized',
  Provisional = 'provisional',
  Ephemeral = 'ephemeral',
}

/** Refuses "restricted" too: no screen knows what to offer a rider who may not decide. */
export function toWorkoutKitAuthState(text: unknown): WorkoutKitAuthState {
  const state = Object.values(WorkoutKitAuthState).find((known) => known === text);
  if (state && state !== WorkoutKitAuthState.Restricted) return state;
  throw new Error(`<AppleWorkoutService> unknown or unhandled auth state '${String(text)}'`);
}

export function toPushNotificationStatus(text: unknown): PushNotificationStatus {
  // Compares with the values, not the member names: "denied" is found, "Denied" throws. No status
  // is refused here.
  const status = Object.values(PushNotificationStatus).find((known) => known === text);
  if (status) return status;
  throw new Error(`<AppleWorkoutKitService> unknown or unhandled push notification status '${String(text)}'`);
}
