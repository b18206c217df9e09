import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { bandsOf, type PlayerProps } from '../layout/playerFrame';
import { useLoggedPress } from '../layout/useLoggedPress';
import { useReaderFocus } from '../layout/useReaderFocus';
import { Overlay } from './Overlay';

/** Starts or resumes a ride that stands still. The course beneath it stays free for the cursor. */
export const PlayOverlay = observer(function PlayOverlay({ viewModel }: PlayerProps) {
  const press = useLoggedPress();
  const { isPlayOverlayOpen, isScreenReaderEnabled, isLandscape, intensity, motivation } = viewModel;
  const button = useReaderFocus(isPlayOverlayOpen);
  if (!isPlayOverlayOpen) return null;

  const isResuming = viewModel.hasStartedAtLeastOnce || viewModel.controller.isResumedRide;
  const title = isResuming ? tStr('Resume Workout') : tStr('Start Workout');
  const isLow = isLandscape || motivation.isMotivationVisible;
  return (
    // While the cursor is dragged, the figures beneath tell where it stands.
    <Overlay isOpen={!viewModel.cursor.isDraggingCursor} style={[bandsOf(viewModel).upper, styles.layer]}>
      <View inert={isScreenReaderEnabled && intensity.isIntensityOverlayOpen} style={styles.room}>
        <AnimateOpacity style={[styles.content, isLow && styles.low, isLandscape && styles.wide]}>
          <TouchableOpacity
            ref={button}
            role="button"
            aria-label={title}
            testID="playButton"
            activeOpacity={0.7}
            onPress={press(isResuming ? 'resume_workout' : 'start_workout', () => viewModel.handlePlay())}
            style={[styles.play, isLow && styles.row]}
          >
            <View style={styles.disc}>
              <Icon name="play" size={DISC * 0.42} color="white" allowFontScaling={false} style={styles.glyph} />
            </View>
            <View style={!isLow && styles.centred}>
              <Heading role="presentation" level={isTablet ? '2' : '4'} text={title} />
              {viewModel.isPedalToPlayEnabled && (
                <BodyText
                  level={isTablet ? 'extra-large' : 'medium'}
                  text={isResuming ? tStr('Pedal to Resume') : tStr('Pedal to Play')}
                />
              )}
            </View>
          </TouchableOpacity>
          {isResuming && (
            <Button text={tStr('End Workout')} onPress={press('end_workout', () => viewModel.ending.quitWorkout())} />
          )}
        </AnimateOpacity>
      </View>
      {motivation.isMotivationVisible && <View style={styles.room} />}
    </Overlay>
  );
});

const DISC = isTablet ? 128 : 96;

const styles = StyleSheet.create({
  layer: { backgroundColor: `${colors.grey1}eb`, backdropFilter: 'blur(12px)' },
  room: { flex: 1, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
  content: { alignItems: 'center', gap: 40 },
  low: { gap: 20 },
  wide: { flexDirection: 'row', gap: 56 },
  play: { alignItems: 'center', gap: 20, padding: 8 },
  row: { flexDirection: 'row' },
  disc: {
    width: DISC,
    height: DISC,
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.red,
  },
  // A triangle looks centred when it stands a little to the right.
  glyph: { marginLeft: DISC * 0.05 },
  centred: { alignItems: 'center' },
});
