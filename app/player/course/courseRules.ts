/*
 * Small rules shared by the courses: how exact a target is, and when an interval may be extended.
 */
import { PlayerStageType } from '@app/core/training/playerStage';
import type { CourseReader, TargetPowerSample } from '@app/formats/workout-file/CourseReader';

/** Rounds a target to whole watts. The screen, the ride file and the trainer all get this value. */
export function toRedIvePrecision(sample: TargetPowerSample): TargetPowerSample {
  // Null means no target and must stay null, as `Math.round` would make it 0 watts.
  const round = (watts: number | null) => (watts === null ? null : Math.round(watts));
  return { ...sample, leftWatts: round(sample.leftWatts), rightWatts: round(sample.rightWatts) };
}

export function isRunningOrPaused(stage: PlayerStageType | null | undefined): boolean {
  return stage === PlayerStageType.Running || stage === PlayerStageType.Paused;
}

export function canExtendInterval(
  course: CourseReader,
  tick: number,
  stage: PlayerStageType | null | undefined,
  isWarmupExtendable: boolean,
): boolean {
  // The stage counts for both phases, whereas the flag can rule out only the warm-up.
  if (!isRunningOrPaused(stage)) return false;
  return (
    (isWarmupExtendable && course.isInExtendableWarmupInterval(tick)) || course.isInExtendableCooldownInterval(tick)
  );
}
