import { Children, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

export interface ConfirmationScreenButtonGroupProps {
  readonly children?: ReactNode;
  readonly style?: StyleProp<ViewStyle>;
}

export function ConfirmationScreenButtonGroup({ children, style }: ConfirmationScreenButtonGroupProps) {
  return <View style={[{ flexDirection: 'row', gap: 8 }, style]}>{Children.toArray(children)}</View>;
}
