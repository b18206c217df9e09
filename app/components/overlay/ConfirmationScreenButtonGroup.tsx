/*
 * Sets buttons in a centred row that wraps onto further lines when they do not fit.
 */
import { Children, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

export interface ConfirmationScreenButtonGroupProps {
  readonly children?: ReactNode;
  readonly style?: StyleProp<ViewStyle>;
}

export function ConfirmationScreenButtonGroup({ children, style }: ConfirmationScreenButtonGroupProps) {
  // Children.toArray drops null, undefined and booleans, such as the false left by a hidden cancel
  // button, and gives the remaining elements keys.
  return <View style={[styles.group, style]}>{Children.toArray(children)}</View>;
}

const styles = StyleSheet.create({
  group: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 12 },
});
