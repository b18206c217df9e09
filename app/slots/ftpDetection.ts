import type { PostWorkoutDetectionCheck, ProjectedLevel } from '@app/core/training/ftpDetection';
import type { KestrelRequest } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { slot } from './slot';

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

/** The steps of the workflow, in its full-screen modal. A ride loads them before it starts. */
export const KestrelWorkflowSteps = slot<{ readonly title: string; readonly request: KestrelRequest }>(
  'KestrelWorkflowSteps',
);

/** Offers the detection that the rider has postponed. */
export const KestrelReminder = slot<{ readonly title: string; readonly close: () => void }>('KestrelReminder');

/** Shows a new rider's detected FTP. Either answer only closes the modal. */
export const OnboardingKestrel = slot<{ readonly detectedFtp: number }>('OnboardingKestrel');
