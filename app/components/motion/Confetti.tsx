/*
 * Draws confetti either as 60 pieces that fall by keyframe animation or as 48 pieces that stand
 * still. Both sets are computed once, at load, from the index of each piece and not from a random
 * source, so every render shows the same arrangement. The container picks the form: still pieces
 * are drawn behind its children, while falling ones are mounted after a delay and in front of
 * them.
 */
import { prefersReducedMotion } from '@platform/device/motion';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { colors } from '../theme/colors';

const COLORS = [colors.red2, colors.yellow2, colors.green1, colors.blue4, colors.white];

/** Multiples of an irrational number spread evenly between 0 and 1 without showing a pattern. */
const scatter = (index: number, root: number) => (index * Math.sqrt(root)) % 1;

/**
 * Piece 1, for example, gets left 41.4%, the second colour, a delay of 659 ms and a duration of
 * 3362 ms. Delays reach at most 900 ms and durations 4000 ms, so the whole fall is over within 4.9
 * seconds.
 */
const PIECES = Array.from({ length: 60 }, (_, index): ViewStyle => ({
  left: `${scatter(index, 2) * 100}%`,
  backgroundColor: COLORS[index % COLORS.length],
  animationDelay: `${Math.round(scatter(index, 3) * 900)}ms`,
  animationDuration: `${Math.round(2200 + scatter(index, 7) * 1800)}ms`,
}));

/** Falls over its parent once. */
export function Confetti() {
  // With reduced motion nothing falls at all; the still frame does not depend on this setting.
  if (prefersReducedMotion) return null;
  return (
    <View aria-hidden testID="confetti" style={styles.sky}>
      {PIECES.map((piece, index) => (
        <View key={index} style={[styles.piece, piece]} />
      ))}
    </View>
  );
}

/** The pieces thin out and fade towards the bottom, so that what stands before them stays legible. */
const STILL_PIECES = Array.from({ length: 48 }, (_, index): ViewStyle => {
  // Squaring crowds the pieces towards the top. A scatter value of 0.5 becomes a depth of 0.25,
  // which places the piece 11.25% down with an opacity of 0.7.
  const depth = scatter(index, 3) ** 2;
  return {
    left: `${scatter(index, 2) * 100}%`,
    top: `${depth * 45}%`,
    opacity: 0.9 - 0.8 * depth,
    backgroundColor: COLORS[index % COLORS.length],
    transform: [{ rotate: `${scatter(index, 7) * 180}deg` }, { scaleY: 0.4 + 0.6 * scatter(index, 11) }],
  };
});

export interface ContainerWithConfettiProps {
  readonly runConfetti: boolean;
  /** In milliseconds. */
  readonly confettiDelay?: number;
  /** Shows one still frame, for a picture. */
  readonly isStill?: boolean;
  readonly alignment?: ViewStyle['justifyContent'];
  readonly children?: ReactNode;
}

/** Fills its parent, and lets confetti fall over its children. */
export function ContainerWithConfetti(props: ContainerWithConfettiProps) {
  const { runConfetti, confettiDelay = 0, isStill = false, alignment = 'center', children } = props;
  const [isFalling, setIsFalling] = useState(false);
  useEffect(() => {
    if (!runConfetti || isStill) return undefined;
    const timer = setTimeout(() => setIsFalling(true), confettiDelay);
    // A run that is called off, or an unmount, must not leave a pending start behind; a changed
    // delay counts from the beginning again.
    return () => clearTimeout(timer);
  }, [runConfetti, isStill, confettiDelay]);
  return (
    <View style={[styles.container, { justifyContent: alignment }]}>
      {runConfetti && isStill && (
        <View aria-hidden style={styles.sky}>
          {STILL_PIECES.map((piece, index) => (
            <View key={index} style={[styles.stillPiece, piece]} />
          ))}
        </View>
      )}
      {children}
      {runConfetti && isFalling && <Confetti />}
    </View>
  );
}

/**
 * A falling piece is 12 points high and starts at -16, so it waits out its delay above the clipped
 * edge. The fill mode then holds it at the end of its fall instead of letting it jump back to the
 * top.
 */
const styles = StyleSheet.create({
  container: { flexGrow: 1, alignSelf: 'stretch' },
  stillPiece: { position: 'absolute', width: 6, height: 11 },
  sky: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  piece: {
    position: 'absolute',
    top: -16,
    width: 7,
    height: 12,
    animationKeyframes: { to: { transform: 'translateY(110vh) rotate3d(1, 2, 1, 900deg)' } },
    animationTimingFunction: 'ease-in',
    animationFillMode: 'both',
  },
});
