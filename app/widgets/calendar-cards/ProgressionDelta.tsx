/*
 * Shows changes of level as a small signed number, coloured by direction and with a spoken text
 * for screen readers. The number is either handed in or worked out from the progression change of
 * a ride's record. The gap between a workout and the member's level is drawn through the same
 * component, by passing the computed number in.
 */
import { BodyText } from '@app/components/text/BodyText';
import { getRungmarkDelta } from '@app/core/training/levels';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { useProgressionChange, useRungmarks } from '../levels/levelHooks';
import { formatRungmark } from '../levels/zones';

export interface ProgressionDeltaProps {
  /** Its level change is shown, unless a number is given. */
  readonly workoutRecord?: WorkoutRecord | null;
  /**
   * Zero counts as a number given and is drawn with the sign "±".
   */
  readonly deltaNumber?: number | null;
}

/** A signed change of level, as "+ 0.4". */
export const ProgressionDelta = observer(function ProgressionDelta({
  workoutRecord,
  deltaNumber,
}: ProgressionDeltaProps) {
  // The hook has to run on each render, so a given number is handled by passing null as the id
  // instead of skipping the call.
  const change = useProgressionChange(typeof deltaNumber === 'number' ? null : workoutRecord?.id);
  // A missing level on either side counts as 0, so a change from none to 1.4 reads as a rise from
  // 0. When there is no change to show, the null passes through and nothing is drawn.
  const delta = deltaNumber ?? (change && getRungmarkDelta(change.fromRungmark ?? 0, change.toRungmark ?? 0));
  if (delta === null) return null;
  // The sign is written separately, so the amount must not carry its own. For -0.4 the amount is
  // made from 0.4 and the text gets one minus, not two.
  const amount = formatRungmark(Math.abs(delta));
  const { sign, color, spoken } = lookOf(delta, amount);
  return (
    <BodyText
      text={`${sign} ${amount}`}
      level="micro"
      weight="semibold"
      color={color}
      allowFontScaling={false}
      accessibilityLabel={`, ${spoken}`}
      style={styles.delta}
    />
  );
});

function lookOf(delta: number, amount: string) {
  if (delta > 0) return { sign: '+', color: 'green1', spoken: `increased by ${amount}` } as const;
  if (delta < 0) return { sign: '-', color: 'grey8', spoken: `decreased by ${amount}` } as const;
  return { sign: '±', color: 'grey10', spoken: 'no change' } as const;
}

/** How far a workout lies above the member's level in its zone. It draws nothing for one at or below it. */
export const LevelGap = observer(function LevelGap({ workout }: { readonly workout: PartialWorkout }) {
  const level = useRungmarks().cyclingLevels.find(({ id }) => id === workout.progressionId);
  // Without a matching level or a rungmark the gap is 0. The member's level goes first, so a level
  // of 3.2 against a workout of 3.9 gives a gap above 0, and the reverse draws nothing.
  const gap = level && workout.rungmark !== null ? getRungmarkDelta(level.roundedRungmark, workout.rungmark) : 0;
  return gap > 0 ? <ProgressionDelta deltaNumber={gap} /> : null;
});

const styles = StyleSheet.create({ delta: { marginLeft: 6, fontVariant: ['tabular-nums'] } });
