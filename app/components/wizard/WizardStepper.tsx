/*
 * Draws the steps as a row of tabs in a horizontal strip, with a progress line below them. Each
 * step reports its width after layout, and the sum of the widths up to the current step gives the
 * line's length. That length and the strip's own width then decide how far the strip scrolls. The
 * line takes its timing from the page transition, so both move together.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';
import { MIN_TOUCH_SIDE } from '../buttons/TouchTarget';
import { Icon } from '../icons/Icon';
import { transition } from '../motion/transitions';
import { BodyText } from '../text/BodyText';
import { colors, keepsColors } from '../theme/colors';
import { givesWayToKeyboard } from '../theme/layoutConstants';
import { TRANSITION_ANIMATION_DURATION, TRANSITION_ANIMATION_EASING } from './Transitioner';

/** The progress line ends this far before the end of the current step. */
const LINE_INSET = 40;
/** The strip scrolls so that the line ends within this share of its width. */
const VISIBLE_SHARE = 0.64;

export interface WizardStepRecord {
  /**
   * Serves as the React key of the step, so titles must differ within one wizard.
   */
  readonly title: string;
  readonly isCompleted: boolean;
}

interface WizardStepProps extends WizardStepRecord, Pick<TouchableOpacityProps, 'onPress' | 'onLayout'> {
  readonly isCurrent: boolean;
}

/**
 * A step that isn't completed can still be pressed; it merely doesn't fade under the finger. The
 * check mark is mounted from the start and only changes its opacity, so completing a step leaves
 * its width, and with it the line, as they were.
 */
function WizardStep({ title, isCompleted, isCurrent, ...rest }: WizardStepProps) {
  return (
    <TouchableOpacity
      {...rest}
      role="tab"
      aria-selected={isCurrent}
      activeOpacity={isCompleted ? 0.6 : 1}
      style={styles.step}
    >
      <BodyText text={title} level="small" color={isCurrent ? 'white' : 'grey7'} />
      <Icon name="checkmark-thick" size={14} color="green1" style={[styles.moving, { opacity: Number(isCompleted) }]} />
    </TouchableOpacity>
  );
}

export interface WizardStepperProps {
  readonly steps: readonly WizardStepRecord[];
  readonly currentIndex: number;
  /** Called for any step. The caller decides whether the rider may go there. */
  readonly onStepPress: (index: number) => void;
}

/** The steps of a wizard in a row, above a line that shows how far the rider is. */
export function WizardStepper({ steps, currentIndex, onStepPress }: WizardStepperProps) {
  const strip = useRef<ScrollView>(null);
  const [visibleWidth, setVisibleWidth] = useState(0);
  // Measured widths by step index. Until a step has been laid out, it counts as 0.
  const [widths, setWidths] = useState<Readonly<Record<number, number>>>({});
  // With widths of 120, 150 and 130 and `currentIndex` 1, this is 270 and the line ends at 230. In
  // a strip 300 wide, the scroll position is then 230 - 192 = 38.
  const reached = steps.slice(0, currentIndex + 1).reduce((sum, _, index) => sum + (widths[index] ?? 0), 0);
  // Before the first layout the sum is 0, which would otherwise give a width of -40.
  const lineEnd = Math.max(0, reached - LINE_INSET);
  useEffect(() => {
    // Without the strip's width the share can't be worked out, so the first scroll waits for the
    // layout. For early steps the difference is negative, and the strip stays at its start.
    if (visibleWidth > 0) strip.current?.scrollTo({ x: Math.max(0, lineEnd - VISIBLE_SHARE * visibleWidth) });
  }, [lineEnd, visibleWidth]);

  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      onLayout={({ nativeEvent }) => setVisibleWidth(nativeEvent.layout.width)}
      style={styles.strip}
      contentContainerStyle={styles.content}
    >
      <View role="tablist" style={styles.steps}>
        {steps.map((step, index) => (
          <WizardStep
            key={step.title}
            {...step}
            isCurrent={index === currentIndex}
            onPress={() => onStepPress(index)}
            onLayout={({ nativeEvent: { layout } }) => setWidths((last) => ({ ...last, [index]: layout.width }))}
          />
        ))}
        <View style={[styles.line, styles.moving, { width: lineEnd }]} />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: {
    ...givesWayToKeyboard,
    flexGrow: 0,
    flexShrink: 0,
    borderTopWidth: 1,
    borderTopColor: colors.grey4,
    backgroundColor: colors.grey2,
  },
  content: { flexGrow: 1, justifyContent: 'center', borderBottomWidth: 2, borderBottomColor: colors.grey5 },
  steps: { flexDirection: 'row' },
  step: {
    minWidth: 80,
    minHeight: MIN_TOUCH_SIDE,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 20,
  },
  line: { ...keepsColors, position: 'absolute', left: 0, bottom: -2, height: 2, backgroundColor: colors.green1 },
  moving: transition('width, opacity', TRANSITION_ANIMATION_DURATION, TRANSITION_ANIMATION_EASING),
});
