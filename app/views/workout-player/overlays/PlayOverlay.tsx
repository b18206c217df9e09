import { useClick } from '@app/components/analytics/useClick';
import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { useLayer } from '@app/components/layers/useLayer';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { bandsOf, type PlayerProps } from '../layout/playerFrame';
import { Overlay } from './Overlay';

/** Starts a ride, or resumes a paused one. The course below it stays free for the cursor. */
export const PlayOverlay = observer(function PlayOverlay({ viewModel }: PlayerProps) {
  const click = useClick();
  const { isPlayOverlayOpen, isScreenReaderEnabled, isLandscape, isUnderWay, intensity, motivation } = viewModel;
  const button = useRef<View>(null);
  // The question about motivation had the focus until it was answered, so the button takes the focus again.
  useLayer(button, isPlayOverlayOpen, motivation.step);
  if (!isPlayOverlayOpen) return null;

  const title = isUnderWay ? tStr('Resume Workout') : tStr('Start Workout');
  const pedalHint = isUnderWay ? tStr('Pedal to Resume') : tStr('Pedal to Play');
  // A resting rider watches the heart rate fall, so the figures stay legible wherever the controls have other room.
  const showsFigures = !isLandscape && !motivation.isMotivationVisible;
  const { width, height } = viewModel.services.ui.screenInfo.dimensions;
  const isSmall = width < SMALL_WINDOW.width && height < SMALL_WINDOW.height;
  const side = isSmall ? SMALL_DISC : DISC;
  return (
    // While the cursor is dragged, the figures beneath tell where it stands.
    <Overlay isOpen={!viewModel.cursor.isDraggingCursor} style={[bandsOf(viewModel).upper, styles.layer]}>
      {showsFigures && <View style={[styles.room, styles.veil]} />}
      <View
        inert={isScreenReaderEnabled && intensity.isIntensityOverlayOpen}
        style={[styles.room, styles.panel, showsFigures && styles.roomy]}
      >
        <AnimateOpacity style={[styles.content, isSmall ? styles.dense : isLandscape && styles.wide]}>
          <TouchableOpacity
            ref={button}
            role="button"
            aria-label={viewModel.isPedalToPlayEnabled ? `${title}, ${pedalHint}` : title}
            testID="playButton"
            activeOpacity={0.7}
            onPress={click(isUnderWay ? 'resume_workout' : 'start_workout', () => viewModel.handlePlay())}
            style={[styles.play, isSmall && styles.flat]}
          >
            <View style={[styles.disc, { width: side, height: side }]}>
              <Icon
                name="play"
                size={side * 0.42}
                color="white"
                allowFontScaling={false}
                // A triangle looks centred when it stands a little to the right.
                style={{ marginLeft: side * 0.05 }}
              />
            </View>
            <View style={styles.texts}>
              <Heading
                role="presentation"
                level={isTablet ? '2' : '4'}
                text={`${title} `}
                maxFontSizeMultiplier={LARGEST}
              />
              {viewModel.isPedalToPlayEnabled && (
                <BodyText
                  level={isTablet ? 'extra-large' : 'medium'}
                  text={pedalHint}
                  maxFontSizeMultiplier={LARGEST}
                />
              )}
            </View>
          </TouchableOpacity>
          {isUnderWay && (
            <Button text={tStr('End Workout')} onPress={click('end_workout', () => viewModel.ending.quitWorkout())} />
          )}
        </AnimateOpacity>
      </View>
      {motivation.isMotivationVisible && <View style={styles.room} />}
    </Overlay>
  );
});

/** These texts are large already, and on a small phone their words must stay whole beside the disc. */
const LARGEST = 1.25;
const DISC = isTablet ? 128 : 96;
const SMALL_DISC = 64;
/** In a smaller one, the disc is small too, and the button that ends the ride stands right below it. */
const SMALL_WINDOW = { width: 640, height: 700 };

const styles = StyleSheet.create({
  layer: { backgroundColor: 'transparent' },
  veil: { backgroundColor: `${colors.black}66` },
  panel: { paddingHorizontal: 8, backgroundColor: colors.grey3 },
  // On a short phone the controls may need more than a third, and take it from the figures.
  roomy: { minHeight: 'min-content' as 'auto' },
  room: { flex: 1, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
  content: { alignItems: 'center', gap: 20, maxWidth: '100%' },
  wide: { flexDirection: 'row', gap: 56 },
  dense: { gap: 8 },
  play: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 20, padding: 8, maxWidth: '100%' },
  disc: {
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.red,
  },
  flat: { paddingVertical: 0 },
  texts: { flexShrink: 1 },
});
