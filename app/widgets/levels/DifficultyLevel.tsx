/*
 * Shows a small badge with a dial and a name for the difficulty of a workout. The rating is passed
 * in or calculated from the progression and rungmark of the workout, or of the one behind a ride.
 * One table then gives both the name and the dial, so the two cannot disagree. The badge is a MobX
 * observer and renders again when observable values it has read change.
 */
import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import { colors, type ColorName } from '@app/components/theme/colors';
import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { useProgressionChange, useWatchForRidegradesRoleSync, useWorkoutDifficulty } from './levelHooks';

const { Unknown, Recovery, Achievable, Productive, Stretch, Breakthrough } = WorkoutDifficultyRating;
/**
 * The name of this member contains a space, so it is read by index and not destructured like the
 * others.
 */
const NotRecommended = WorkoutDifficultyRating['Not Recommended'];

/**
 * The outer circle has radius 10 and the inner one radius 8, drawn in the opposite direction.
 * Under SVG's default non-zero fill rule that leaves the inside empty and a ring 2 units thick.
 * The dial is appended to the same path and must use the same 20 by 20 box.
 */
const RING = 'M0 10a10 10 0 1 1 20 0a10 10 0 1 1-20 0M2 10a8 8 0 1 0 16 0a8 8 0 1 0-16 0';

/** The dial fills as the workout gets harder. It is grey, because on a card colour stands for the zone. */
const RATINGS: Record<WorkoutDifficultyRating, { readonly name: () => string; readonly dial: string }> = {
  [Unknown]: { name: () => tStr('Unknown'), dial: '' },
  [Recovery]: { name: () => tStr('Recovery'), dial: 'M8 10a2 2 0 1 1 4 0a2 2 0 1 1-4 0' },
  [Achievable]: { name: () => tStr('Achievable'), dial: 'M10 10V4a6 6 0 0 1 6 6z' },
  [Productive]: { name: () => tStr('Productive'), dial: 'M10 4a6 6 0 0 1 0 12z' },
  [Stretch]: { name: () => tStr('Stretch'), dial: 'M10 10V4a6 6 0 1 1-6 6z' },
  [Breakthrough]: { name: () => tStr('Breakthrough'), dial: 'M4 10a6 6 0 1 1 12 0a6 6 0 1 1-12 0' },
  [NotRecommended]: { name: () => tStr('Not Recommended'), dial: 'M8.7 4.5h2.6v7H8.7zM8.7 13h2.6v2.6H8.7z' },
};

/**
 * The name is translated at the moment of the call, so a caller should not keep it across a change
 * of language.
 */
export function getDifficultyNameFromRating(rating: WorkoutDifficultyRating): string {
  return RATINGS[rating].name();
}

export function DifficultyIcon({
  level,
  size = 20,
}: {
  readonly level: WorkoutDifficultyRating;
  readonly size?: number;
}) {
  return (
    <Svg viewBox="0 0 20 20" width={size} height={size} aria-hidden>
      <Path d={RING + RATINGS[level].dial} fill={level === NotRecommended ? colors.red2 : colors.grey12} />
    </Svg>
  );
}

export interface DifficultyLevelProps {
  readonly workout?: PartialWorkout | null;
  /** A ride is judged by the level that the member had before it. */
  readonly workoutRecord?: WorkoutRecord | null;
  /** Replaces the calculated rating. */
  readonly difficultyRating?: WorkoutDifficultyRating;
  readonly color?: ColorName;
  readonly textSize?: BodyTextProps['level'];
  readonly weight?: BodyTextProps['weight'];
  readonly iconSize?: number;
  readonly style?: StyleProp<ViewStyle>;
  /**
   * Replaces the default text style as a whole, including the gap of 4 between icon and name.
   */
  readonly textStyle?: StyleProp<TextStyle>;
  /** Follows the name, and is hidden with it. */
  readonly children?: ReactNode;
}

/** How hard a workout is for the member who is signed in. */
export const DifficultyLevel = observer(function DifficultyLevel(props: DifficultyLevelProps) {
  const { workoutRecord: ride, color = 'grey12', textSize = 'micro', iconSize = 13, textStyle = styles.name } = props;
  const change = useProgressionChange(ride?.id);
  // For a ride its own workout comes first, then the one matched to the activity. The workout prop
  // is the last resort, and the only source when there is no ride.
  const workout = ride?.lazyPartialWorkout ?? ride?.lazyMatchedActivityWorkout ?? props.workout;
  // For a ride the progression comes from its recorded change, otherwise from the workout.
  // historicalRungmark tells two cases apart: undefined means that no ride was given, null that
  // there is a ride but no earlier rungmark for it.
  const calculated = useWorkoutDifficulty({
    progressionId: (ride ? change : workout)?.progressionId ?? null,
    workoutRungmark: workout?.rungmark ?? null,
    workoutId: workout?.id ?? null,
    historicalRungmark: ride ? (change?.fromRungmark ?? null) : undefined,
  });
  const { isSyncing } = useWatchForRidegradesRoleSync();
  const rating = props.difficultyRating ?? calculated;
  // This return must stay below the hooks, since React needs them called in the same order on each
  // render. A ride without a recorded change shows nothing, even if difficultyRating was passed
  // in.
  if (!rating || isSyncing || (ride && !change)) return null;

  // The test id below is made from this translated name in lower case, so it differs from language
  // to language.
  const name = getDifficultyNameFromRating(rating);
  return (
    <View style={[styles.badge, props.style]}>
      <DifficultyIcon level={rating} size={iconSize} />
      <BodyText
        text={name}
        color={color}
        level={textSize}
        weight={props.weight}
        allowFontScaling={false}
        testID={`workoutCard:difficulty:${name.toLowerCase()}`}
        style={textStyle}
      />
      {props.children}
    </View>
  );
});

const styles = StyleSheet.create({
  badge: { flexDirection: 'row', alignItems: 'center' },
  name: { marginLeft: 4 },
});
