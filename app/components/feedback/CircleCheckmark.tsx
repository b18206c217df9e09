/*
 * Draws a white tick on a green disc, in a square box whose side is the given size.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Drawing } from '../icons/Drawing';
import { colors } from '../theme/colors';

export interface CircleCheckmarkProps {
  readonly size?: number;
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * Drawn on a 48 by 48 grid: radius 24 around (24, 24) just touches the edges.
 */
const SHAPES = `
  <circle cx="24" cy="24" r="24" fill="${colors.green}"/>
  <path d="M13 25l7.5 7.5L35.5 17" fill="none" stroke="${colors.white}" stroke-width="5"
    stroke-linecap="round" stroke-linejoin="round"/>`;

export function CircleCheckmark({ size = 12, style }: CircleCheckmarkProps) {
  return (
    <View testID="circleCheckmark" style={[{ width: size, height: size }, style]}>
      <Drawing width={48} height={48} shapes={SHAPES} />
    </View>
  );
}
