/*
 * Carries an FTP detection from the check to its consequences: storing the value, answering,
 * replacing planned tests and switching automatic detection. Requests whose outcome the caller
 * needs run through `tracked`, which reports a failure and passes it on. Follow-up work runs
 * through `inBackground`, where a failure is logged and the caller never hears of it. The service
 * holds no state between calls; what lasts goes to the member, the settings or the calendar.
 */
import { inject } from '@app/core/container/inject';
import type { FitnessThresholdSource } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import type { DetectionCheck, ReplacementProposals, TestReplacement } from '@app/core/training/ftpDetection';
import { MemberService } from '../member/MemberService';
import { MemberSyncService } from '../member/MemberSyncService';
import { CustomPlansService } from '../plans/custom/CustomPlansService';
import { IActivityReplacerType } from '../scheduling/ActivityReplacer';
import { CalendarSchedulingService } from '../scheduling/CalendarSchedulingService';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import type { MemberSettings } from '../settings/MemberSettings';
import { KestrelDetectionEndpoint } from './KestrelDetectionEndpoint';

/** Detects an FTP, and carries out what the rider decides about it. */
export class KestrelService {
  static readonly singleton = true;

  constructor(
    private readonly endpoint = inject(KestrelDetectionEndpoint),
    private readonly members = inject(MemberService),
    private readonly memberSync = inject(MemberSyncService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly replacer = inject(IActivityReplacerType),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly plans = inject(CustomPlansService),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(TaggedLogger, 'KestrelService'),
  ) {}

  async check(): Promise<DetectionCheck> {
    // The duration is published for successful checks only: a failed request leaves at the
    // `await`, after `tracked` has reported it. A wait of 1234.6 ms is sent as 1235.
    const start = performance.now();
    const check = await this.tracked('detection', this.endpoint.getDetection());
    void this.bus.publish(trackedAction('KestrelPerformance', { duration: Math.round(performance.now() - start) }));
    return check;
  }

  /** Resolves once the FTP is stored on this device. What cannot be sent now goes with a later synchronisation. */
  async saveFtp(ftp: number, source: FitnessThresholdSource): Promise<void> {
    // Awaited first, so that a failed update rejects before anything is synchronised or marked for
    // adaptation.
    await this.members.updateFtp(ftp, source);
    // The member is sent outside the queue, which refuses everything while the player is open beneath the survey.
    void this.memberSync.trySync();
    if (this.plans.hasCurrentOrFuturePlans) this.inBackground(this.set(MemberSettingKey.NeedsAdaptation, true));
  }

  /** Any answer also ends a postponement. */
  answer(accepted: boolean, activityId: string | null): Promise<ReplacementProposals> {
    // Started before the request and not awaited, so the delay is cleared even when the answer
    // cannot be sent.
    this.inBackground(this.set(MemberSettingKey.KestrelDelay, null));
    return this.tracked('answer', this.endpoint.answer(accepted, activityId));
  }

  /** Gives the name of the new workout. */
  replaceTest({ activityId, workoutId }: TestReplacement): Promise<string> {
    return this.tracked('replacement', this.replacer.replacePlannedActivity(activityId, workoutId));
  }

  /** From then on, detections after workouts take the place of the tests. */
  async replaceFurtherTests(tests: readonly TestReplacement[]): Promise<void> {
    // One after another: if the second of three replacements fails, the first stays replaced, the
    // third is not tried and the setting below is not stored.
    for (const test of tests) await this.replaceTest(test);
    await this.set(MemberSettingKey.AutoKestrelDetection, true);
  }

  /**
   * Resolves once the server has answered, possibly before the calendar shows the changes. It does
   * not store `AutoKestrelDetection`; that is left to the caller.
   */
  async setAutomatic(enabled: boolean): Promise<void> {
    const { Activities, Annotations } = await this.tracked('automatic', this.endpoint.setAutomatic(enabled));
    this.inBackground(this.scheduling.processActivityUpdates(Activities));
    this.inBackground(this.scheduling.processAnnotationUpdates(Annotations));
  }

  private set<Key extends MemberSettingKey>(key: Key, value: MemberSettings[Key] | null): Promise<void> {
    return this.settings.addOrUpdate(key, value, { sync: true });
  }

  /**
   * Takes a request that is already running; the name only labels the error message.
   */
  private async tracked<Answer>(request: string, answer: Promise<Answer>): Promise<Answer> {
    try {
      // Without `await` here, a rejection would pass by the `catch` and go unreported.
      return await answer;
    } catch (failure) {
      void this.bus.publish(trackedAction('KestrelApiError', { request }));
      throw failure;
    }
  }

  /**
   * The `catch` also keeps a rejected promise that nobody awaits from surfacing as an unhandled
   * rejection.
   */
  private inBackground(work: Promise<unknown>): void {
    work.catch((failure: unknown) => this.logger.log('Left to the next synchronisation:', String(failure)));
  }
}
