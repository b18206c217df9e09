import type { StyleProp, ViewStyle } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { colors, type ColorName } from '../theme/colors';

export interface SignProps {
  readonly size?: number;
  readonly color?: ColorName;
  readonly style?: StyleProp<ViewStyle>;
}

/** Makes an icon that the font lacks from a path on a grid of 48 by 48. */
export function sign(path: string, defaultSize = 12) {
  return function Sign({ size = defaultSize, color = 'grey9', style }: SignProps) {
    return (
      <Svg viewBox="0 0 48 48" width={size} height={size} style={style} aria-hidden>
        <Path d={path} fill={colors[color]} fillRule="evenodd" />
      </Svg>
    );
  };
}
