import { Token } from '@app/core/container/Token';
import type { PostWorkoutDetectionCheck, PostWorkoutOutcome, ProjectedLevel } from '@app/core/training/ftpDetection';
import { slot } from './slot';

/** The FTP test that a detection would replace. */
export interface ReplacedTest {
  readonly workoutId: number;
  readonly name: string;
  /** Null for a test that is not planned. */
  readonly activityId: string | null;
}

export type KestrelSource =
  | 'career'
  | 'calendar-card'
  | 'calendar-details'
  | 'workout-list'
  | 'account-page'
  | 'reminder'
  | 'post-workout';

export interface KestrelWorkflow {
  /** `onQuit` runs once, however the rider leaves the workflow. */
  initKestrelWorkflow(source: KestrelSource, test?: ReplacedTest | null, onQuit?: () => void): void;
  /** Whether the member has ridden enough for a detection. False when the check fails. */
  hasSufficientRidesCheck(): Promise<boolean>;
  /** Null for a member without an FTP, offline, and when the request fails or takes too long. */
  postWorkoutDetectionCheck(outcome: PostWorkoutOutcome): Promise<PostWorkoutDetectionCheck | null>;
  /** These reject when the web service does not answer. The caller stores the member's setting afterwards. */
  enableAutoKestrel(): Promise<void>;
  disableAutoKestrel(): Promise<void>;
}

/** No card offers FTP detection while this is unbound. */
export const KestrelWorkflowType = Token.for<KestrelWorkflow>('KestrelWorkflowOrchestrator');

export interface PostWorkoutDetectionBlockProps {
  readonly check: PostWorkoutDetectionCheck | null;
  /** The rider's levels after the ride, which may not have been synchronised yet. */
  readonly projectedLevels: readonly ProjectedLevel[];
  readonly onNext: () => void;
}

/** Ends the levels screen after a survey: the offer of a detection, or "Next" with the reason why there is none. */
export const PostWorkoutDetectionBlock = slot<PostWorkoutDetectionBlockProps>('PostWorkoutDetectionBlock', null);

export interface EnableKestrelModalProps {
  readonly primaryAction: () => void;
  readonly secondaryAction: () => void;
}

/** Asks whether automatic FTP detection may be switched on. */
export const EnableKestrelModal = slot<EnableKestrelModalProps>('EnableKestrelModal');
