/*
 * Shows one activity from a day of the plan, with the kind of card chosen by its type. A ride
 * brings only the id of its workout, so the workout is loaded first, and until then its place is
 * taken by a spinner or, after a failure, by a message that can be pressed to retry. Events, runs
 * and swims bring their own name and figures, so they are drawn at once and do not react to
 * presses.
 */
import Spinner from '@app/components/feedback/Spinner';
import ActivityTypeIcon from '@app/components/icons/ActivityTypeIcon';
import { Icon } from '@app/components/icons/Icon';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { ActivityType, OpenType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { getStageText } from '@app/domain/events/eventTexts';
import { WorkoutService } from '@app/domain/workouts/WorkoutService';
import { WorkoutDetails } from '@app/slots/workouts';
import { useGetOriginalWorkoutPoints } from '@app/widgets/pictures/useGetOriginalWorkoutPoints';
import {
  type CardOrientation,
  WorkoutCardActivityImage,
  WorkoutCardBody,
  WorkoutCardBodyBottomRow,
  WorkoutCardBodyMiddleRow,
  WorkoutCardBodyTopRow,
  WorkoutCardContent,
  WorkoutCardContentImageWrapper,
  WorkoutCardMeta,
  WorkoutCardRacePriority,
  WorkoutCardTitle,
  WorkoutCardWrapper,
} from '@app/widgets/workout-card/cardLayout';
import { getWorkoutCardDataGroups, WorkoutCardDataGroups } from '@app/widgets/workout-card/dataGroups';
import { WorkoutCard } from '@app/widgets/workout-card/WorkoutCard';
import { isTablet } from '@platform/device/startFlags';
import { StyleSheet } from 'react-native';
import type { OverviewActivity, OverviewEvent, OverviewOtherWorkout, OverviewRide } from './OverviewData';

/**
 * Evaluated once when the module loads, so the cards keep this layout however the device is
 * turned.
 */
const orientation: CardOrientation = isTablet ? 'landscape' : 'portrait';

/**
 * The test for cycling narrows the union: the first branch gets an `OverviewRide`, the second what
 * is left. A new member of the union therefore has to fit `NonWorkoutCard` or be given a branch.
 */
export function OverviewActivityCard({ activity }: { readonly activity: OverviewActivity }) {
  return activity.type === ActivityType.Cycling ? (
    <WorkoutByIdCard ride={activity} />
  ) : (
    <NonWorkoutCard activity={activity} />
  );
}

function WorkoutByIdCard({ ride: { workoutId, openType, originalDayRating } }: { readonly ride: OverviewRide }) {
  useSubscribeToLanguageChanges();
  const workouts = useContainer(WorkoutService);
  const panels = useContainer(SidePanelService);
  const {
    value: workout,
    hasFailed,
    retry,
  } = useLoaded(workoutId, async (id) => {
    // A lookup can succeed and still find nothing. Throwing turns that into a failed load, so the
    // member gets the retry message instead of a card without a workout.
    const found = await workouts.get(id);
    if (!found) throw new Error(`Workout ${id} is not on this device`);
    return found;
  });
  // Stands above the early return because hooks have to run in the same order on each render. The
  // flag is false while the workout is still missing, and for one that is not outside.
  const insidePoints = useGetOriginalWorkoutPoints(workoutId, !!workout?.isOutside);
  // From here to the end of the block there is no workout to draw. The wrapper is disabled until
  // the load has failed, so a press cannot start a second load during the first.
  if (!workout) {
    return (
      <WorkoutCardWrapper cardProps={{ onPress: retry, disabled: !hasFailed }} style={styles.waiting}>
        {hasFailed ? (
          <BodyText level="small" text={tStr('This workout could not be loaded. Press to try again.')} />
        ) : (
          <Spinner />
        )}
      </WorkoutCardWrapper>
    );
  }
  // Defined after the guard, so `workout` is certain to be there. The card below disables the
  // press for an open ride, and the panel opens for fixed workouts only.
  const showDetails = () => panels.openPrimary(WorkoutDetails, { type: 'workout', workout, footerType: 'none' });
  return (
    <WorkoutCard
      item={workout}
      cardProps={{ onPress: showDetails, disabled: openType !== OpenType.None }}
      orientation={orientation}
      openType={openType}
      originalDayRating={originalDayRating}
      points={insidePoints}
      showOutsideImage
      hideFooter
    />
  );
}

/** An event, a run or a swim, which has an icon in place of a profile. */
function NonWorkoutCard({ activity }: { readonly activity: OverviewEvent | OverviewOtherWorkout }) {
  useSubscribeToLanguageChanges();
  // TypeScript narrows `activity` through this constant as well, which is what allows
  // `racePriority` to be read in one branch and the sport's `type` in the other.
  const isEvent = activity.type === 'event';
  return (
    <WorkoutCardWrapper racePriority={isEvent ? activity.racePriority : null} cardProps={{ disabled: true }}>
      <WorkoutCardContent orientation={orientation}>
        <WorkoutCardContentImageWrapper orientation={orientation}>
          <WorkoutCardActivityImage orientation={orientation}>
            {isEvent ? (
              <Icon name="race" color="grey15" size={32} />
            ) : (
              <ActivityTypeIcon activityType={activity.type} color="grey15" size={32} />
            )}
          </WorkoutCardActivityImage>
        </WorkoutCardContentImageWrapper>
        <WorkoutCardBody orientation={orientation}>
          <WorkoutCardBodyTopRow>
            <WorkoutCardTitle text={activity.name} />
            {isEvent && <WorkoutCardRacePriority racePriority={activity.racePriority} />}
          </WorkoutCardBodyTopRow>
          <WorkoutCardBodyMiddleRow>
            <WorkoutCardMeta text={isEvent ? tStr('Race') : getStageText(activity.type)} />
          </WorkoutCardBodyMiddleRow>
          <WorkoutCardBodyBottomRow>
            <WorkoutCardDataGroups data={getWorkoutCardDataGroups(activity)} />
          </WorkoutCardBodyBottomRow>
        </WorkoutCardBody>
      </WorkoutCardContent>
    </WorkoutCardWrapper>
  );
}

/**
 * The fixed height keeps a visible and pressable area while there is only a spinner or a message
 * to show.
 */
const styles = StyleSheet.create({
  waiting: { height: 80, paddingHorizontal: 16, alignItems: 'center', justifyContent: 'center' },
});
