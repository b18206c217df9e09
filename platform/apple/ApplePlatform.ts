/** The phone's health and watch-workout module. It answers a question with an array whose first element counts. */
export interface AppleWorkoutModule {
  requestHealthKitAuthorization(): Promise<void>;
  /** Tells when Health access was first requested, and so starts the observer of workouts recorded in Health. */
  setHealthKitPermissionsRequestDate(isoTime: string): Promise<void>;
  shouldRequestHealthKitAuthorization(): Promise<readonly [boolean]>;
  getWorkoutKitAuthorizationState(): Promise<readonly [string]>;
  /** Answers "notDetermined" when no watch is paired. */
  requestWorkoutKitAuthorization(): Promise<readonly [string]>;
  scheduleWorkout(workoutId: number): Promise<void>;
  /** Brings the watch in line with the planned workouts, and keeps the ledger of what is on it. */
  schedulePlannedWorkouts(): Promise<void>;
  removeAllWorkouts(): Promise<void>;
  pushNotificationStatus(): Promise<readonly [string]>;
  /** From this call on, every change of the watch permission raises an event. */
  startAuthListener(): Promise<void>;
  /** Resolves with the paths of the module's own logs when they are ready. */
  processIosLogs(): Promise<readonly string[]>;
}

export interface EventEmitterModule {
  addListener(type: string, listener: (data: unknown) => void): () => void;
  /** Makes the native side raise an event, to test that events reach the application. */
  triggerEvent(type: string, payload: { readonly data: unknown }): void;
}

/** What only iOS gives. No browser has any of it. */
export interface ApplePlatform {
  /** As 17 or "16.7.2". */
  readonly version: string | number;
  readonly workouts: AppleWorkoutModule;
  readonly events: EventEmitterModule;
  openSystemLink(link: 'itms-watchs://' | 'App-Prefs:HEALTH&path=SOURCES'): void;
}

const FIRST_VERSION_WITH_WORKOUT_KIT = 17;

export function isMinIOSVersion(platform: ApplePlatform | null): boolean {
  return platform !== null && Number.parseFloat(String(platform.version)) >= FIRST_VERSION_WITH_WORKOUT_KIT;
}
