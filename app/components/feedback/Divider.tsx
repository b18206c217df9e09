import { type StyleProp, View, type ViewStyle } from 'react-native';
import { colors, type ColorName } from '../theme/colors';

export interface DividerProps {
  readonly color?: ColorName;
  /** The length of the rule; by default all the room there is. */
  readonly size?: number;
  readonly vertical?: boolean;
  readonly style?: StyleProp<ViewStyle>;
}

export function Divider({ color = 'grey4', size, vertical = false, style }: DividerProps) {
  const length = size ?? '100%';
  const shape: ViewStyle = vertical ? { width: 1, height: length } : { height: 1, width: length };
  return <View style={[shape, { backgroundColor: colors[color] }, style]} />;
}
