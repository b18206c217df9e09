/*
 * Moves one detection through its steps and carries out what the rider decides. It starts from a
 * request, which either brings a detection found after a ride or has the service look for one.
 * Public methods are called by the pages; they end by showing a new step or by asking the
 * orchestrator to quit. Accepting stores the FTP, then answers the service, then replaces the
 * planned test, and a failure late in that chain does not undo the earlier parts. Tracked events
 * go out on the message bus along the way.
 */
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { FitnessThresholdSource as Source } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import {
  type CannotUseDetails,
  CannotUseKestrelReason,
  type Detection,
  isForcedDetection,
  PostWorkoutFtpDetectionAvailableReason as Reason,
  type TestReplacement,
} from '@app/core/training/ftpDetection';
import { KestrelService } from '@app/domain/ftp-detection/KestrelService';
import {
  type KestrelRequest,
  KestrelWorkflowOrchestrator,
} from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { MemberService } from '@app/domain/member/MemberService';
import { action, makeObservable, observableRef } from 'mobx';

/**
 * A union, so that the data of a step exists only together with its name. A step is replaced as a
 * whole and its fields are readonly.
 */
export type Step =
  | { readonly name: 'checking' | 'saving' }
  | { readonly name: 'failed'; readonly what: 'offline' | 'check' | 'save' | 'tests'; readonly retry: () => void }
  | { readonly name: 'cannotUse'; readonly details: CannotUseDetails }
  | { readonly name: 'detecting' | 'reveal'; readonly detection: Detection }
  | Accepted
  | { readonly name: 'furtherTests'; readonly tests: readonly TestReplacement[] };

export interface Accepted {
  readonly name: 'accepted';
  readonly ftp: number;
  /** What stands on the calendar in place of the test; null while the test is still there. */
  readonly workoutName: string | null;
  /**
   * Tests that are replaced only if the rider agrees. When empty, the workflow ends after this
   * step.
   */
  readonly further: readonly TestReplacement[];
}

/** For a detection after a ride: the source of the FTP, and the name by which its tracked actions end. */
const AFTER_RIDE: Record<Reason, { readonly source: Source; readonly change?: string }> = {
  [Reason.ItWasTime]: { source: Source.AcceptedAutoAiDetection },
  [Reason.SpecialtyPhaseItWasTime]: { source: Source.AcceptedAutoAiDetection },
  [Reason.MaxedOutRungmarks]: { source: Source.AcceptedEarlyAiDetection, change: 'TwoPercentIncrease' },
  [Reason.UnexpectedWorkoutFailure]: { source: Source.FailedWorkoutDecrease, change: 'TwoPercentDecrease' },
  [Reason.SpecialtyPhaseMaxedOutRungmarks]: { source: Source.SpecialtyIncrease, change: 'TwoPercentSpecialtyIncrease' },
};

/** The steps of one FTP detection. What the rider has decided is carried out even if the modal closes. Observable. */
export class KestrelWorkflowViewModel {
  step: Step = { name: 'checking' };
  /** As it was when the workflow began. */
  readonly currentFtp: number;

  /**
   * Set by init, which must run before the other methods: they read it for tracking, for the
   * answer and for closing.
   */
  private request!: KestrelRequest;

  constructor(
    private readonly orchestrator = inject(KestrelWorkflowOrchestrator),
    private readonly service = inject(KestrelService),
    private readonly online = inject(OnlineService),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(TaggedLogger, 'KestrelWorkflow'),
    members = inject(MemberService),
  ) {
    // Falls back to 0 without a current member. It is not updated on saving, so events can report
    // the old FTP beside the detected one.
    this.currentFtp = members.current?.ftp ?? 0;
    // A reference is enough, as steps are not changed in place. Since show is an action, steps can
    // also be set after an await, outside the action that began the work. The type argument is
    // needed because show is private.
    makeObservable<this, 'show'>(this, { step: observableRef, show: action });
  }

  /**
   * Chooses the first step: no detection yet means asking the service, a forced one is revealed
   * directly, and another goes through the "detecting" page first.
   */
  init(request: KestrelRequest): void {
    this.request = request;
    const { found } = request;
    if (!found) void this.check();
    else if (isForcedDetection(found.reason)) this.reveal(found.detection);
    else this.detect(found.detection);
  }

  /** A request is tried even offline: the device may have a network again before it knows. */
  async check(): Promise<void> {
    this.show({ name: 'checking' });
    try {
      const { detection, details } = await this.service.check();
      if (detection) return this.detect(detection);
      this.track('KestrelCannotUse', { reason: details?.reason ?? CannotUseKestrelReason.Error });
      // Without a reason there is no refusal page to show. The throw lands in the catch below and
      // becomes a "failed" step with a retry.
      if (!details?.reason) throw new Error('The web service has found no FTP');
      this.show({ name: 'cannotUse', details });
    } catch (failure) {
      // The connection is looked at after the failure, so that the message fits the state the
      // rider is in now.
      this.fail(this.online.isOnline ? 'check' : 'offline', failure, () => this.check());
    }
  }

  reveal(detection: Detection): void {
    this.trackChange('Viewed');
    this.show({ name: 'reveal', detection });
  }

  async accept({ ftp }: Detection): Promise<void> {
    // Saving replaces this step before the first await, so a second press finds "saving" and
    // returns without tracking or storing again.
    if (this.step.name !== 'reveal') return;
    this.track('KestrelRevealAcceptDetection', { currentFtp: this.currentFtp, detectedFtp: ftp });
    this.trackChange('Accepted');
    await this.save(ftp);
  }

  keep({ ftp }: Detection): void {
    this.track('KestrelRevealRejectDetection', { currentFtp: this.currentFtp, detectedFtp: ftp });
    this.trackChange('Rejected');
    // A lost answer only means that the rider is offered a detection again sooner.
    this.service.answer(false, this.testId).catch(this.log);
    this.close();
  }

  goOn({ further }: Accepted): void {
    if (further.length > 0) this.show({ name: 'furtherTests', tests: further });
    else this.close();
  }

  async replaceTests(tests: readonly TestReplacement[]): Promise<void> {
    this.show({ name: 'saving' });
    try {
      await this.service.replaceFurtherTests(tests);
      this.close();
    } catch (failure) {
      this.fail('tests', failure, () => this.replaceTests(tests));
    }
  }

  /**
   * An arrow property, so pages can pass it as a handler without losing "this".
   */
  readonly close = (): void => this.orchestrator.quit(this.request);

  private get testId(): string | null {
    return this.request.test?.activityId ?? null;
  }

  /**
   * Empty when the request brought no detection, which is why its users read it with "?." and
   * saving then falls back to the source for a detection the rider asked for.
   */
  private get afterRide() {
    const { found } = this.request;
    return found && AFTER_RIDE[found.reason];
  }

  private detect(detection: Detection): void {
    this.track('KestrelBeginDetection');
    this.show({ name: 'detecting', detection });
  }

  /** The FTP is stored first, so that it is kept even if the requests fail. */
  private async save(ftp: number): Promise<void> {
    this.show({ name: 'saving' });
    try {
      await this.service.saveFtp(ftp, this.afterRide?.source ?? Source.AcceptedAiDetection);
    } catch (failure) {
      // Returning here keeps an acceptance from being sent for an FTP that was not stored. The
      // retry repeats the save and not accept, which would refuse at the step "failed" and would
      // track the acceptance twice.
      return this.fail('save', failure, () => this.save(ftp));
    }
    try {
      const { replacement, further } = await this.service.answer(true, this.testId);
      // Null covers two cases, that the service names no replacement and, through the catch below,
      // that replacing failed.
      const workoutName = replacement ? await this.service.replaceTest(replacement) : null;
      this.show({ name: 'accepted', ftp, workoutName, further });
    } catch (failure) {
      this.log(failure);
      // The FTP is stored by now, so this still counts as accepted. The further tests are dropped
      // even if the answer had listed some.
      this.show({ name: 'accepted', ftp, workoutName: null, further: [] });
    }
  }

  private fail(what: Extract<Step, { name: 'failed' }>['what'], failure: unknown, retry: () => Promise<void>): void {
    // Logged before the step changes, because the log line names the current step and should tell
    // where the failure happened.
    this.log(failure);
    this.show({ name: 'failed', what, retry: () => void retry() });
  }

  private show(step: Step): void {
    this.step = step;
  }

  private track(name: string, value?: object): void {
    void this.bus.publish(trackedAction(name, { source: this.request.source, ...value }));
  }

  /**
   * Publishes just for the reasons that have a change in the table: accepting after
   * MaxedOutRungmarks gives "KestrelAcceptedTwoPercentIncrease", while ItWasTime gives nothing.
   */
  private trackChange(verb: 'Viewed' | 'Accepted' | 'Rejected'): void {
    const change = this.afterRide?.change;
    if (change) this.track(`Kestrel${verb}${change}`);
  }

  /**
   * An arrow property, since it is handed to catch as a bare function.
   */
  private readonly log = (failure: unknown): void =>
    this.logger.log(`At the step "${this.step.name}":`, String(failure));
}
