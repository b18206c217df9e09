/*
 * Shows two views of a workout's levels: its rating in each zone, and what passing it would do to
 * the member. Both draw with ProgressionChart and render nothing for a test or for a workout
 * without levels. The first may have to fetch its ratings, while the second relies on those stored
 * with the workout.
 */
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { RidegradeService } from '@app/domain/levels/RidegradeService';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { makeWorkoutProgressionChartData } from './levelChartRows';
import { useProgressionOrder, useRungmarks } from './levelHooks';
import { Legend, ProgressionChart } from './ProgressionChart';
import { getProgressionNameFromId } from './zones';

interface WorkoutLevelsProps {
  readonly workout: PartialWorkout;
}

/** The level of a workout in each zone that it trains. The web service is asked only if this device has no ratings. */
export const RidegradeDetails = observer(function RidegradeDetails({ workout }: WorkoutLevelsProps) {
  const ridegrades = useContainer(RidegradeService);
  const stored = workout.levels?.map(({ progressionId, value }) => ({ zone: progressionId, level: value }));
  // An empty rating counts as missing only after the local service has loaded this workout; before
  // that it may simply not have been read yet. Otherwise the id passed below is null.
  const isUnrated = !stored?.length && workout.ridegradeService?.hasLoadedWorkoutId(workout.id);
  const { value: asked } = useLoaded(isUnrated && !workout.isTest ? workout.id : null, (id) =>
    ridegrades.getRidegrade(id),
  );
  const levels = (asked ? [asked.primary, ...asked.secondary] : stored) ?? [];
  // The hardest zone comes first. Sorting a copy leaves the workout's data untouched, and a zone
  // without a name is dropped.
  const rows = levels
    .toSorted((one, other) => other.level - one.level)
    .flatMap(({ zone, level }) => {
      const label = getProgressionNameFromId(zone);
      return label ? { id: zone, current: { label, value: level } } : [];
    });
  if (rows.length === 0 || workout.isTest) return null;
  return (
    <View style={styles.section}>
      <Heading text={tStr('Workout Levels')} level="7" />
      <ProgressionChart levels={rows} />
    </View>
  );
});

/** What passing the workout would do to the member's levels. */
export const WorkoutProgressionChart = observer(function WorkoutProgressionChart({ workout }: WorkoutLevelsProps) {
  const order = useProgressionOrder();
  const { cyclingLevels, loading } = useRungmarks();
  if (workout.isTest || !workout.levels?.length) return null;
  // With a member at 3.4 and a workout of 4.4, the bar is solid up to 3.4 and pale up to 4.4,
  // which are the two marks that the legend explains. The number beside it stays 3.4, as isRide is
  // not set.
  return (
    <View style={styles.section}>
      <Heading text={tStr('Your Rungmarks')} level="7" />
      <ProgressionChart
        levels={makeWorkoutProgressionChartData(order, workout.levels, cyclingLevels)}
        isLoading={loading}
      />
      <Legend showCurrent showProjected />
    </View>
  );
});

const styles = StyleSheet.create({ section: { gap: 8, marginBottom: 24 } });
