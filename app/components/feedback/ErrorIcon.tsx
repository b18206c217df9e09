/*
 * Draws a white exclamation mark on a disc in the error colour, inside a square box.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Drawing } from '../icons/Drawing';
import { colors } from '../theme/colors';

export interface ErrorIconProps {
  readonly size?: number;
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * On the 48 by 48 grid the bar ends at 11 + 16.5 = 27.5 and the dot starts at 30.8.
 */
const SHAPES = `
  <circle cx="24" cy="24" r="24" fill="${colors.error}"/>
  <path d="M20.5 11h7l-1.2 16.5h-4.6z" fill="${colors.white}"/>
  <circle cx="24" cy="34" r="3.2" fill="${colors.white}"/>`;

export function ErrorIcon({ size = 16, style }: ErrorIconProps) {
  return (
    <View style={[{ width: size, height: size }, style]}>
      <Drawing width={48} height={48} shapes={SHAPES} />
    </View>
  );
}
