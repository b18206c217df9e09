/*
 * Lays out one week of a plan as a headline with totals and a group of cards for each day that has
 * something planned. Rides and other activities come from two separate lists of the week and are
 * matched to days by their day index, rides first. A press goes through useOpenDetails, which
 * opens a primary panel from a screen, or a slide-out when this view is itself shown in a panel.
 * In the slide-out case it first checks what is open, so that details do not pile up.
 */
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { WeekDay } from '@app/core/enumerations';
import { logFailureOf } from '@app/core/logging/failures';
import {
  dayOfWeekIndexToSundayBasedIndex,
  type PlanActivity,
  type PlanWeek,
} from '@app/domain/plans/catalogue/PlanWeek';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { WORKOUT_DETAILS_KEY, WorkoutDetails } from '@app/slots/workouts';
import { WorkoutCard } from '@app/widgets/workout-card/WorkoutCard';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { WeekTotal } from '../WeekTotal';
import type { BrowseVariant } from './browseLayout';
import { PLAN_ACTIVITY_KEY, PlanActivityDetails } from './PlanActivityDetails';

/**
 * Uses the same numbering as dayOfWeek in the plan data and sets the order in which the days are
 * drawn.
 */
const WEEKDAYS: readonly WeekDay[] = [0, 1, 2, 3, 4, 5, 6];

export interface PlanWeekDetailsProps {
  readonly week: PlanWeek;
  readonly variant: BrowseVariant;
}

/** One week of a plan, day by day. A press on a card opens its details. */
export const PlanWeekDetails = observer(function PlanWeekDetails({ week, variant }: PlanWeekDetailsProps) {
  const { openWorkout, openActivity } = useOpenDetails(variant);
  // This list begins with Sunday, whereas the plan's day index does not, so the label converts the
  // index before looking up the name.
  const weekdayNames = useDateFormatter().localeData().weekdays();
  const isWide = isTablet && variant === 'primary';

  const days = WEEKDAYS.map((day) => {
    const rides = week.planWorkouts.filter(({ dayOfWeek }) => dayOfWeek === day);
    const activities = week.planActivities.filter(({ dayOfWeek }) => dayOfWeek === day);
    // Rest days leave no empty group behind. In the two-column layout the next day with content
    // moves up into the free place.
    if (rides.length + activities.length === 0) return null;
    return (
      <View key={day} style={[styles.day, isWide && styles.half]}>
        <CapsLabel color="grey9" text={weekdayNames[dayOfWeekIndexToSundayBasedIndex(day)]} />
        {rides.map(
          ({ workout }, index) =>
            workout && (
              <WorkoutCard
                key={index}
                hideFooter
                item={workout}
                cardProps={{ onPress: () => openWorkout(workout.id) }}
              />
            ),
        )}
        {activities.map((activity, index) => (
          <WorkoutCard key={index} item={activity} cardProps={{ onPress: () => openActivity(activity) }} />
        ))}
      </View>
    );
  });

  return (
    <View style={styles.week}>
      <View style={styles.headline}>
        <Heading level="6" text={week.displayName} style={styles.name} />
        <WeekTotal value={Math.round(week.tss)} label="TSS" />
        <WeekTotal value={week.durationInHours} label="Hours" />
      </View>
      <View style={[styles.days, isWide && styles.wrapping]}>{days}</View>
    </View>
  );
});

/** Beside a panel on a tablet, the details of one card take the place of those of the card before. */
function useOpenDetails(variant: BrowseVariant) {
  // The container supplies these services, so the component needs no panel callbacks from its
  // parent.
  const panels = useContainer(SidePanelService);
  const workouts = useContainer(IWorkoutServiceType);
  const details = useContainer(WorkoutDetailsService);
  // True only for a tablet's slide-out that was opened under the given key, which is why both
  // kinds of details are opened with a key below.
  const isBeside = (key: string) => panels.isTabletPanelOpen(key, 'slideOut');

  // The card carries only the plan's workout, so the full one is fetched by id before a panel is
  // touched. If nothing is found, the error leaves whatever is open as it was.
  const showWorkout = async (id: number) => {
    const workout = await workouts.get(id);
    if (!workout) throw new Error('Could not find full workout');
    const subject = { type: 'workout', workout } as const;
    if (variant === 'primary')
      return panels.openPrimary(WorkoutDetails, { ...subject, footerType: 'schedule-and-load' });
    // The order matters. An activity's panel is closed first, because it cannot show a workout. If
    // a workout's panel is open, it stays and only its content is replaced through the details
    // service. Otherwise a new slide-out is opened.
    if (isBeside(PLAN_ACTIVITY_KEY)) panels.goBackVariant('slideOut');
    if (isBeside(WORKOUT_DETAILS_KEY)) return details.calculateAndSetState(subject);
    panels.openSlideOut(WorkoutDetails, { ...subject, footerType: 'back-only' }, WORKOUT_DETAILS_KEY);
  };
  const openActivity = (planActivity: PlanActivity) => {
    if (variant === 'primary') return panels.openPrimary(PlanActivityDetails, { planActivity });
    // Activity details get their content as props when opened, so there is no updating in place as
    // there is for workouts. An open panel of either kind is closed and a new one opened.
    if (isBeside(PLAN_ACTIVITY_KEY) || isBeside(WORKOUT_DETAILS_KEY)) panels.goBackVariant('slideOut');
    panels.openSlideOut(PlanActivityDetails, { planActivity }, PLAN_ACTIVITY_KEY);
  };
  return {
    // Card presses do not wait for the result, so the promise goes to logFailureOf with this
    // message instead of being returned to the card.
    openWorkout: (id: number) => logFailureOf(showWorkout(id), 'A workout of the plan was not opened'),
    openActivity,
  };
}

/**
 * Two days at 49% fit side by side and leave 2% between them, which space-between puts in the
 * middle.
 */
const styles = StyleSheet.create({
  week: { marginTop: 8, marginBottom: 32 },
  headline: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 16, paddingBottom: 8 },
  name: { flexGrow: 1, flexShrink: 1 },
  days: { rowGap: 16, paddingTop: 16, borderTopWidth: 1, borderColor: colors.grey5 },
  wrapping: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  day: { gap: 8 },
  half: { width: '49%' },
});
