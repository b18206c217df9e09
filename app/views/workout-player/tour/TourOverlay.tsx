/*
 * Lays the current card of the player's tour over the area between header and footer. The overlay
 * decides whether a card is due and hands it the step and a ref for its texts. Once laid out, the
 * card measures itself and the view it explains, then places a small pointer on the edge that
 * faces that view. The button calls the tour's next method, and the changed step brings the
 * following card or ends the overlay.
 */
import Button from '@app/components/buttons/Button';
import { useIsCovered } from '@app/components/layers/useIsCovered';
import { useLayer } from '@app/components/layers/useLayer';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { clamp } from '@app/core/tools/numbers';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { type RefObject, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type PlayerProps, WORKOUT_FOOTER_HEIGHT, WORKOUT_HEADER_HEIGHT } from '../layout/playerFrame';
import type { TourStep } from './WorkoutPlayerTour';

/**
 * The side of a square that is turned by 45 degrees, so that the half outside the card looks like
 * an arrow.
 */
const POINTER = 16;
const POINTER_MARGIN = 4;

export const TourOverlay = observer(function TourOverlay({ viewModel }: PlayerProps) {
  const { isActive, steps, currentStep } = viewModel.tour;
  // A turn of the device moves the target, so the card is mounted and measured anew.
  const cardKey = `${currentStep} ${viewModel.isPortrait}`;
  // Created here rather than in the card, because the layer hook below needs it and has to run
  // even when no card is shown.
  const texts = useRef<View>(null);
  // It waits while a sheet or a modal asks for something else.
  const isShown = !useIsCovered() && isActive;
  // Hooks must run in the same order on each render, so this one stands before the early return
  // and learns through isShown whether a card is up.
  useLayer(texts, isShown, cardKey);
  // After the last card the index equals the number of steps, so there is no step here.
  const step = steps[currentStep];
  if (!isShown || !step) return null;
  return (
    <View style={[styles.area, !step.pointing && styles.backdrop]}>
      <TourCard key={cardKey} viewModel={viewModel} step={step} texts={texts} />
    </View>
  );
});

interface TourCardProps extends PlayerProps {
  readonly step: TourStep;
  readonly texts: RefObject<View | null>;
}

const TourCard = observer(function TourCard({ viewModel, step, texts }: TourCardProps) {
  const { tour } = viewModel;
  // Without a text of its own for the screen reader, a step has its visible body read. Heading and
  // body are hidden from the reader, since the group's label already speaks both.
  const { heading, body, accessibilityBody = body, button, pointing } = step;
  const card = useRef<View>(null);
  const [pointer, setPointer] = useState<{ left: number; top?: number; bottom?: number } | null>(null);

  // Runs on the card's layout, since its position and width are unknown before. Both views are
  // measured in window coordinates, and the difference gives the target's place within the card.
  const aim = () => {
    // The intro points at nothing, and a target that is not mounted yields null. In both cases
    // nothing is measured and the card appears without a pointer.
    const target = pointing && tour.getRef(pointing.element);
    target?.measureInWindow((targetX, targetY, targetWidth) =>
      card.current?.measureInWindow((x, y, width) => {
        // The pointer's left edge when it is centred on the target. For a target at 100 that is 60
        // wide and a card at 12, this is 88 + 22 = 110.
        const middle = targetX - x + (targetWidth - POINTER) / 2;
        // Keeps the pointer off the card's corners when the target lies near or beyond its side:
        // in a card 300 wide, left stays between 4 and 280.
        const left = clamp(middle, POINTER_MARGIN, width - POINTER - POINTER_MARGIN);
        // A card that starts lower than its target wears the pointer on its top edge, otherwise on
        // its bottom edge. The offset of -7 leaves slightly more than half the square over the
        // card.
        setPointer({ left, [y > targetY ? 'top' : 'bottom']: -POINTER / 2 + 1 });
      }),
    );
  };

  const alignment = !pointing && styles.centred;
  // A pointing card is fixed by its offset from the named edge, while the intro is left to the
  // centring of the area.
  const place = pointing ? [styles.step, { [pointing.anchor]: pointing.offset }] : styles.intro;
  return (
    <AnimateOpacity duration={200} style={[place, pointing?.anchor === 'top' && styles.underName]}>
      <View ref={card} onLayout={aim} style={[styles.card, !pointing && styles.introCard]}>
        {pointer && <View style={[styles.pointer, pointer]} />}
        <View
          ref={texts}
          tabIndex={-1}
          role="group"
          aria-label={`${heading}: ${accessibilityBody}`}
          style={styles.texts}
        >
          <Heading aria-hidden level={pointing ? '7' : '4'} color="grey1" text={heading} style={alignment} />
          <BodyText aria-hidden level="small" color="grey5" text={body} style={alignment} />
        </View>
        <View style={styles.foot}>
          <Button type="primary" size={pointing && 'small'} stretch={!pointing} text={button} onPress={tour.next} />
          {pointing && <BodyText level="small" color="grey6" text={`${tour.currentStep} of ${tour.numSteps}`} />}
        </View>
      </View>
    </AnimateOpacity>
  );
});

const styles = StyleSheet.create({
  area: {
    ...StyleSheet.absoluteFill,
    top: WORKOUT_HEADER_HEIGHT,
    bottom: WORKOUT_FOOTER_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  backdrop: { backgroundColor: `${colors.grey2}99` },
  intro: { width: '85%', maxWidth: 488 },
  step: { position: 'absolute', width: isTablet ? 312 : '85%', maxWidth: 360 },
  // In a wide window a centred card would be too far from the name to point at it.
  underName: { left: 12, marginTop: POINTER / 2 },
  card: { padding: 16, gap: 16, borderRadius: 2, backgroundColor: colors.white },
  introCard: { paddingVertical: 32, paddingHorizontal: 36, gap: 24 },
  texts: { gap: 8, outlineWidth: 0 },
  centred: { textAlign: 'center' },
  foot: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  pointer: {
    position: 'absolute',
    width: POINTER,
    height: POINTER,
    backgroundColor: colors.white,
    transform: [{ rotate: '45deg' }],
  },
});
