import { prefersReducedMotion } from '@platform/device/motion';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { colors } from '../theme/colors';

const COLORS = [colors.red2, colors.yellow2, colors.green1, colors.blue4, colors.white];

/** Multiples of an irrational number spread evenly between 0 and 1 without showing a pattern. */
const scatter = (index: number, root: number) => (index * Math.sqrt(root)) % 1;

const PIECES = Array.from({ length: 60 }, (_, index): ViewStyle => ({
  left: `${scatter(index, 2) * 100}%`,
  backgroundColor: COLORS[index % COLORS.length],
  animationDelay: `${Math.round(scatter(index, 3) * 900)}ms`,
  animationDuration: `${Math.round(2200 + scatter(index, 7) * 1800)}ms`,
}));

/** Falls over its parent once. */
export function Confetti() {
  if (prefersReducedMotion) return null;
  return (
    <View aria-hidden testID="confetti" style={styles.sky}>
      {PIECES.map((piece, index) => (
        <View key={index} style={[styles.piece, piece]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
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
