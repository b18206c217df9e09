/*
 * Draws what floats over the ride when an interval can be lengthened: the button with its options
 * and undo bar, and the countdown that announces a cooldown extended by pedaling. Whether each
 * part shows is read from the view model's extension object, and presses call back into that
 * object, so no open or closed state is kept here. The options panel is mounted only while it is
 * open, whereas the countdown stays mounted and is opened and closed through a property of its
 * overlay.
 */
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { useLayer } from '@app/components/layers/useLayer';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { bandsOf, type PlayerProps } from '../layout/playerFrame';
import { Overlay, softShadow } from './Overlay';

/**
 * Each entry becomes one button, serves as its React key and goes unchanged to extendInterval, so
 * entries must differ. The row shares its width equally with the None button: at its widest, 560,
 * three gaps of 8 leave (560 - 24) / 4 = 134 for each, and a fourth entry would narrow them all.
 */
const MINUTES = [1, 5, 10];
/** By how much the device's text size may enlarge these texts, which lie over a part of the screen. */
const LARGEST = 1.3;
/** Four options stand in a row, on the smallest phone too. */
const optionText = { maxFontSizeMultiplier: isTablet ? LARGEST : 1 };

/** The button that lengthens a warm-up or a cool-down, its options, and the bar that takes an extension back. */
export const ExtendIntervalOverlay = observer(function ExtendIntervalOverlay({ viewModel }: PlayerProps) {
  const { extension, isPortrait, isPlayOverlayOpen, motivation } = viewModel;
  // Nothing is mounted while the interval cannot be extended, so the options and the undo bar go
  // away together with the button, whatever their own flags say.
  if (!extension.isExtendIntervalAvailable) return null;
  // In landscape an open play overlay does not count as covering the button; a visible motivation
  // counts in both orientations. While covered, the layer stays mounted but is inert, so its
  // buttons cannot be pressed or focused.
  const isCovered = (isPortrait && isPlayOverlayOpen) || motivation.isMotivationVisible;
  // Later children paint over earlier ones where they overlap, so the options lie over the button,
  // and the undo bar over both.
  return (
    <View inert={isCovered} style={[bandsOf(viewModel).middle, styles.layer]}>
      <TouchableOpacity
        role="button"
        aria-expanded={extension.isExtendIntervalOverlayOpen}
        activeOpacity={0.6}
        onPress={extension.toggleOverlay}
        style={styles.button}
      >
        <View style={styles.face}>
          <BodyText
            text={extension.intervalWarmupOrCooldownButtonLabel}
            weight="semibold"
            color="white"
            maxFontSizeMultiplier={LARGEST}
          />
        </View>
      </TouchableOpacity>
      {extension.isExtendIntervalOverlayOpen && <ExtendOptions viewModel={viewModel} />}
      {extension.isUndoShown && (
        <View role="status" style={styles.undoBar}>
          <BodyText
            text={extension.extendIntervalUndoText}
            color="white"
            maxFontSizeMultiplier={LARGEST}
            style={styles.undoText}
          />
          <TouchableOpacity role="button" onPress={extension.undoExtendInterval} style={styles.undo}>
            <BodyText text={tStr('Undo')} weight="bold" color="blue4" maxFontSizeMultiplier={LARGEST} />
          </TouchableOpacity>
        </View>
      )}
    </View>
  );
});

/**
 * None calls the same toggle as the main button. This closes the panel because the panel exists
 * only while the overlay is open.
 */
const ExtendOptions = observer(function ExtendOptions({ viewModel: { extension } }: PlayerProps) {
  // The question has a tabIndex of -1: code can move the focus to it, but it is no stop for the
  // Tab key.
  const question = useRef<View>(null);
  useLayer(question, true);
  return (
    <Overlay style={styles.options}>
      <View ref={question} tabIndex={-1} style={styles.question}>
        <Heading
          level={isTablet ? '3' : '5'}
          color="white"
          text={tStr('Extend interval?')}
          maxFontSizeMultiplier={LARGEST}
        />
      </View>
      <View style={styles.optionRow}>
        <TouchableOpacity role="button" onPress={extension.toggleOverlay} style={styles.option}>
          <BodyText text={tStr('None')} level="large" weight="semibold" color="grey1" {...optionText} />
        </TouchableOpacity>
        {MINUTES.map((minutes) => (
          <TouchableOpacity
            key={minutes}
            role="button"
            onPress={() => extension.extendInterval(minutes)}
            style={styles.option}
          >
            <Icon name="plus" size={12} color="blue" />
            <BodyText level="extra-large" weight="semibold" color="grey1" {...optionText}>
              {minutes} <BodyText text={tStr('min')} level="small" color="grey5" {...optionText} />
            </BodyText>
          </TouchableOpacity>
        ))}
      </View>
    </Overlay>
  );
});

export const KeepPedalingToExtendCooldownOverlay = observer(function KeepPedalingToExtendCooldownOverlay({
  viewModel,
}: PlayerProps) {
  const isOpen = viewModel.extension.isKeepPedalingToExtendCooldownOverlayOpen;
  // While closed, the remaining ticks are not read, so the observer does not follow them and the
  // countdown causes no renders. The text is then a single space instead of a number.
  const count = isOpen ? String(viewModel.controller.display.remainingTicks) : ' ';
  return (
    <Overlay testID="keepPedalingOverlay" isOpen={isOpen} style={[bandsOf(viewModel).lower, styles.keepPedaling]}>
      <BodyText
        text={tStr('Keep pedaling, extending cooldown by 10 minutes in...')}
        level={isTablet ? 'extra-large' : 'large'}
        weight="bold"
        color="white"
        style={styles.centred}
      />
      <Heading role="timer" level={isTablet ? '1' : '2'} color="white" text={count} style={softShadow} />
    </Overlay>
  );
});

/**
 * With box-none the layer itself takes no touches, so those beside its buttons reach what lies
 * beneath. In the undo bar, top must follow the spread absoluteFill: it releases the upper edge,
 * which leaves the bar at the bottom and only as high as its content.
 */
const styles = StyleSheet.create({
  layer: { pointerEvents: 'box-none' },
  button: { alignSelf: 'flex-end', maxWidth: '100%', padding: 4, outlineOffset: -2 },
  face: {
    minHeight: MIN_TOUCH_SIDE,
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderRadius: MIN_TOUCH_SIDE / 2,
    borderWidth: 1,
    borderColor: colors.grey6,
    backgroundColor: colors.grey3,
  },
  options: { ...StyleSheet.absoluteFill, gap: 20, paddingHorizontal: 12, backgroundColor: colors.grey3 },
  question: { outlineWidth: 0 },
  optionRow: { flexDirection: 'row', gap: 8, width: '100%', maxWidth: 560 },
  option: {
    flex: 1,
    height: isTablet ? 72 : 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: 2,
    backgroundColor: colors.white,
  },
  undoBar: {
    ...StyleSheet.absoluteFill,
    top: 'auto',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingLeft: 16,
    backgroundColor: colors.grey4,
  },
  undoText: { flexShrink: 1 },
  undo: { minHeight: MIN_TOUCH_SIDE, justifyContent: 'center', paddingHorizontal: 16, outlineOffset: -4 },
  keepPedaling: { gap: 8, paddingHorizontal: 24 },
  centred: { textAlign: 'center' },
});
