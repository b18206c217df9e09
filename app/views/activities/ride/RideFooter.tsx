/*
 * Lays out the buttons under a completed ride and ties them to the edit form, the share menu, the
 * web page and the view model's actions. Deletion goes through a confirmation, and the panels
 * close only once the view model reports the ride gone. The row also measures itself: if its last
 * button wraps, the share button shrinks to an icon. The tools menu offers entries according to
 * what the view model says is possible for the ride.
 */
import { useClick } from '@app/components/analytics/useClick';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { PickerItem } from '@app/components/picker/PickerItem';
import { PickerService } from '@app/components/picker/PickerService';
import { UIStore } from '@app/components/screen-info/UIStore';
import {
  SidePanelFooter,
  SidePanelFooterGap,
  SidePanelFooterGutter,
  SidePanelFooterSpacer,
} from '@app/components/side-panel/blocks/SidePanelFooter';
import {
  SidePanelFooterButton,
  SidePanelFooterIconButton,
  SidePanelFooterPickerButton,
} from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { RideShareCard } from '@app/widgets/sharing/RideShareCard';
import { openRideShareMenu } from '@app/widgets/sharing/RideShareMenu';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { AnalyzeButton } from '../footerButtons';
import type { RideSectionProps } from './CalendarCompletedWorkoutDetailsViewModel';
import { useOpenEditForm } from './edit/EditCompletedActivityForm';

/** The web site needs this long after an upload before it can show the ride. */
const ANALYZE_DELAY = 10_000;

export const RideFooter = observer(function RideFooter(props: RideSectionProps & { readonly isJustRidden?: boolean }) {
  const { ride, viewModel, isJustRidden = false } = props;
  const click = useClick();
  const overlay = useOverlayContext();
  const closePanels = useClosePanels();
  const picker = useContainer(PickerService);
  const { width } = useContainer(UIStore).screenInfo.dimensions;
  // The largest-known screen width is not kept here, but the last one at which the row wrapped; 0
  // means it has not. A button 48 high at y = 4 is in the first row, as 4 > 48 is false; at y = 60
  // it has wrapped.
  const [tightWidth, setTightWidth] = useState(0);
  const openEditForm = useOpenEditForm(ride);
  // A ride opened later counts as present from the start. AnalyzeButton needs this and a
  // synchronized ride, so the delay alone does not enable it.
  const [isOnWebSite, setIsOnWebSite] = useState(!isJustRidden);
  // Runs once, counted from the mount. For an older ride the timer sets true again, which changes
  // nothing. The cleanup keeps it from firing after the panel is closed.
  useEffect(() => {
    const timer = setTimeout(() => setIsOnWebSite(true), ANALYZE_DELAY);
    return () => clearTimeout(timer);
  }, []);

  // The confirmation stays open until the deletion has ended and closes on either result. After a
  // failure the panel remains, with the ride still in it.
  const remove = async () => {
    const isDeleted = await viewModel.deleteRide();
    overlay.close();
    if (isDeleted) closePanels();
  };
  const askToDelete = () =>
    overlay.openConfirmation({
      title: tStr('Delete this Ride?'),
      text: tStr('Are you sure you want to permanently delete this ride? This action cannot be undone.'),
      confirmText: tStr('Delete'),
      // The promise is dropped on purpose, since remove closes the dialog itself.
      onConfirm: () => void remove(),
    });
  const share = () =>
    openRideShareMenu(picker, {
      renderViewToCapture: () => <RideShareCard workoutRecord={ride} />,
      onShare: picker.close,
      trackedActionType: 'PostRideDetailsShare',
      trackedActionValue: { workoutId: ride.workoutId },
    });

  // Without room for the word "Share", the last button would begin a second row.
  const isTight = width <= tightWidth;
  // If the row wrapped at a width of 375, then 375 and anything narrower gets the icon, while 812
  // after a turn of the device gets the word again.
  const ShareButton = isTight ? SidePanelFooterIconButton : SidePanelFooterButton;
  return (
    <SidePanelFooter>
      <SidePanelFooterIconButton
        icon="edit"
        accessibilityLabel={tStr('Edit Workout')}
        onPress={click('edit', openEditForm)}
      />
      <SidePanelFooterGutter />
      <WorkoutTools ride={ride} viewModel={viewModel} />
      <SidePanelFooterGap />
      <SidePanelFooterIconButton
        icon="delete"
        accessibilityLabel={tStr('Delete Workout')}
        onPress={click('delete', askToDelete)}
      />
      <SidePanelFooterSpacer />
      {!ride.isOutside && (
        <ShareButton
          {...(isTight ? { icon: 'share' } : { text: tStr('Share'), icon: isTablet ? undefined : 'share' })}
          accessibilityLabel={tStr('Share Workout')}
          onPress={click('share', share)}
        />
      )}
      <SidePanelFooterGutter />
      {/* The key has it measured anew after a turn of the device. */}
      <View key={width} onLayout={({ nativeEvent: { layout } }) => layout.y > layout.height && setTightWidth(width)}>
        <AnalyzeButton id={ride.id} isDisabled={!ride.isSynchronized || !isOnWebSite} />
      </View>
    </SidePanelFooter>
  );
});

const WorkoutTools = observer(function WorkoutTools({ ride, viewModel }: RideSectionProps) {
  const click = useClick();
  // The name serves twice: as the value of the picker item and as the name given to click.
  const tool = (name: string, label: string, act: () => unknown) => (
    <PickerItem value={name} label={label} onPress={click(name, act)} />
  );
  // Re-sync is offered at any time, as the view model ignores the call while another action holds
  // the lock. Loading the workout is left out for an outside ride.
  return (
    <SidePanelFooterPickerButton
      title={tStr('Workout Tools')}
      inputRenderer={() => <SidePanelFooterIconButton icon="more" />}
    >
      {!ride.isOutside && tool('load_workout', tStr('Load Workout'), () => viewModel.loadWorkout())}
      {viewModel.canUpdateSurvey &&
        tool('update_survey_response', tStr('Update Survey Response'), () => viewModel.setShowEditSurvey(true))}
      {tool('re_sync', tStr('Re-sync Ride'), () => viewModel.resync())}
      {viewModel.isResumableInWorkoutPlayer && tool('resume_workout', tStr('Resume Ride'), () => viewModel.resume())}
    </SidePanelFooterPickerButton>
  );
});
