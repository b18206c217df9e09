/*
 * Shows one workout or planned activity in a side panel and picks the body by the service's
 * selection: inside, outside, or an open ride. On mounting, the panel hands its props to the
 * shared service as its opener, then renders what the service holds. The tabs and the footer read
 * the same service, so a change of version reaches header, body and footer together. As there is
 * one service for all panels, a panel releases it on closing and reclaims it when it falls vacant.
 */
import { useClick } from '@app/components/analytics/useClick';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { HEADER_HEIGHT } from '@app/components/side-panel/blocks/HeaderContainer';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { PlannedMiscDetailsContainer, WORKOUT_DETAILS_KEY, type WorkoutDetailsProps } from '@app/slots/workouts';
import { Navigator, NavigatorButton } from '@app/widgets/details/Navigator';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet } from 'react-native';
import { InsideWorkoutDetails } from './InsideWorkoutDetails';
import { OutsideWorkoutDetails } from './OutsideWorkoutDetails';
import { WorkoutDetailsFooter } from './WorkoutDetailsFooter';

/** The side panel of one workout or planned activity. It shows whatever `WorkoutDetailsService` holds. */
export const WorkoutDetails = observer(function WorkoutDetails(props: WorkoutDetailsProps) {
  const details = useContainer(WorkoutDetailsService);
  const { hasFailed, retry } = useDetailsOf(props);

  const { workoutState: state, plannedActivity } = details;
  const isOpenRide = state?.selection === 'group' || state?.selection === 'solo';
  // Tabs are only for a workout opened as such that has an outside version. A planned activity
  // shows a title instead, as does a workout whose inside slot holds an outside one.
  const hasTabs = props.type === 'workout' && !!state?.outside && !state.inside?.isOutside;
  return (
    <BasicSidePanel
      {...(hasTabs
        ? { headerComponent: <VersionTabs /> }
        : {
            title: titleOf(props.type === 'workout' ? null : (plannedActivity ?? props.plannedActivity)),
            titleIcon: 'vl',
          })}
      isWorkoutDetails
      sidePanelKey={WORKOUT_DETAILS_KEY}
      loading={!state && !hasFailed}
      fullSize={!isOpenRide}
      footer={state && { type: 'custom', Component: <WorkoutDetailsFooter {...props} /> }}
    >
      {!state && <FailureScreen failure={null} title={tStr('This workout could not be opened')} onRetry={retry} />}
      {state?.selection === 'inside' && state.inside && (
        <InsideWorkoutDetails
          key={state.inside.id}
          workout={state.inside}
          plannedActivity={plannedActivity}
          namesPanel={hasTabs}
        />
      )}
      {state?.selection === 'outside' && state.outside && (
        <OutsideWorkoutDetails workout={state.outside} plannedActivity={plannedActivity} namesPanel={hasTabs} />
      )}
      {isOpenRide && plannedActivity && (
        <PlannedMiscDetailsContainer
          plannedActivity={plannedActivity}
          activityDifficulty={props.activityDifficulty}
          onUpdate={details.showPlanned}
        />
      )}
    </BasicSidePanel>
  );
});

/** Points the shared service at the panel's subject for as long as the panel is mounted. */
function useDetailsOf(props: WorkoutDetailsProps) {
  const details = useContainer(WorkoutDetailsService);
  // Keeps the first props for the panel's whole life, because the service has to get the same
  // object on opening and closing. Later props do not change the subject; that takes a new mount.
  const [opener] = useState(props);
  const loaded = useLoaded(opener, () => details.init(opener));
  // Passing the opener lets the service tell whose panel closes, so an older panel cannot clear a
  // newer one's workout.
  useEffect(() => () => details.deconstruct(opener), [details, opener]);

  // A second details panel takes the service over. When that one closes, this one takes it back.
  const isVacant = details.opener === null;
  // Looks at the opener again, since another panel may have claimed the service between render and
  // effect. As an effect event it sees the latest `loaded` without being a dependency, so the
  // effect runs on mount and when the vacancy changes, not on each render.
  const takeBack = useEffectEvent(() => details.opener === null && loaded.retry());
  useEffect(() => void takeBack(), [isVacant]);
  return loaded;
}

/**
 * Skipped is tested first and wins over complete. Null stands for a workout opened without a plan.
 */
function titleOf(planned: PlannedActivity | null): string {
  if (!planned) return tStr('Workout');
  if (planned.isSkipped) return tStr('Skipped');
  return planned.isComplete ? tStr('Complete') : tStr('Planned');
}

const VersionTabs = observer(function VersionTabs() {
  const details = useContainer(WorkoutDetailsService);
  const click = useClick();
  const tab = (version: 'inside' | 'outside') => ({
    isSelected: details.workoutState?.selection === version,
    onPress: click(version, () => details.updateWorkoutSelection(version)),
  });
  return (
    <Navigator style={styles.tabs}>
      <NavigatorButton text={tStr('Inside')} {...tab('inside')} />
      <NavigatorButton text={tStr('Outside')} {...tab('outside')} />
    </Navigator>
  );
});

/**
 * Outside tablets the tabs are pushed to the right end of the header.
 */
const styles = StyleSheet.create({
  tabs: { flex: 1, height: HEADER_HEIGHT, ...(!isTablet && { justifyContent: 'flex-end', marginRight: 8 }) },
});
