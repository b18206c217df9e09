/*
 * Shows one planned activity in a section headed by its day. `NextWorkout` works out how far off
 * the day is and looks up its readiness colour, then picks a card for a rest day or leaves the
 * choice to `ActivityCard`. That one decides between the large card and the small one. `DayAdvice`
 * follows below when the colour is a warning; it is exported, so that other screens can show the
 * advice by itself.
 */
import ThemedButton from '@app/components/buttons/ThemedButton';
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { parseDay, startOfDayIn } from '@app/core/dates/StoredDay';
import { ActivityType, DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { MemberService } from '@app/domain/member/MemberService';
import { PlannedActivityCard } from '@app/widgets/calendar-cards/PlannedActivityCard';
import { usePlannedCardActions } from '@app/widgets/calendar-cards/plannedCardActions';
import { RestDayCard } from '@app/widgets/calendar-cards/RestDayCard';
import { LargeWorkoutCard } from '@app/widgets/calendar-cards/TodayActivityCard';
import { DlIcon, DlTitle, DlWrapper, isWarningColor } from '@app/widgets/day-colors/dayColorMarks';
import { dayColorAdvice, dayColorTitle } from '@app/widgets/day-colors/DaylampBottomSheet';
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Section } from './homeBlocks';

const LARGE_CARD_HEIGHT = 240;
/**
 * A minimum and not a fixed height, so a card with more content can still grow.
 */
export const largeCard = { minHeight: LARGE_CARD_HEIGHT };

interface NextWorkoutProps {
  readonly activity: PlannedActivity;
  /** Shows the small card alone, on a screen that gives the day's advice itself. */
  readonly isCompact?: boolean;
}

/** A planned activity under its day, with that day's readiness colour. */
export const NextWorkout = observer(function NextWorkout({ activity, isCompact }: NextWorkoutProps) {
  const members = useContainer(MemberService);
  const daylamp = useContainer(DaylampService);
  const dates = useDateFormatter();
  // Counted from the member's own today, which `todayId` names, and not from the clock of the
  // device.
  const daysAhead = activity.date.diff(parseDay(members.todayId), 'days');
  // Day statuses are looked up by the start of the day in the member's time zone. Without a status
  // the colour is undefined; the cards accept that, and no advice is shown.
  const color = daylamp.getDayStatus(startOfDayIn(activity.date, members.timezoneId))?.color;
  // 0 gives 'Today' and 1 gives 'Tomorrow'. Any other number, such as 2 or -1, finds nothing in
  // the array, and `??` falls back to the weekday and date in the rider's language.
  const day = [tStr('Today'), tStr('Tomorrow')][daysAhead] ?? dates.withLocale(activity.date, 'ddd, ll');
  // The advice needs three things: a full-size view, a warning colour, and an activity that is not
  // rest. A rider who rests anyway is not told to take it easy.
  return (
    <Section
      title={tStr('Next Workout')}
      aside={<BodyText level="small" weight="semibold" color="grey10" text={day} />}
    >
      {activity.type === ActivityType.Rest ? (
        <RestDayCard plannedActivity={activity} isCareer style={styles.last} />
      ) : (
        <ActivityCard activity={activity} color={color} isToday={daysAhead === 0} isCompact={isCompact} />
      )}
      {!isCompact && isWarningColor(color) && activity.type !== ActivityType.Rest && (
        <DayAdvice color={color} style={styles.advice} />
      )}
    </Section>
  );
});

interface ActivityCardProps extends NextWorkoutProps {
  /**
   * Required, though it may be undefined, so a caller cannot forget to pass the colour on.
   */
  readonly color: DayColor | undefined;
  readonly isToday: boolean;
}

/** A workout for the trainer gets the large card, and on its day the button that loads it. */
const ActivityCard = observer(function ActivityCard({ activity, color, isToday, isCompact }: ActivityCardProps) {
  // Called before the early return below although the small card does not use it, because React
  // needs the same hooks in the same order at each render.
  const actions = usePlannedCardActions(activity, color);
  const workout = activity.lazyPartialWorkout;
  // Tests, outside workouts and open rides get the small card, and so does an activity that has no
  // workout. Beginning with `workout &&` also lets TypeScript conclude, after the check below,
  // that `workout` is defined where the large card takes it as `item`. That only works while both
  // are `const`.
  const isForTrainer = workout && !workout.isTest && !activity.isOutside && !activity.isOpenRide;
  // An activity that still needs adaptation keeps the small card even if it is for the trainer, so
  // the button that loads it is not offered here.
  if (isCompact || !isForTrainer || activity.needsAdaptation) {
    return <PlannedActivityCard plannedActivity={activity} daylampColor={color} style={styles.last} />;
  }
  // Later styles win: on the day itself `withButton` replaces the minimum of 240 by 300, which
  // makes room for the button. On other days `isToday && …` is false, which React Native ignores
  // in a style list.
  return (
    <LargeWorkoutCard
      item={workout}
      onPress={() => actions.openDetails()}
      style={[largeCard, styles.last, isToday && styles.withButton]}
    >
      {isToday && (
        <View style={styles.footer}>
          <ThemedButton
            variant="primary"
            level="large"
            stretch="fullWidth"
            text={tStr('Load Workout')}
            isScrollable
            onPress={() => actions.loadWorkout()}
          />
        </View>
      )}
    </LargeWorkoutCard>
  );
});

/**
 * Unlike the components above this is no observer, so it subscribes to language changes itself;
 * the title and the advice are then looked up again when it renders.
 */
export function DayAdvice({ color, style }: { readonly color: DayColor; readonly style?: StyleProp<ViewStyle> }) {
  useSubscribeToLanguageChanges();
  return (
    <View style={[styles.day, style]}>
      <DlWrapper dlColor={color} />
      <DlIcon dlColor={color} size={20} />
      <View style={styles.texts}>
        <DlTitle dlColor={color} level="small" text={dayColorTitle(color)} />
        <BodyText level="small" text={dayColorAdvice(color)} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  last: { marginBottom: 0 },
  withButton: { minHeight: LARGE_CARD_HEIGHT + 60 },
  footer: { paddingHorizontal: 16, paddingBottom: 16 },
  advice: { marginTop: 8 },
  day: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
  texts: { flex: 1 },
});
