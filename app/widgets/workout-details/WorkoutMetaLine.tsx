/*
 * Shows a workout's difficulty, a bullet, and its zone and level on one line that wraps when space
 * is short. Without a zone it falls back to the name for a test, or to nothing.
 */
import { BodyText } from '@app/components/text/BodyText';
import { tStr } from '@app/core/translation/tStr';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { DifficultyLevel } from '../levels/DifficultyLevel';
import { ProgressionInfo } from '../levels/ProgressionInfo';

export interface WorkoutMetaLineProps {
  readonly workout?: PartialWorkout | null;
  readonly hideDifficulty?: boolean;
}

/** The workout's difficulty for the member, its zone and level. Of a test, it says only that it is one. */
export const WorkoutMetaLine = observer(function WorkoutMetaLine({ workout, hideDifficulty }: WorkoutMetaLineProps) {
  // This return also covers a missing workout, so the code below can rely on both a workout and a
  // zone.
  if (!workout?.progressionId)
    return workout?.isTest ? <BodyText level="micro" color="grey9" text={tStr('Fitness Assessment')} /> : null;
  // The bullet is a child of the difficulty, so hiding the difficulty leaves no stray separator
  // before the zone.
  return (
    <View style={styles.line}>
      {!hideDifficulty && (
        <DifficultyLevel workout={workout} textSize="small" iconSize={14} textStyle={styles.difficulty}>
          <BodyText aria-hidden text="•" level="small" color="grey7" style={styles.separator} />
        </DifficultyLevel>
      )}
      <ProgressionInfo variant="details" progressionId={workout.progressionId} rungmark={workout.rungmark} />
    </View>
  );
});

const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  difficulty: { marginLeft: 6 },
  separator: { marginHorizontal: 8 },
});
