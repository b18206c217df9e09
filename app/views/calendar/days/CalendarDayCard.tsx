import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { LAYOUT_MAX_WIDTH } from '@app/components/layout/MaxWidthLayout';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { DAY_OF_MONTH_NUMBER, DAY_OF_WEEK_LONG, DAY_OF_WEEK_SHORT } from '@app/core/dates/days';
import { ActivityType, DayColor } from '@app/core/enumerations';
import type { CalendarDayItem } from '@app/domain/calendar/calendarItems';
import { activityComparator, plannedActivityComparator, workoutRecordComparator } from '@app/domain/calendar/dayOrder';
import { AnnotationCard } from '@app/slots/scheduling';
import { ANNOTATION_HEIGHT, ITEM_SPACING } from '@app/widgets/calendar-cards/cardHeights';
import { ActivityCard, WorkoutRecordCard } from '@app/widgets/calendar-cards/completedCards';
import { FtpUpdateCard, toCalendarLabel } from '@app/widgets/calendar-cards/FtpUpdateCard';
import { EmptyDayCard } from '@app/widgets/calendar-cards/plainCards';
import { PlannedActivityCard } from '@app/widgets/calendar-cards/PlannedActivityCard';
import { RestDayCard } from '@app/widgets/calendar-cards/RestDayCard';
import { TodayActivityCard } from '@app/widgets/calendar-cards/TodayActivityCard';
import { DlIcon, DlWrapper, isWarningColor } from '@app/widgets/day-colors/dayColorMarks';
import { dayColorTitle, useDaylampBottomSheet } from '@app/widgets/day-colors/DaylampBottomSheet';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { CalendarViewModel } from '../CalendarViewModel';
import { getCardType, largeCardActivity } from './dayLayout';
import { EmptyTodayCard } from './EmptyTodayCard';

export const dateCellId = (dayId: string): string => `date:${dayId}`;

export interface CalendarDayCardProps {
  readonly item: CalendarDayItem;
  readonly height: number;
  readonly viewModel: CalendarViewModel;
}

/** One day: its date and colour at the left, and its cards beside them. */
export const CalendarDayCard = observer(function CalendarDayCard({ item, height, viewModel }: CalendarDayCardProps) {
  const { withLocale } = useDateFormatter();
  const explainColor = useDaylampBottomSheet();
  const { id, date, isToday } = item;
  const color = item.daylampStatus?.color;
  const type = getCardType(item, () => viewModel.isTodayWithinTrainingPlan);
  const addActivity = () => viewModel.addActivity(id, color ?? DayColor.Green);

  return (
    <View testID={`day:${id}`} style={[styles.day, { height }]}>
      <DlWrapper dlColor={color} />
      <View style={styles.columns}>
        <View style={styles.dateColumn}>
          <TouchableOpacityScrollable
            accessibilityRole="button"
            accessibilityLabel={withLocale(date, `${DAY_OF_WEEK_LONG} MMMM Do`)}
            accessibilityHint="Add activity "
            aria-current={isToday ? 'date' : undefined}
            testID={dateCellId(id)}
            onPress={addActivity}
            style={[styles.date, isToday && styles.today]}
          >
            <BodyText
              {...dateText}
              text={withLocale(date, DAY_OF_WEEK_SHORT)}
              color={isToday ? 'red2' : 'grey10'}
              style={styles.weekday}
            />
            <BodyText
              {...dateText}
              text={withLocale(date, DAY_OF_MONTH_NUMBER)}
              color={isToday ? 'white' : 'grey12'}
              style={styles.number}
            />
          </TouchableOpacityScrollable>
          {isWarningColor(color) && (
            <TouchableOpacityScrollable
              accessibilityRole="button"
              accessibilityLabel={dayColorTitle(color)}
              onPress={() => explainColor({ daylampColor: color })}
              style={styles.colorIcon}
            >
              <DlIcon dlColor={color} />
            </TouchableOpacityScrollable>
          )}
        </View>
        <View style={styles.cards}>
          <DayEntries item={item} viewModel={viewModel} />
          {type === 'Empty' && <EmptyDayCard onDateItemPress={addActivity} />}
          {type === 'EmptyAddWorkout' && <EmptyTodayCard onDateItemPress={addActivity} />}
        </View>
      </View>
    </View>
  );
});

const DayEntries = observer(function DayEntries({ item, viewModel }: Omit<CalendarDayCardProps, 'height'>) {
  const { workoutRecords, activities, plannedActivities } = item;
  const daylampColor = item.daylampStatus?.color;
  const large = largeCardActivity(item);
  const hasTrained =
    workoutRecords.length + activities.length > 0 || plannedActivities.some((each) => each.isManualComplete);
  return (
    <>
      {item.annotations.map((annotation) => (
        <View key={annotation.id} style={styles.annotation}>
          {AnnotationCard.isBound() && (
            <AnnotationCard
              annotation={annotation}
              scrollToDate={viewModel.scrollToDateMYD}
              onAnnotationDeleted={viewModel.resetAdaptCheck}
            />
          )}
        </View>
      ))}
      {item.fitnessThresholds.map(({ id, value, percentChange, source }) => (
        <FtpUpdateCard key={id} ftp={value} percentChange={percentChange} source={toCalendarLabel(source)} />
      ))}
      {workoutRecords.toSorted(workoutRecordComparator).map((ride) => (
        <WorkoutRecordCard key={ride.id} ride={ride} />
      ))}
      {activities.toSorted(activityComparator).map((activity) => (
        <ActivityCard key={activity.id} activity={activity} />
      ))}
      {plannedActivities.toSorted(plannedActivityComparator).map((each) => {
        if (each.type === ActivityType.Rest)
          return <RestDayCard key={each.id} plannedActivity={each} isSkipped={hasTrained} />;
        const PlannedCard = each === large ? TodayActivityCard : PlannedActivityCard;
        return <PlannedCard key={each.id} plannedActivity={each} daylampColor={daylampColor} />;
      })}
    </>
  );
});

const dateText = {
  weight: 'semibold',
  numberOfLines: 1,
  maxFontSizeMultiplier: MAX_TEXT_SCALING_FACTOR_SMALL,
} as const;

const styles = StyleSheet.create({
  day: { alignItems: 'center' },
  columns: {
    width: '100%',
    maxWidth: LAYOUT_MAX_WIDTH,
    flexDirection: 'row',
    paddingTop: ITEM_SPACING,
    paddingRight: 16,
  },
  dateColumn: { width: isTablet ? 76 : 58 },
  date: { height: 44, justifyContent: 'center', paddingLeft: 16, outlineOffset: -2 },
  today: { paddingLeft: 12, borderLeftWidth: 4, borderLeftColor: colors.red },
  weekday: { fontSize: 12, lineHeight: 14 },
  number: { fontSize: isTablet ? 24 : 18, lineHeight: isTablet ? 26 : 22 },
  colorIcon: { height: 44, paddingTop: 8, paddingLeft: 16, outlineOffset: -2 },
  cards: { flex: 1 },
  annotation: { height: ANNOTATION_HEIGHT + ITEM_SPACING },
});
