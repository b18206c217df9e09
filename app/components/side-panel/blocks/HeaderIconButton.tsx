import { TouchableOpacity, type TouchableOpacityProps, type ViewStyle } from 'react-native';
import { HEADER_HEIGHT } from './HeaderContainer';

export const headerIconButtonCSS: ViewStyle = {
  width: 48,
  height: HEADER_HEIGHT,
  alignItems: 'center',
  justifyContent: 'center',
  // It touches the edges of the header, which would cut off the focus ring.
  outlineOffset: -4,
};

export function HeaderIconButton({ style, ...rest }: TouchableOpacityProps) {
  return (
    <TouchableOpacity activeOpacity={0.6} accessibilityRole="button" {...rest} style={[headerIconButtonCSS, style]} />
  );
}
