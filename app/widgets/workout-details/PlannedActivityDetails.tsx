/*
 * Draws the status line of a planned activity, with the workout's difficulty below it once the
 * activity is done. The activity supplies the state and the date, the ledger service says whether
 * it is on the watch, and the date formatter writes the day. As an observer, the component redraws
 * when observable values that it read change.
 */
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ExternalWorkoutLedgerService } from '@app/domain/outside-services/ExternalWorkoutLedgerService';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { WatchCheckmarkIcon } from '../calendar-cards/cardIcons';
import { WorkoutDetailsSubtitle, WorkoutDetailsSubtitleStatus } from '../details/detailsTexts';
import { DifficultyLevel } from '../levels/DifficultyLevel';

export interface PlannedActivityDetailsProps {
  readonly plannedActivity: PlannedActivity;
  /**
   * Used only when the activity is manually complete; until then no difficulty is shown, even if a
   * workout is given.
   */
  readonly workout?: PartialWorkout | null;
  /** Stands at the right end of the line. */
  readonly completionComponent?: ReactNode;
}

/** Says whether a planned activity is done, and when it is due. */
export const PlannedActivityDetails = observer(function PlannedActivityDetails(props: PlannedActivityDetailsProps) {
  const { plannedActivity, workout, completionComponent } = props;
  const { date, displayedTimeOfDay: time, isManualComplete } = plannedActivity;
  const dates = useDateFormatter();
  const isOnWatch = useContainer(ExternalWorkoutLedgerService).isOnWatch(plannedActivity);
  // The stored date is a calendar day, so it is not moved into any time zone.
  const day = date.clone().utc().startOf('day');
  // A time of day is added to the start of the UTC day, so 3 May with a time of 6:30 reads as 3
  // May, 6:30, on every device. Without one the shorter format leaves the time out, so that
  // midnight does not look like a due time. The clone() above keeps these steps off the activity's
  // own date.
  const when = time ? dates.withLocale(day.add(time), 'lll (ddd)') : dates.withLocale(day, 'll (ddd)');
  return (
    <View style={styles.block}>
      <View style={styles.line}>
        {isOnWatch && <WatchCheckmarkIcon size={16} color="grey10" />}
        <Text style={styles.status}>
          <WorkoutDetailsSubtitleStatus status={isManualComplete ? 'completed' : 'scheduled'} />
          {isOnWatch && <WorkoutDetailsSubtitle text={`${tStr('with Apple Watch')} `} />}
          <WorkoutDetailsSubtitle text={`• ${when}`} />
        </Text>
        {completionComponent}
      </View>
      {isManualComplete && workout ? <DifficultyLevel workout={workout} color="grey10" /> : null}
    </View>
  );
});

/**
 * The status text takes the spare width, which pushes completionComponent to the right end and
 * lets a long text wrap.
 */
const styles = StyleSheet.create({
  block: { marginBottom: 24, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  status: { flex: 1 },
});
