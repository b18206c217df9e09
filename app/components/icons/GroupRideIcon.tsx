import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { colors, type ColorName } from '../theme/colors';

export interface GroupRideIconProps {
  readonly size?: number;
  readonly color?: ColorName | '';
  readonly style?: StyleProp<ViewStyle | TextStyle>;
  readonly testID?: string;
}

/** Three bicycles in echelon, each partly hidden by the one in front. */
const bicycles = [
  'M16.5 37A7 7 0 1 1 2.5 37A7 7 0 1 1 16.5 37M35.5 37A7 7 0 1 1 21.5 37A7 7 0 1 1 35.5 37M9.5 37L14.5 27.5',
  'M14.5 27.5L23.5 27.5M23.5 27.5L28.5 37M14.5 27.5L18.5 37M18.5 37L23.5 27.5M9.5 37L18.5 37',
  'M23.5 27.5L22.5 23.5M22.5 23.5L26.5 23.5M14.5 27.5L13.2 24M11.2 24L15.2 24M7.9 27.2A7 7 0 0 1 8.7 23.4',
  'M9.9 21.7A7 7 0 0 1 20.3 22.1M28.7 21.9A7 7 0 1 1 37.4 32.7M17.2 22.2L19.9 17.1M19.9 17.1L28.9 17.1',
  'M26.9 20.9L28.9 17.1M28.9 17.1L27.9 13.1M27.9 13.1L31.9 13.1M19.9 17.1L18.6 13.6M16.6 13.6L20.6 13.6',
  'M13.3 16.8A7 7 0 0 1 14.1 13M15.3 11.3A7 7 0 0 1 25.7 11.7M34.1 11.5A7 7 0 1 1 42.8 22.3',
  'M22.6 11.8L25.3 6.7M25.3 6.7L34.3 6.7M32.3 10.5L34.3 6.7M34.3 6.7L33.3 2.7M33.3 2.7L37.3 2.7',
  'M25.3 6.7L24 3.2M22 3.2L26 3.2',
].join('');

export function GroupRideIcon({ size = 12, color, style, testID }: GroupRideIconProps) {
  return (
    <Svg viewBox="0 0 48 48" width={size} height={size} style={[{ width: size, height: size }, style as ViewStyle]} testID={testID}>
      <Path d={bicycles} fill="none" stroke={colors[color || 'grey9']} strokeWidth={2.4} strokeLinecap="round" />
    </Svg>
  );
}
