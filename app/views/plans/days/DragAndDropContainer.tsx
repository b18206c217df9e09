/*
 * Lays out the days of a week as drop zones and fills each with the draggable cards of its
 * activities. The week itself is not held here: a drop and a choice on a card both become an
 * action for `onChange`, and the result shows once the parent passes new `weekdays`. A drag
 * switches scrolling off through the context, and the drop handler switches it on again. The
 * member's roles and the kind of plan decide which of two card components draws the activities.
 */
import type { DragResult } from '@app/components/drag-drop/DragArea';
import { DragDropProvider } from '@app/components/drag-drop/DragDropProvider';
import { Draggable } from '@app/components/drag-drop/Draggable';
import { Droppable } from '@app/components/drag-drop/Droppable';
import { CSVContext } from '@app/components/forms/ConfigurableScrollView';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { DAY_OF_WEEK_LONG } from '@app/core/dates/days';
import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import { useMemberRoles } from '@app/domain/member/useMemberRoles';
import { translateDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import {
  type SchedulingActivity,
  type SchedulingBlockAction,
  type SchedulingWeekdays,
  WEEKDAY_KEYS,
  type WeekdayKey,
} from '@app/domain/plans/custom/SchedulingBlock';
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { View } from 'react-native';
import { ActivitySchedulingCard } from '../cards/ActivitySchedulingCard';
import { ActivitySchedulingCardGroup } from '../cards/ActivitySchedulingCardGroup';
import { formatDistances, formatDurationDisplay, formatDurationRangeDisplay } from '../cards/cardTexts';
import type { RideChanges } from '../cards/rideTypes';
import { ScheduleDayCard } from './ScheduleDayCard';

export interface DragAndDropContainerProps {
  readonly weekdays: SchedulingWeekdays;
  /** Receives every move to another day and every choice on a card, for `schedulingBlockReducer`. */
  readonly onChange: (action: SchedulingBlockAction) => void;
  /**
   * Reaches `ActivitySchedulingCard` only, so it has no effect while day cards are shown.
   */
  readonly isInBlueprint?: boolean;
  /** The week is that of a catalogue plan, whose rides keep their durations. */
  readonly isAdhocPlan?: boolean;
}

/**
 * Whatever is neither cycling nor running is named a swim.
 */
function sportOf(type: ActivityType): string {
  if (type === ActivityType.Cycling) return tStr('Ride');
  return type === ActivityType.Running ? tStr('Run') : tStr('Swim');
}

/** What tells the card from the others of its week. */
function nameOf({ type, difficulty, duration, preferredDuration, distance }: SchedulingActivity): string {
  // A chosen duration wins over the planned range. It is in minutes, so 90 becomes 5,400,000
  // milliseconds. With neither, this stays empty.
  const length =
    preferredDuration === null
      ? duration && formatDurationRangeDisplay(duration)
      : formatDurationDisplay(durationOf(preferredDuration * 60_000));
  // A distance takes precedence over any length of time.
  const size = distance ? formatDistances(distance.min, distance.max) : length;
  // Dropping empty parts keeps the label from ending in a comma when the activity has no size.
  return [sportOf(type), translateDifficultyRating(difficulty), size].filter(Boolean).join(', ');
}

/** A weekly template whose cards can be dragged between the days. It locks the `ConfigurableScrollView` meanwhile. */
export const DragAndDropContainer = observer(function DragAndDropContainer(props: DragAndDropContainerProps) {
  const { weekdays, onChange, isInBlueprint = false, isAdhocPlan = false } = props;
  const configureScrolling = useContext(CSVContext);
  const { locale } = useDateFormatter();
  // A catalogue plan gets `ActivitySchedulingCard` whatever the roles are. The hook stands first
  // in the expression so that it runs on every render.
  const hasDayCards = useMemberRoles().has(Roles.BPOpenRide, { admin: false }) && !isAdhocPlan;

  const drop = ({ source, target }: DragResult) => {
    // Comes before the early return, so a drag that ends outside the days or where it began
    // unlocks scrolling too.
    configureScrolling({ scrollEnabled: true });
    // Looking the id up narrows a plain string to a `WeekdayKey` and gives undefined for a target
    // that is no weekday.
    const to = WEEKDAY_KEYS.find((key) => key === target.droppableId);
    // A drop on the card's own day sends nothing, so dragging cannot reorder the cards within a
    // day.
    if (!to || to === source.droppableId) return;
    onChange({ type: 'move-scheduling-activity', schedulingActivityId: source.draggableId, to });
  };
  const card = (weekday: WeekdayKey, activity: SchedulingActivity, isDragging: boolean) => {
    // Sends just the changed field. The weekday goes along with the activity's id to say which day
    // holds it.
    const update = (fields: Partial<SchedulingActivity>) =>
      onChange({ type: 'update-scheduling-activity', weekday, schedulingActivityId: activity.id, props: fields });
    const changes: RideChanges = {
      onIsOutsideChange: (isOutside) => update({ isOutside }),
      onPreferredDurationChange: (preferredDuration) => update({ preferredDuration }),
      onOpenTypeChange: (openType) => update({ openType }),
    };
    const shared = { activity, isDragging, ...changes };
    if (hasDayCards) return <ScheduleDayCard {...shared} />;
    return <ActivitySchedulingCard {...shared} isInBlueprint={isInBlueprint} isAdhocPlan={isAdhocPlan} />;
  };

  return (
    <DragDropProvider onDragStart={() => configureScrolling({ scrollEnabled: false })} onDragEnd={drop}>
      <View>
        {WEEKDAY_KEYS.map((weekday, index) => {
          // ISO weekdays count from Monday as 1, so index 0 gives Monday and `WEEKDAY_KEYS` has to
          // start there. Only the day's name is used, so it does not matter which week today falls
          // in.
          const day = utcNow()
            .locale(locale)
            .isoWeekday(index + 1);
          return (
            <Droppable key={weekday} id={weekday} label={day.format(DAY_OF_WEEK_LONG)}>
              {({ isHoveredOver }) => (
                <ActivitySchedulingCardGroup label={day.format('dd')} isHoveredOver={isHoveredOver}>
                  {weekdays[weekday].map((activity) => (
                    <Draggable key={activity.id} id={activity.id} label={nameOf(activity)}>
                      {({ isDragging }) => card(weekday, activity, isDragging)}
                    </Draggable>
                  ))}
                </ActivitySchedulingCardGroup>
              )}
            </Droppable>
          );
        })}
      </View>
    </DragDropProvider>
  );
});
