/*
 * Steps through the views after an FTP test by means of one state value: celebration,
 * introduction, new levels, details. Views move on through the function in the context, and steps
 * that don't apply are skipped. Each way out, Back included, sets the state to the details, and a
 * single effect on that state leaves for the calendar.
 */
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { logFailureOf } from '@app/core/logging/failures';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { useBackWhileOpen } from '@app/navigation/backHooks';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { type PostRampTest as PostRampTestSlot, PostWorkoutDetails } from '@app/slots/afterRide';
import { lockToPortrait } from '@platform/device/orientation';
import { isTablet } from '@platform/device/startFlags';
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react';
import { NewFTPInfo, NewRungmarks } from './levelViews';
import { NewFTPCelebration } from './NewFTPCelebration';
import { PostRampTestContext } from './PostRampTestContext';
import { useNewLevels } from './useNewLevels';

const BACK_KEY = 'post-ramp-test';
/**
 * The keys are the view names held in state, so the state picks its component directly. The
 * details are missing here because they are handled before the lookup.
 */
const VIEWS = { NewFTPCelebration, NewFTPInfo, NewRungmarks };

/** Leads from the end of an FTP test to the calendar and the ride's details: by way of a celebration, if the FTP rose. */
export const PostRampTest = observer(function PostRampTest(props: ComponentProps<typeof PostRampTestSlot>) {
  const { currentFtp, newFtp, workoutRecord, workoutDetailsProps, displayWorkoutDetails, close } = props;
  const navigation = useContainer(NavigationService);
  const panels = useContainer(SidePanelService);
  const [showsIntro, setShowsIntro] = useMemberSetting(MemberSettingKey.CareerShowProgressionsPostRampTestIntro);
  // Evaluated at mount only. A missing FTP counts as 0, so any positive result is a rise, while an
  // equal one goes straight to the details.
  const [view, setView] = useState<keyof typeof VIEWS | 'PostWorkoutDetails'>(
    newFtp > (currentFtp ?? 0) ? 'NewFTPCelebration' : 'PostWorkoutDetails',
  );
  // The second argument is true only while the levels view is showing. The flag for levels to lose
  // stays here to choose the route, and the rest goes to the context.
  const { hasLevelsToLose, ...levels } = useNewLevels(workoutRecord, view === 'NewRungmarks');
  const isFinished = view === 'PostWorkoutDetails';

  // The introduction always leads to the levels, so its test comes first. From the celebration, a
  // rider with no levels to lose skips both. The setting is written as the introduction opens, and
  // a failed write is logged without holding up the flow.
  const goToNextView = () => {
    if (view === 'NewFTPInfo') return setView('NewRungmarks');
    if (view === 'NewRungmarks' || !hasLevelsToLose) return setView('PostWorkoutDetails');
    setView(showsIntro ? 'NewFTPInfo' : 'NewRungmarks');
    if (showsIntro) logFailureOf(setShowsIntro(false), 'The introduction was not marked as seen');
  };
  // As an effect event it sees the latest props without being a dependency, so new callbacks don't
  // make it run again. A tablet closes the flow and shows the details elsewhere. A phone keeps its
  // panel and now allows it to be swiped away.
  const finish = useEffectEvent(() => {
    navigation.navigateToRootRoute(ROUTES.CALENDAR);
    const [ownPanel] = panels.mobilePanels;
    if (isTablet) {
      close();
      displayWorkoutDetails();
    } else if (ownPanel) runInAction(() => (ownPanel.config.preventCloseSwipe = false));
  });

  useEffect(() => {
    if (!isTablet) void lockToPortrait();
  }, []);
  // If Back closed the container, the rider would be left in the finished player.
  useBackWhileOpen(BACK_KEY, !isFinished, () => setView('PostWorkoutDetails'));
  // Also fires at mount when the FTP did not rise, since the state then starts as finished.
  useEffect(() => {
    if (isFinished) finish();
  }, [isFinished]);

  // On a tablet the details have their own place, requested by the effect, so nothing is drawn
  // here.
  if (isFinished) return isTablet ? null : <PostWorkoutDetails {...workoutDetailsProps} />;
  const View = VIEWS[view];
  return (
    <PostRampTestContext value={{ currentFtp, newFtp, workoutRecord, goToNextView, ...levels }}>
      <View />
    </PostRampTestContext>
  );
});
