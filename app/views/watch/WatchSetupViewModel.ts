/*
 * Holds the state behind the setup panel: the watch permission, whether Health is done, and which
 * requests are running. Opening the panel reads the current state, and pressing a step either
 * requests its permission or, once complete, opens the system's settings. Both requests go through
 * one runner that marks the step busy and reports failures. Leaving the panel pushes the planned
 * workouts if the watch is authorized, and finishing without that authorization asks once more.
 */
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { showNotice } from '@app/components/modal/showNotice';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { ApplePlatformType } from '@app/core/system/platformTokens';
import { tStr } from '@app/core/translation/tStr';
import { AppleWorkoutService } from '@app/domain/watch/AppleWorkoutService';
import { WorkoutKitAuthState } from '@app/domain/watch/permissionStates';
import { PushNotificationService } from '@app/domain/watch/PushNotificationService';
import { makeObservable, observable, runInAction } from 'mobx';

type Step = 'workoutKit' | 'healthKit';

/** The two permissions of the setup panel. */
export class WatchSetupViewModel {
  /**
   * Until init() has read the real state, both steps count as incomplete.
   */
  watchState = WorkoutKitAuthState.NotDetermined;
  isHealthComplete = false;
  /** The steps whose request is running. */
  readonly busy = observable.set<Step>();

  private stopListening: (() => void) | undefined;

  constructor(
    private readonly watch = inject(AppleWorkoutService),
    private readonly push = inject(PushNotificationService),
    private readonly platform = inject(ApplePlatformType),
    private readonly modals = inject(ModalService),
    private readonly panels = inject(SidePanelService),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(TaggedLogger, 'WatchSetup'),
  ) {
    // The getters are not listed, but they read these fields, so an observer that uses a getter
    // still follows changes. The busy set is observable by itself.
    makeObservable(this, { watchState: observable, isHealthComplete: observable });
  }

  /**
   * The listener is added before the first await, so a registration during the reads below is not
   * missed and dispose() can already remove it. The assignments are wrapped because code after an
   * await no longer runs inside an action.
   */
  async init(): Promise<void> {
    // Reading the status stores it for the web service.
    this.stopListening = this.push.addRegistrationListener(
      () => void this.watch.pushNotificationStatus().catch(this.logFailure),
    );
    const shouldRequest = await this.watch.shouldRequestHealthKitPermissions();
    runInAction(() => (this.isHealthComplete = !shouldRequest));
    const state = await this.watch.getWkAuthorizationState();
    runInAction(() => (this.watchState = state));
    await this.watch.pushNotificationStatus();
  }

  dispose(): void {
    // May be called before init() has added a listener; then there is nothing to stop.
    this.stopListening?.();
  }

  /** A refusal completes the step too: only the Watch app can change it. */
  get isWatchComplete(): boolean {
    return this.watchState !== WorkoutKitAuthState.NotDetermined;
  }

  get canFinish(): boolean {
    return this.isWatchComplete && this.isHealthComplete;
  }

  async pressWatchStep(): Promise<void> {
    // Once the rider has answered, the app sends them to the Watch app. The platform may be
    // absent, in which case the press does nothing.
    if (this.isWatchComplete) this.platform?.openSystemLink('itms-watchs://');
    else await this.requestWatch();
  }

  async pressHealthStep(): Promise<void> {
    if (this.isHealthComplete) return this.platform?.openSystemLink('App-Prefs:HEALTH&path=SOURCES');
    await this.run('healthKit', async () => {
      // The result is not read: the step is complete once the call resolves, whatever the rider
      // chose. If it throws, the next two lines are passed over and the step stays open.
      await this.watch.checkHealthKitPermissions();
      runInAction(() => (this.isHealthComplete = true));
      void this.bus.publish(trackedAction('AppleWorkoutsSyncWithHealth'));
    });
  }

  close(): void {
    // Not awaited, so the panel closes at once and a failed push ends up in the log.
    if (this.isAuthorized) this.watch.pushPlannedWorkouts().catch(this.logFailure);
    this.panels.closePrimary();
  }

  /**
   * Reached with a refused watch too, as canFinish asks only for an answer. For a refusal close()
   * pushes nothing, and the question below opens after the panel is gone.
   */
  finish(): void {
    this.close();
    if (this.isAuthorized) return;
    const { close } = this.modals;
    this.modals.open({
      component: BasicModal,
      props: {
        title: tStr('Are You Sure?'),
        message: tStr(
          'You have not connected an Apple Watch to Velantor. You can do this later at any time from the Account section.',
        ),
        primaryLabel: tStr('Set Up Apple Watch'),
        // The question is closed first, so that the request's own notice is not the modal being
        // closed. The request needs no panel, since it speaks through modals.
        onPrimary: () => {
          close();
          void this.requestWatch();
        },
        secondaryLabel: tStr('Ignore'),
        onSecondary: close,
        onClose: close,
      },
    });
  }

  private get isAuthorized(): boolean {
    return this.watchState === WorkoutKitAuthState.Authorized;
  }

  private requestWatch(): Promise<void> {
    return this.run('workoutKit', async () => {
      const state = await this.watch.requestWkAuthorization();
      // Stored before the branch below, because isAuthorized reads this field and not the local
      // answer. An undetermined answer leaves the step open for another try, while a refusal
      // completes it.
      runInAction(() => (this.watchState = state));
      if (this.isAuthorized) this.push.configurePushNotifications();
      else showNotice(this.modals, { ...explainMissingPermission(state), primaryLabel: tStr('Got It') });
      // Published for each answer, with true only for an authorization. A request that throws
      // publishes nothing.
      void this.bus.publish(trackedAction('AppleWorkoutsWatchPermissions', this.isAuthorized));
    });
  }

  /**
   * Catches the request's failure and shows it as a notice, so callers can drop the promise. The
   * step leaves the busy set after success and failure alike; otherwise its card would stay
   * disabled.
   */
  private async run(step: Step, request: () => Promise<void>): Promise<void> {
    runInAction(() => this.busy.add(step));
    try {
      await request();
    } catch (failure) {
      this.logFailure(failure);
      const message = tStr('The permission could not be requested. Please try again.');
      showNotice(this.modals, { title: tStr('Error'), message, primaryLabel: tStr('OK') });
    } finally {
      runInAction(() => this.busy.delete(step));
    }
  }

  /**
   * An arrow function, because it is handed to catch() by itself and would lose "this" as an
   * ordinary method.
   */
  private readonly logFailure = (failure: unknown) => this.logger.log('A call failed:', failure);
}

/**
 * Meant for answers other than authorized. A state still undetermined after the request is taken
 * to mean that no watch is paired; whatever else arrives is explained as a refusal.
 */
function explainMissingPermission(state: WorkoutKitAuthState) {
  return state === WorkoutKitAuthState.NotDetermined
    ? {
        title: tStr('Apple Watch Not Connected'),
        message: tStr(
          "We couldn't find an Apple Watch connected to your iOS device. Once you have paired an Apple Watch to your iPhone, come back to your Velantor settings to start pushing workouts to your Watch.",
        ),
      }
    : {
        title: tStr('Permissions Needed'),
        message: tStr(
          "You've disabled permissions for Velantor to send workouts to Apple Watch. To re-enable these permissions, please go to the Watch app settings and add Velantor as a connected app.",
        ),
      };
}
