/*
 * Gives the app one place to change the workouts on the watch, ask for its permissions and start
 * the Health observer. Calls to the native module go through the `module` getter, which refuses
 * unsupported devices; only the log request goes around it. Changes of the watch pass through one
 * queue, while reads of permissions do not wait in it. Native events are republished on the bus,
 * and there one shared subscription hands new authorization states to the listeners.
 */
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ApplePlatformType } from '@app/core/system/platformTokens';
import { type AppleWorkoutModule, isMinIOSVersion } from '@platform/apple/ApplePlatform';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import type { MemberSettingKeyOf } from '../settings/MemberSettings';
import {
  type PushNotificationStatus,
  toPushNotificationStatus,
  toWorkoutKitAuthState,
  type WorkoutKitAuthState,
} from './permissionStates';

type AuthStateListener = (state: WorkoutKitAuthState) => void;

const NATIVE_EVENTS = [
  MessageTypes.NativeWorkoutKitAuthStateUpdated,
  MessageTypes.NativeExternalWorkoutsUpdated,
  MessageTypes.NativeDummyEvent,
] as const;

/** All access to the watch and to Health. Every permission that it reads is also kept as a member setting. */
export class AppleWorkoutService {
  static readonly singleton = true;

  /**
   * A Set, so a listener that is added twice is called once per event, and one removal takes it
   * out.
   */
  private readonly wkAuthListeners = new Set<AuthStateListener>();
  private wkAuthStateDisposer: (() => void) | null = null;
  /** Changes of the watch. */
  private readonly changes = new OneAtATime();
  private hasStartedWorkoutObserver = false;

  constructor(
    private readonly platform = inject(ApplePlatformType),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(TaggedLogger, 'AppleWorkoutService'),
  ) {
    // Without a platform nothing is subscribed, so this service does not answer a log request
    // there.
    if (!platform) return;
    for (const type of NATIVE_EVENTS) platform.events.addListener(type, (data) => void bus.publish({ type, data }));
    // Uses `platform.workouts` directly, so the logs can also be requested on an iOS version that
    // the `module` getter refuses. A failed request is logged and sends no reply.
    bus.subscribe(MessageTypes.ProcessIosLogs, (_, reply) =>
      platform.workouts
        .processIosLogs()
        .then((paths) => reply?.({ type: MessageTypes.ProcessIosLogsPayload, paths }), this.logFailure),
    );
  }

  get canUseWorkoutKit(): boolean {
    return isMinIOSVersion(this.platform);
  }

  /** The listener is called with the present state and with every change. Returns the function that removes it. */
  addAuthStateListener(listener: AuthStateListener): () => void {
    this.wkAuthListeners.add(listener);
    // A listener may be removed before the answer comes; the check with `has` keeps it from being
    // called then.
    this.getWkAuthorizationState().then(
      (state) => this.wkAuthListeners.has(listener) && listener(state),
      this.logFailure,
    );
    // The first listener opens the bus subscription and later ones share it. The last removal
    // closes it and clears the field, so that the next listener opens a new one.
    this.wkAuthStateDisposer ??= this.setupAuthStateSubscriber();
    return () => {
      this.wkAuthListeners.delete(listener);
      if (this.wkAuthListeners.size > 0) return;
      this.wkAuthStateDisposer?.();
      this.wkAuthStateDisposer = null;
    };
  }

  async startAuthListener(): Promise<void> {
    await this.module.startAuthListener();
  }

  async getWkAuthorizationState(): Promise<WorkoutKitAuthState> {
    const [text] = await this.module.getWorkoutKitAuthorizationState();
    // `keep` gets the raw text before it is converted, so "restricted" reaches the settings
    // although this call rejects.
    return toWorkoutKitAuthState(this.keep(MemberSettingKey.WorkoutKitAuthState, text));
  }

  async requestWkAuthorization(): Promise<WorkoutKitAuthState> {
    const [text] = await this.module.requestWorkoutKitAuthorization();
    return toWorkoutKitAuthState(this.keep(MemberSettingKey.WorkoutKitAuthState, text));
  }

  async pushNotificationStatus(): Promise<PushNotificationStatus> {
    const [text] = await this.module.pushNotificationStatus();
    return toPushNotificationStatus(this.keep(MemberSettingKey.PushNotificationAuthStatus, text));
  }

  async shouldRequestHealthKitPermissions(): Promise<boolean> {
    const [shouldRequest] = await this.module.shouldRequestHealthKitAuthorization();
    return shouldRequest;
  }

  /** Asks the rider only the first time. Health never tells what was allowed, so a failed request counts as made. */
  async checkHealthKitPermissions(): Promise<void> {
    // Reading `module` first makes an unsupported device fail here, before a date is stored for a
    // question that was never asked.
    const { module, healthRequestDate } = this;
    if (healthRequestDate) return this.observeHealthSince(healthRequestDate);
    // Kept before the request, so the date stays when the request fails. The setting and the
    // observer get this same value.
    const now = this.keep(MemberSettingKey.HealthKitRequestDate, utcNow().toISOString());
    try {
      await module.requestHealthKitAuthorization();
      // The catch covers this call too: a failure is logged and the call is tried once more, and a
      // second failure reaches the caller.
      await this.observeHealthSince(now);
    } catch (failure) {
      this.logFailure(failure);
      await this.observeHealthSince(now);
    }
  }

  /** Never asks the rider. */
  async startWorkoutObserver(): Promise<void> {
    const { healthRequestDate } = this;
    if (healthRequestDate && !this.hasStartedWorkoutObserver) await this.observeHealthSince(healthRequestDate);
  }

  pushWorkout(workoutId: number): Promise<void> {
    return this.changeWatch((module) => module.scheduleWorkout(workoutId));
  }

  /** The push date tells when a push was last requested, whether or not it succeeded. */
  pushPlannedWorkouts(): Promise<void> {
    // The guard leaves the date untouched on a device where the push below will be refused.
    if (this.canUseWorkoutKit) this.keep(MemberSettingKey.WorkoutKitPushDate, utcNow().toISOString());
    return this.changeWatch((module) => module.schedulePlannedWorkouts());
  }

  removeAllWorkouts(): Promise<void> {
    return this.changeWatch((module) => module.removeAllWorkouts());
  }

  triggerEvent(type: (typeof NATIVE_EVENTS)[number], payload: { readonly data: unknown }): void {
    this.platform?.events.triggerEvent(type, payload);
  }

  private get module(): AppleWorkoutModule {
    if (!this.platform || !this.canUseWorkoutKit) throw new Error('not allowed');
    return this.platform.workouts;
  }

  private get healthRequestDate(): string | null {
    return this.settings.value(MemberSettingKey.HealthKitRequestDate);
  }

  private async observeHealthSince(isoTime: string): Promise<void> {
    await this.module.setHealthKitPermissionsRequestDate(isoTime);
    // Set only once the native call has succeeded, so after a failed start `startWorkoutObserver`
    // tries again.
    this.hasStartedWorkoutObserver = true;
  }

  private changeWatch(change: (module: AppleWorkoutModule) => Promise<void>): Promise<void> {
    // `this.module` is read when the change gets its turn, so a refusal rejects the promise of
    // that change instead of throwing at the caller.
    return this.changes.run(() => change(this.module));
  }

  private setupAuthStateSubscriber(): () => void {
    return this.bus.subscribe(MessageTypes.NativeWorkoutKitAuthStateUpdated, ({ data }) => {
      try {
        // Converted before the loop, so a text that is refused reaches no listener and is logged.
        const state = toWorkoutKitAuthState(data);
        for (const listener of this.wkAuthListeners) listener(state);
      } catch (failure) {
        this.logFailure(failure);
      }
    });
  }

  private keep(key: MemberSettingKeyOf<string | null>, text: string): string {
    // Not awaited: the caller gets its text at once, and a failed write is logged without failing
    // the permission call.
    this.settings.addOrUpdate(key, text).catch(this.logFailure);
    return text;
  }

  /**
   * An arrow function, because it is passed on bare as a rejection handler and must keep its
   * `this`.
   */
  private readonly logFailure = (failure: unknown) => this.logger.log('A call failed:', failure);
}
