import { TouchableOpacity, type TouchableOpacityProps } from 'react-native';

/**
 * For pressables inside scrolling lists: the press shows only once the finger has rested,
 * so nothing flickers under a finger that scrolls.
 */
export function TouchableOpacityScrollable(props: TouchableOpacityProps) {
  return <TouchableOpacity activeOpacity={0.6} delayPressIn={100} {...props} />;
}
