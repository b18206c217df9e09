/*
 * Plays the iOS modules in a test: install binds this object as the Apple platform and its push
 * member as the push notifications. What the application does ends up in public fields, which a
 * test sets beforehand or reads afterwards. Work that goes through perform first waits for the
 * next of the obstacles, so a test can delay it or make it fail.
 */
import type { Container } from '@app/core/container/Container';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ApplePlatformType, PushNotificationsType } from '@app/core/system/platformTokens';
import type { ApplePlatform, AppleWorkoutModule, EventEmitterModule } from '@platform/apple/ApplePlatform';
import type { PushConfiguration, PushNotifications } from '@platform/push/PushNotifications';

const PERMITTED = { alert: true, badge: true, sound: true };

/** The modules of iOS, with a rider who answers their questions as the test says. */
export class ScriptedIphone implements ApplePlatform {
  permission = 'notDetermined';
  /** What a request for the watch permission leads to. It stays "notDetermined" without a paired watch. */
  ridersAnswer = 'authorized';
  pushStatus = 'notDetermined';
  healthRequests = 0;
  observesHealthSince: string | null = null;
  /** What the watch was told, in order: "planned", "remove" or a workout's id. */
  readonly changes: (string | number)[] = [];
  /** The next changes and requests wait for these, one each, and fail if they reject. */
  readonly obstacles: (() => Promise<void>)[] = [];
  readonly openedLinks: string[] = [];
  pushConfiguration: PushConfiguration | null = null;

  /**
   * Until startAuthListener sets this, a change of the permission is stored but sends no event.
   */
  private isReportingPermission = false;
  private readonly listeners = new Set<{ type: string; listener: (data: unknown) => void }>();

  constructor(readonly version: string | number = '17.0') {}

  readonly install = (container: Container): void => {
    container.rebind(ApplePlatformType).toConstant(this);
    container.rebind(PushNotificationsType).toConstant(this.push);
  };

  readonly workouts: AppleWorkoutModule = {
    // The count rises only after the obstacle, so a failed first request leaves
    // shouldRequestHealthKitAuthorization answering true.
    requestHealthKitAuthorization: () => this.perform(() => this.healthRequests++),
    setHealthKitPermissionsRequestDate: async (isoTime) => void (this.observesHealthSince = isoTime),
    shouldRequestHealthKitAuthorization: async () => [this.healthRequests === 0],
    getWorkoutKitAuthorizationState: async () => [this.permission],
    requestWorkoutKitAuthorization: async () => {
      // Only an undecided rider is asked. Any other permission stays as it is and is returned,
      // whatever ridersAnswer says.
      await this.perform(() => this.permission === 'notDetermined' && this.setPermission(this.ridersAnswer));
      return [this.permission];
    },
    scheduleWorkout: (workoutId) => this.perform(() => this.changes.push(workoutId)),
    schedulePlannedWorkouts: () => this.perform(() => this.changes.push('planned')),
    removeAllWorkouts: () => this.perform(() => this.changes.push('remove')),
    pushNotificationStatus: async () => [this.pushStatus],
    startAuthListener: async () => void (this.isReportingPermission = true),
    processIosLogs: async () => ['/logs/watch.log', '/logs/health.log'],
  };

  readonly events: EventEmitterModule = {
    addListener: (type, listener) => {
      // A new object for each call, so a listener added twice is called twice, and each remover
      // drops its own entry.
      const entry = { type, listener };
      this.listeners.add(entry);
      return () => void this.listeners.delete(entry);
    },
    triggerEvent: (type, { data }) => {
      for (const entry of this.listeners) if (entry.type === type) entry.listener(data);
    },
  };

  readonly push: PushNotifications = {
    uniqueDeviceId: async () => 'scripted-iphone',
    configure: (configuration) => {
      this.pushConfiguration = configuration;
      this.pushStatus = 'authorized';
      // Runs before configure returns, with pushStatus already "authorized".
      configuration.onRegister({ token: 'scripted-token' });
    },
    checkPermissions: (answer) => answer(PERMITTED),
    requestPermissions: async () => PERMITTED,
    cancelAllLocalNotifications: () => {},
    abandonPermissions: () => void (this.pushConfiguration = null),
  };

  openSystemLink(link: string): void {
    this.openedLinks.push(link);
  }

  /** The rider changes the permission, as in the Watch app. */
  setPermission(permission: string): void {
    // Stored before the event, so a listener that asks for the state gets the new value.
    this.permission = permission;
    if (this.isReportingPermission)
      this.events.triggerEvent(MessageTypes.NativeWorkoutKitAuthStateUpdated, { data: permission });
  }

  /**
   * Joins the end of the queue: with one obstacle already waiting, it is the second call that
   * fails.
   */
  failNext(): void {
    this.obstacles.push(() => Promise.reject(new Error('The watch is out of reach')));
  }

  private async perform(work: () => unknown): Promise<void> {
    // The obstacle leaves the queue before the wait, so overlapping calls take one each, in the
    // order of the calls. If it rejects, the work is skipped and the caller gets the error.
    await this.obstacles.shift()?.();
    work();
  }
}
