import { ActivityType } from '@app/core/enumerations';
import type { CalendarDayItem, CalendarItem } from '@app/domain/calendar/calendarItems';
import { plannedActivityComparator } from '@app/domain/calendar/dayOrder';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import {
  ANNOTATION_HEIGHT,
  canShowKestrel,
  EMPTY_DAY_HEIGHT,
  EMPTY_TODAY_HEIGHT,
  FOOTER_HEIGHT,
  FTP_UPDATE_HEIGHT,
  ITEM_SPACING,
  largeCardHeight,
  shouldDisplayFooterPlannedActivity,
  shouldDisplayFooterWorkoutRecord,
  TODAY_FOOTER_KESTREL_HEIGHT,
  WEEK_HEADER_HEIGHT,
  WORKOUT_HEIGHT,
} from '@app/widgets/calendar-cards/cardHeights';
import { isWarningColor } from '@app/widgets/day-colors/dayColorMarks';
import { isTablet } from '@platform/device/startFlags';

const EMPTY_HEIGHT = EMPTY_DAY_HEIGHT + ITEM_SPACING;
/** An empty day needs this much more for the colour's icon below its date. */
const COLOR_ICON_HEIGHT = 32;

export type DayCardType = 'Empty' | 'EmptyAddWorkout' | 'NotEmpty' | 'ScheduledFtpTestWithKestrelButton';

/** Annotations and FTP changes do not keep a day from being empty. */
const isEmpty = (day: CalendarDayItem) =>
  day.plannedActivities.length + day.workoutRecords.length + day.activities.length === 0;

export function getCardType(day: CalendarDayItem, isTodayWithinTrainingPlan: () => boolean): DayCardType {
  if (isEmpty(day)) return day.isToday && !isTodayWithinTrainingPlan() ? 'EmptyAddWorkout' : 'Empty';
  return day.plannedActivities.some(canShowKestrel) ? 'ScheduledFtpTestWithKestrelButton' : 'NotEmpty';
}

/** On a phone, today's first planned activity gets the large card if it is a workout to ride indoors. */
export function largeCardActivity(day: CalendarDayItem): PlannedActivity | null {
  if (isTablet || !day.isToday) return null;
  const [first] = day.plannedActivities.toSorted(plannedActivityComparator);
  const isIndoorWorkout = first?.lazyPartialWorkout && !first.isOutside && !first.isOpenRide;
  return isIndoorWorkout && first.type !== ActivityType.Rest ? first : null;
}

/** The height of a row's cards, each with the space below it. */
export function getItemHeight(item: CalendarItem, roles: readonly string[]): number {
  if (item.type === 'week') return WEEK_HEADER_HEIGHT;
  const large = largeCardActivity(item);
  const progressions = item.activityProgressions;
  const card = (hasFooter: boolean) => WORKOUT_HEIGHT + (hasFooter ? FOOTER_HEIGHT : 0);
  const cards = [
    ...item.annotations.map(() => ANNOTATION_HEIGHT),
    ...item.fitnessThresholds.map(() => FTP_UPDATE_HEIGHT),
    ...item.workoutRecords.map((ride) => {
      const progression = progressions.find(({ id }) => id === ride.id);
      return card(shouldDisplayFooterWorkoutRecord(ride, roles, progression));
    }),
    ...item.activities.map(() => card(false)),
    ...item.plannedActivities.map((each) =>
      each === large ? largeCardHeight(each) : card(!each.isOpenRide && shouldDisplayFooterPlannedActivity(each)),
    ),
  ];
  return cards.reduce((sum, height) => sum + height + ITEM_SPACING, ITEM_SPACING + (isEmpty(item) ? EMPTY_HEIGHT : 0));
}

export interface DayFacts {
  readonly roles: readonly string[];
  readonly isTodayWithinTrainingPlan: boolean;
}

/** All that a day takes in the list: its cards, and what its type and its colour add to them. */
export function getDayHeight(day: CalendarDayItem, facts: DayFacts): number {
  return getItemHeight(day, facts.roles) + heightAdjustment(day, facts);
}

function heightAdjustment(day: CalendarDayItem, facts: DayFacts): number {
  switch (getCardType(day, () => facts.isTodayWithinTrainingPlan)) {
    case 'Empty':
      return isWarningColor(day.daylampStatus?.color) ? COLOR_ICON_HEIGHT : 0;
    case 'EmptyAddWorkout':
      return EMPTY_TODAY_HEIGHT - EMPTY_DAY_HEIGHT;
    case 'ScheduledFtpTestWithKestrelButton':
      return TODAY_FOOTER_KESTREL_HEIGHT * day.plannedActivities.filter(canShowKestrel).length;
    case 'NotEmpty':
      return 0;
  }
}
