import { OnlineService } from '@app/api/OnlineService';
import { ContainerType } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import type {
  PostWorkoutDetection,
  PostWorkoutDetectionCheck,
  PostWorkoutOutcome,
  ProjectedLevel,
} from '@app/core/training/ftpDetection';
import { action, makeObservable, observableRef } from 'mobx';
import { MemberService } from '../member/MemberService';
import { KestrelDetectionEndpoint } from './KestrelDetectionEndpoint';

export type KestrelSource =
  | 'career'
  | 'calendar-card'
  | 'calendar-details'
  | 'workout-list'
  | 'account-page'
  | 'reminder'
  | 'post-workout';

/** The FTP test that a detection would replace. */
export interface ReplacedTest {
  readonly workoutId: number;
  readonly name: string;
  /** Null for a test that is not planned. */
  readonly activityId: string | null;
}

/** One run of the workflow. */
export interface KestrelRequest {
  readonly source: KestrelSource;
  readonly test?: ReplacedTest | null;
  /** What was found after a ride. Without it, the workflow begins with a check. */
  readonly found?: PostWorkoutDetection;
  /** The rider's levels after that ride, which may not have been synchronised yet. */
  readonly levels?: readonly ProjectedLevel[];
  /** Runs once, however the rider leaves. */
  readonly onQuit?: () => void;
}

/** Starts and ends FTP detection for every screen. The steps between load on demand. Observable. */
export class KestrelWorkflowOrchestrator {
  static readonly singleton = true;

  /** Null while the workflow is idle. */
  request: KestrelRequest | null = null;

  constructor(
    private readonly endpoint = inject(KestrelDetectionEndpoint),
    private readonly members = inject(MemberService),
    private readonly online = inject(OnlineService),
    private readonly bus = inject(MessageBus),
    private readonly container = inject(ContainerType),
    private readonly logger = inject(TaggedLogger, 'KestrelWorkflowOrchestrator'),
  ) {
    makeObservable<this, 'setRequest'>(this, { request: observableRef, setRequest: action });
  }

  initKestrelWorkflow(source: KestrelSource, test: ReplacedTest | null = null, onQuit?: () => void): void {
    this.start({ source, test, onQuit });
  }

  initPostWorkoutKestrelWorkflow(
    found: PostWorkoutDetection,
    levels: readonly ProjectedLevel[],
    onQuit: () => void,
  ): void {
    this.start({ source: 'post-workout', found, levels, onQuit });
  }

  /** A run that has ended already cannot end a later one. */
  quit(request = this.request): void {
    if (!request || request !== this.request) return;
    this.setRequest(null);
    void this.bus.publish(trackedAction('KestrelFlowClosed', { source: request.source }));
    request.onQuit?.();
  }

  /** Ends the run without calling `onQuit`, because the screen that started it is gone. */
  abandon(): void {
    this.setRequest(null);
  }

  /** False when the check fails. */
  async hasSufficientRidesCheck(): Promise<boolean> {
    return (await this.askQuietly(() => this.endpoint.getDetection()))?.hasSufficientRides === true;
  }

  /** Null for a member without an FTP, and when the check fails. */
  async postWorkoutDetectionCheck(outcome: PostWorkoutOutcome): Promise<PostWorkoutDetectionCheck | null> {
    return this.members.current?.ftp ? this.askQuietly(() => this.endpoint.postWorkoutDetection(outcome)) : null;
  }

  /** Rejects when the request fails. The caller stores the member's setting afterwards. */
  enableAutoKestrel(): Promise<void> {
    return this.setAutomatic(true);
  }

  disableAutoKestrel(): Promise<void> {
    return this.setAutomatic(false);
  }

  private start(request: KestrelRequest): void {
    if (this.request) return;
    this.setRequest(request);
    void this.bus.publish(trackedAction('KestrelFlowInitiated', { source: request.source }));
  }

  private setRequest(request: KestrelRequest | null): void {
    this.request = request;
  }

  private async setAutomatic(enabled: boolean): Promise<void> {
    const { KestrelService } = await import('./KestrelService');
    await this.container.get(KestrelService).setAutomatic(enabled);
  }

  private async askQuietly<Answer>(ask: () => Promise<Answer>): Promise<Answer | null> {
    if (!this.online.isOnline) return null;
    try {
      return await ask();
    } catch (failure) {
      this.logger.log('The check has failed:', String(failure));
      return null;
    }
  }
}
