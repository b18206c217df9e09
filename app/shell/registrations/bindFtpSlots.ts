/*
 * Fills the slots around FTP detection, the ramp test and the form for birth date or weight. The
 * slots are declared in several files by where they appear, while the function gathers them by
 * purpose. Only loaders are registered; no view is imported yet.
 */
import { PostRampTest } from '@app/slots/afterRide';
import {
  EnableKestrelModal,
  KestrelReminder,
  KestrelWorkflowSteps,
  OnboardingKestrel,
  PostWorkoutDetectionBlock,
} from '@app/slots/ftpDetection';
import { DobOrWeightFormView } from '@app/slots/settings';
import { KestrelCta } from '@app/slots/workouts';

/** The ways to a new FTP: detection, and the results of a test. */
export function bindFtpSlots(): void {
  // Four slots take their component from this module. Repeated calls are cheap, as an imported
  // module is kept and not evaluated again.
  const prompts = () => import('@app/views/ftp-detection/prompts');
  KestrelCta.bindTo(async () => (await prompts()).KestrelCta);
  KestrelReminder.bindTo(async () => (await prompts()).KestrelReminder);
  EnableKestrelModal.bindTo(async () => (await prompts()).EnableKestrelModal);
  OnboardingKestrel.bindTo(async () => (await prompts()).OnboardingKestrel);
  KestrelWorkflowSteps.bindTo(
    async () => (await import('@app/views/ftp-detection/KestrelWorkflowSteps')).KestrelWorkflowSteps,
  );
  PostWorkoutDetectionBlock.bindTo(
    async () => (await import('@app/views/ftp-detection/PostWorkoutDetectionBlock')).PostWorkoutDetectionBlock,
  );
  DobOrWeightFormView.bindTo(async () => (await import('@app/views/account/DobOrWeightFormView')).DobOrWeightFormView);
  PostRampTest.bindTo(async () => (await import('@app/views/post-ramp-test/PostRampTest')).PostRampTest);
}
