/*
 * Draws the group ride icon as SVG strokes in a 48 by 48 box, and names open types in English. The
 * drawing takes the same size, colour and style props as a font icon, so that one can stand in for
 * the other.
 */
import { OpenType } from '@app/core/enumerations';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { colors, type ColorName } from '../theme/colors';

export interface GroupRideIconProps {
  readonly size?: number;
  /**
   * An empty string counts as no colour and falls back to `grey9`.
   */
  readonly color?: ColorName | '';
  /**
   * Text styles are accepted because `ActivityTypeIcon` hands on the props of a font icon.
   */
  readonly style?: StyleProp<ViewStyle | TextStyle>;
  readonly testID?: string;
}

/** Three bicycles in echelon, each partly hidden by the one in front. Few thick lines: it is mostly drawn 12 points wide. */
const bicycles = [
  'M2 37.5a8.2 8.2 0 1 1 16.4 0a8.2 8.2 0 1 1-16.4 0M20.6 37.5a8.2 8.2 0 1 1 16.4 0a8.2 8.2 0 1 1-16.4 0',
  'M10.2 37.5L15.4 27.3H24L28.8 37.5M24 27.3L23.2 22.7H28.4',
  'M7 25.7A8.2 8.2 0 0 1 17.9 21M33.6 20.3A8.2 8.2 0 0 1 40.2 33M28.3 17.1L27.7 13.7H32.9',
  'M11.5 16.7A8.2 8.2 0 0 1 22.4 12M38.1 11.3A8.2 8.2 0 0 1 44.7 24M32.8 8.1L32.2 4.7H37.4',
].join('');

/**
 * The box scales with `size`: at 12 points a unit is a quarter of a point, so the stroke of 3.6
 * comes out 0.9 points wide. The caller's style comes after the size and can override it.
 */
export function GroupRideIcon({ size = 12, color, style, testID }: GroupRideIconProps) {
  return (
    <Svg
      viewBox="0 0 48 48"
      width={size}
      height={size}
      style={[{ width: size, height: size }, style as ViewStyle]}
      testID={testID}
    >
      <Path
        d={bicycles}
        fill="none"
        stroke={colors[color || 'grey9']}
        strokeWidth={3.6}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

/**
 * Partial on purpose of the lookup below: an open type without an entry becomes an empty string,
 * not undefined.
 */
const names: Partial<Record<OpenType, string>> = {
  [OpenType.GroupRide]: 'Group Ride',
  [OpenType.SoloRide]: 'Solo Ride',
};

export const openTypeToString = (openType: OpenType): string => names[openType] ?? '';
