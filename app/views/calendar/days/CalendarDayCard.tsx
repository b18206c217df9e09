/*
 * Draws one day of the calendar: a frame with a pressable date, the day's cards inside it, and a
 * placeholder when the day has no workouts. CalendarDayCard picks the placeholder through
 * getCardType, while DayEntries turns the item's lists into cards. The height is not measured
 * here. It comes from the caller, which computes it with the same getCardType and
 * largeCardActivity, so a card chosen differently here would no longer fit its frame.
 */
import { spokenName } from '@app/components/buttons/spokenName';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { DAY_OF_MONTH_NUMBER, DAY_OF_WEEK_LONG, DAY_OF_WEEK_SHORT } from '@app/core/dates/days';
import { ActivityType, DayColor } from '@app/core/enumerations';
import type { CalendarDayItem } from '@app/domain/calendar/calendarItems';
import { activityComparator, plannedActivityComparator, workoutRecordComparator } from '@app/domain/calendar/dayOrder';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { AnnotationCard } from '@app/slots/scheduling';
import { ANNOTATION_HEIGHT, ITEM_SPACING } from '@app/widgets/calendar-cards/cardHeights';
import { ActivityCard, WorkoutRecordCard } from '@app/widgets/calendar-cards/completedCards';
import { DayFrame } from '@app/widgets/calendar-cards/DayFrame';
import { FtpUpdateCard, toCalendarLabel } from '@app/widgets/calendar-cards/FtpUpdateCard';
import { EmptyDayCard } from '@app/widgets/calendar-cards/plainCards';
import { PlannedActivityCard } from '@app/widgets/calendar-cards/PlannedActivityCard';
import { RestDayCard } from '@app/widgets/calendar-cards/RestDayCard';
import { TodayActivityCard } from '@app/widgets/calendar-cards/TodayActivityCard';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { CalendarViewModel } from '../CalendarViewModel';
import { getCardType, largeCardActivity } from './dayLayout';
import { EmptyTodayCard } from './EmptyTodayCard';

/**
 * SpokenWeek passes the same id to focusFirst to reach a day's date, so both sides have to build
 * it here.
 */
export const dateCellId = (dayId: string): string => `date:${dayId}`;

export interface CalendarDayCardProps {
  readonly item: CalendarDayItem;
  /**
   * The full height from getDayHeight, including the space between the cards.
   */
  readonly height: number;
  readonly viewModel: CalendarViewModel;
}

export const CalendarDayCard = observer(function CalendarDayCard({ item, height, viewModel }: CalendarDayCardProps) {
  const { withLocale } = useDateFormatter();
  const { id, date, isToday } = item;
  // Until the first full sync is complete, an empty day may only be waiting for its data, so its
  // card is told that a download is running.
  const [isDownloaded] = useMemberSetting(MemberSettingKey.IsInitialFullSyncComplete);
  const color = item.daylampStatus?.color;
  // The flag is passed as a function because getCardType calls it only for an empty day that is
  // today. Other days never read it, so a change of it does not render them again.
  const type = getCardType(item, () => viewModel.isTodayWithinTrainingPlan);
  // A day without a status has no colour, and the new activity then starts from green. Pressing
  // the date and pressing either placeholder lead here.
  const addActivity = () => viewModel.addActivity(id, color ?? DayColor.Green);

  return (
    <DayFrame
      testID={`day:${id}`}
      date={date}
      isToday={isToday}
      color={color}
      height={height}
      dateProps={{
        role: 'button',
        accessibilityLabel: spokenName(
          withLocale(date, `${DAY_OF_WEEK_SHORT} ${DAY_OF_MONTH_NUMBER}`),
          withLocale(date, `${DAY_OF_WEEK_LONG} MMMM Do`),
        ),
        accessibilityHint: 'Add activity ',
        testID: dateCellId(id),
        onPress: addActivity,
      }}
    >
      <DayEntries item={item} viewModel={viewModel} />
      {type === 'Empty' && <EmptyDayCard onDateItemPress={addActivity} isDownloading={!isDownloaded} />}
      {type === 'EmptyAddWorkout' && <EmptyTodayCard onDateItemPress={addActivity} />}
    </DayFrame>
  );
});

/**
 * Being an observer of its own, it can render again without the frame around it. The toSorted
 * calls return new arrays and leave the item's lists in their own order.
 */
const DayEntries = observer(function DayEntries({ item, viewModel }: Omit<CalendarDayCardProps, 'height'>) {
  const { workoutRecords, activities, plannedActivities } = item;
  const daylampColor = item.daylampStatus?.color;
  // The result is the same object as in plannedActivities, since sorting copies only the array.
  // That is why it can be compared by identity below.
  const large = largeCardActivity(item);
  // One ride record, one activity or one planned activity marked complete by hand is enough. A day
  // with a rest entry and one ride gives 1 + 0 > 0, so its rest card is dimmed.
  const hasTrained =
    workoutRecords.length + activities.length > 0 || plannedActivities.some((each) => each.isManualComplete);
  return (
    <>
      {item.annotations.map((annotation) => (
        <View key={annotation.id} style={styles.annotation}>
          <AnnotationCard
            annotation={annotation}
            scrollToDate={viewModel.scrollToDateMYD}
            onAnnotationDeleted={viewModel.resetAdaptCheck}
          />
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
        // Rest comes first, and largeCardActivity never returns a rest entry, so this return
        // cannot take the large card's place.
        if (each.type === ActivityType.Rest)
          return <RestDayCard key={each.id} plannedActivity={each} isDimmed={hasTrained} />;
        // getItemHeight makes the same comparison when it adds up the heights, so the two have to
        // change together.
        const PlannedCard = each === large ? TodayActivityCard : PlannedActivityCard;
        return <PlannedCard key={each.id} plannedActivity={each} daylampColor={daylampColor} />;
      })}
    </>
  );
});

/**
 * The wrapper includes the space below the card, matching what getItemHeight adds for each
 * annotation.
 */
const styles = StyleSheet.create({ annotation: { height: ANNOTATION_HEIGHT + ITEM_SPACING } });
