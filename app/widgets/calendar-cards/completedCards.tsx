/*
 * Draws the cards of finished rides and of finished activities in other sports. Both fill the same
 * `CardRow` with a picture, badges, a title and figures, and a press opens their details in the
 * primary side panel. The ride card also looks up the ride's progression in the calendar's store,
 * which supplies its level for some members and decides whether a footer with the difficulty
 * appears. Member data and the calendar may be absent during a render, so each has a fallback.
 */
import { Card } from '@app/components/feedback/Card';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { Activity } from '@app/data/entities/Activity';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { CalendarCompletedActivityDetails, CalendarCompletedWorkoutDetails } from '@app/slots/rides';
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { StyleSheet } from 'react-native';
import { DifficultyLevel } from '../levels/DifficultyLevel';
import { useWatchForRidegradesRoleSync } from '../levels/levelHooks';
import { ProgressionInfo } from '../levels/ProgressionInfo';
import { WorkoutImage } from '../pictures/WorkoutImage';
import { longActivityAdjective } from '../scheduling/activityNouns';
import { WorkoutCardMeta, WorkoutCardTitle } from '../workout-card/cardLayout';
import { CalendarContext } from './CalendarContext';
import { getActivityDataGroups, getRunningActivityDataGroups, getWorkoutRecordDataGroups } from './cardFigures';
import { ITEM_SPACING, shouldDisplayFooterWorkoutRecord } from './cardHeights';
import { CatalogueBadge, ProviderIcon } from './cardIcons';
import { CARD_PICTURE, CardFooter, CardRow } from './CardRow';
import { ProgressionDelta } from './ProgressionDelta';

/**
 * Both cards spread this, so their pictures share one size and orientation.
 */
const PICTURE = { ...CARD_PICTURE, orientation: 'landscape' } as const;

/** A completed ride on the calendar. */
export const WorkoutRecordCard = observer(function WorkoutRecordCard({ ride }: { readonly ride: WorkoutRecord }) {
  // Without a view model the progression below is undefined, and the card is drawn without its
  // footer.
  const calendar = useContext(CalendarContext).viewModel?.calendar;
  const panels = useContainer(SidePanelService);
  // Until a member is known the list is empty, which leads to the workout's own level and not the
  // one from the progression.
  const roles = useContainer(MemberService).current?.roles ?? [];
  // The footer is held back during a sync, even if a progression with a rating is at hand.
  const { isSyncing } = useWatchForRidegradesRoleSync();

  const progression = calendar?.store.progressionOf(ride.id);
  // A ride without a workout of its own borrows the one of the activity it was matched with. Both
  // may be undefined, hence the optional access further down.
  const workout = ride.lazyPartialWorkout ?? ride.matchedActivity?.lazyPartialWorkout;
  // The role alone picks the source, and there is no fallback between the two. A member with early
  // access whose ride has no progression gets an undefined level here, even if the workout has
  // one.
  const level = roles.includes(Roles.RidegradesV2EarlyAccess)
    ? { progressionId: progression?.progressionId, rungmark: progression?.keyLevel }
    : { progressionId: workout?.progressionId, rungmark: workout?.rungmark };

  // The panel receives the ride itself and not its id.
  const open = () => panels.openPrimary(CalendarCompletedWorkoutDetails, { workoutRecord: ride });
  return (
    <Card onPress={open} testID="workoutRecordCard" style={styles.card}>
      <CardRow
        status="completed"
        picture={<WorkoutImage {...PICTURE} workoutRecord={ride} isOutside={ride.isOutside} />}
        badges={
          <>
            {ride.isOutsideVlWorkout && <CatalogueBadge />}
            <ProviderIcon externalSource={ride.outsideSource} />
          </>
        }
        title={<WorkoutCardTitle text={ride.name} role="none" />}
        meta={
          <>
            <ProgressionInfo {...level} />
            {workout?.isTest && <WorkoutCardMeta text={tStr('Fitness Assessment')} />}
          </>
        }
        figures={getWorkoutRecordDataGroups(ride)}
      />
      {progression && !isSyncing && shouldDisplayFooterWorkoutRecord(ride, roles, progression) && (
        <CardFooter>
          <DifficultyLevel difficultyRating={progression.difficultyRating} />
          <ProgressionDelta deltaNumber={progression.delta} />
        </CardFooter>
      )}
    </Card>
  );
});

/** A completed activity of another sport. */
export const ActivityCard = observer(function ActivityCard({ activity }: { readonly activity: Activity }) {
  const panels = useContainer(SidePanelService);
  // Units are metric until the member is known, so a run may switch from kilometres to miles once
  // the member arrives.
  const isMetric = useContainer(MemberService).current?.isMetric ?? true;
  // The type also goes to the picture, because the activity is passed as a record only after its
  // images have been generated. Before that the picture has just the type to go by.
  const { type } = activity;
  const open = () => panels.openPrimary(CalendarCompletedActivityDetails, { activity });
  return (
    <Card onPress={open} testID="activityCard" style={styles.card}>
      <CardRow
        status="completed"
        picture={<WorkoutImage {...PICTURE} type={type} workoutRecord={activity.imagesLastGenerated && activity} />}
        badges={<ProviderIcon externalSource={activity.externalSource} />}
        title={<WorkoutCardTitle text={activity.name} role="none" />}
        meta={<WorkoutCardMeta text={kindOf(type)} />}
        figures={
          type === ActivityType.Running
            ? getRunningActivityDataGroups(activity, isMetric)
            : getActivityDataGroups(activity)
        }
      />
    </Card>
  );
});

/**
 * Three sports have short nouns of their own, and the rest take the longer wording shared with
 * scheduling. Cycling is included, since an activity can have that type without being a
 * `WorkoutRecord`.
 */
function kindOf(type: ActivityType): string {
  if (type === ActivityType.Cycling) return tStr('Bike');
  if (type === ActivityType.Running) return tStr('Run');
  if (type === ActivityType.Swimming) return tStr('Swim');
  return longActivityAdjective(type);
}

/**
 * This margin is part of the space a card takes up in the list, whose row heights are computed and
 * not measured. It must stay the constant that those sums use.
 */
const styles = StyleSheet.create({ card: { marginBottom: ITEM_SPACING } });
