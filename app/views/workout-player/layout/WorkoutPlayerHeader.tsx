/*
 * Draws the bar at the top of the player: the workout name, which opens the details, then a button
 * that pauses or quits, then a menu. The state of the ride, read from the view model, decides what
 * the button does and which menu items exist. Quitting goes through `ending.quitWorkout` from both
 * places, so the button and the menu end a ride in the same way. The button also takes the focus
 * when the control that held it disappears.
 */
import { useClick } from '@app/components/analytics/useClick';
import { HeaderWrapper } from '@app/components/headers/HeaderWrapper';
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerItem } from '@app/components/picker/PickerItem';
import { HeaderContainer } from '@app/components/side-panel/blocks/HeaderContainer';
import { headerIconButtonCSS } from '@app/components/side-panel/blocks/HeaderIconButton';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { keepFocus } from '@platform/focus/layerFocus';
import { browserScreenReader } from '@platform/screen-reader/browserScreenReader';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { type PlayerProps, WORKOUT_HEADER_HEIGHT } from './playerFrame';

/**
 * The name reports its view to the tour under 'workout-name', so the tour can find it. Without a
 * selected workout there are no details to show, and the press is disabled.
 */
export const WorkoutPlayerHeader = observer(function WorkoutPlayerHeader({ viewModel }: PlayerProps) {
  const click = useClick();
  return (
    <HeaderWrapper>
      <HeaderContainer>
        <TouchableOpacity
          ref={viewModel.tour.refReporter('workout-name')}
          role="button"
          activeOpacity={0.6}
          disabled={!viewModel.selectedWorkout}
          onPress={click('workout_details', () => viewModel.showWorkoutDetails())}
          style={styles.name}
        >
          <BodyText
            text={viewModel.workoutName}
            level={isTablet ? 'extra-large' : 'large'}
            weight="bold"
            color="grey15"
            numberOfLines={1}
            maxFontSizeMultiplier={1.5}
          />
        </TouchableOpacity>
        <View style={styles.controls}>
          <PauseOrCloseButton viewModel={viewModel} />
          <WorkoutMenu viewModel={viewModel} />
        </View>
      </HeaderContainer>
    </HeaderWrapper>
  );
});

/**
 * One button with two roles: it pauses while the ride can be paused and quits otherwise. Icon,
 * label and action all depend on the same flag and have to change together.
 */
const PauseOrCloseButton = observer(function PauseOrCloseButton({ viewModel }: PlayerProps) {
  const click = useClick();
  const { isInPausableState } = viewModel.controller;
  const { isMotivationVisible } = viewModel.motivation;
  // The play button, or the question, that had the focus is gone once the ride runs or the question is answered.
  const button = useRef<View>(null);
  // The effect never reads `isMotivationVisible`, but needs it as a dependency: when a question is
  // answered during a running ride, `isInPausableState` stays the same and only this value makes
  // the effect run again.
  useEffect(() => {
    // In the other state the button closes the workout, so the focus is not moved to it.
    if (!isInPausableState) return undefined;
    // The play panel first gives back the focus that it took.
    const timer = setTimeout(() => keepFocus(button.current), 50);
    // Cancels a pending move if the ride is paused or the header goes away within the 50 ms.
    // Otherwise the focus could land on the button after it has turned into the one that quits.
    return () => clearTimeout(timer);
  }, [isInPausableState, isMotivationVisible]);
  const pause = click('pause', () => viewModel.handlePause());
  const quit = click('quit_workout', () => viewModel.ending.quitWorkout());
  return (
    <TouchableOpacity
      ref={button}
      role="button"
      aria-label={isInPausableState ? tStr('pause workout') : `${tStr('close')}, ${tStr('end workout')}`}
      activeOpacity={0.6}
      onPress={isInPausableState ? pause : quit}
      style={[headerIconButtonCSS, styles.wide]}
    >
      <View style={styles.face}>
        <Icon name={isInPausableState ? 'pause' : 'close'} size={20} color="grey15" />
      </View>
    </TouchableOpacity>
  );
});

/**
 * Lists the actions that have no button of their own in the bar, along with some that do. Several
 * items appear only when the view model allows them.
 */
const WorkoutMenu = observer(function WorkoutMenu({ viewModel }: PlayerProps) {
  const click = useClick();
  const { ending, isScreenReaderEnabled } = viewModel;
  // The label also serves as the item's value, so two items shown at once should not share a text.
  // Items marked as debug get a colored edge on the left.
  const item = (label: string, onPress: () => void, isDebug = false) => (
    <PickerItem label={label} value={label} onPress={onPress} style={isDebug && styles.debug} />
  );
  // The reader item names the opposite of the current state and sets exactly that. It and the
  // debug items call their action directly, without a `click` label. The last item changes only
  // its wording: whether it says end or cancel, it calls the same method.
  return (
    <BasicPicker
      title={tStr('Workout Menu')}
      accessibilityLabels={{ closeButton: tStr('close workout menu') }}
      containerStyle={headerIconButtonCSS}
      inputRenderer={() => <Icon name="more" size={20} color="grey15" />}
    >
      {item(
        tStr('Devices'),
        click('devices', () => viewModel.handleNavigateToDevices()),
      )}
      {item(
        tStr('Settings'),
        click('settings', () => viewModel.navigateToSettings()),
      )}
      {viewModel.selectedWorkout &&
        item(
          tStr('Workout Details'),
          click('workout_details', () => viewModel.showWorkoutDetails()),
        )}
      {item(isScreenReaderEnabled ? tStr('Turn Off Screen Reader Mode') : tStr('Turn On Screen Reader Mode'), () =>
        browserScreenReader.setEnabled(!isScreenReaderEnabled),
      )}
      {viewModel.isTurboModeAvailable && item(tStr('Toggle Turbo Mode'), () => viewModel.toggleTurboMode(), true)}
      {viewModel.isSkippingAvailable &&
        item(tStr('Skip to the End'), () => viewModel.controller.debugSeekToEnd(), true)}
      {ending.isSurveyDebugAvailable && item(tStr('Debug Survey'), () => ending.toggleDebugSurvey(), true)}
      {item(
        viewModel.isUnderWay ? tStr('End Workout') : tStr('Cancel Workout'),
        click('quit_workout', () => ending.quitWorkout()),
      )}
    </BasicPicker>
  );
});

/**
 * `flexShrink` makes a long name give way and end on its single line, instead of pushing the
 * controls out of the bar. The pause button is 80 wide and its visible face 68, so the area that
 * takes a press is wider than what is drawn.
 */
const styles = StyleSheet.create({
  name: {
    flexShrink: 1,
    height: WORKOUT_HEADER_HEIGHT,
    justifyContent: 'center',
    paddingHorizontal: 16,
    outlineOffset: -4,
  },
  controls: { flexDirection: 'row' },
  wide: { width: 80 },
  face: {
    width: 68,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.grey5,
  },
  debug: { borderLeftWidth: 4, borderLeftColor: colors.temp, paddingLeft: 12 },
});
