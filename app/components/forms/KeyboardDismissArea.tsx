import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/**
 * A press beside the fields puts the keyboard away. A browser takes the focus from a field by itself when something
 * else is pressed, so all that is needed is something to press.
 */
export function KeyboardDismissArea({ children }: { readonly children?: ReactNode }) {
  return <View style={styles.area}>{children}</View>;
}

const styles = StyleSheet.create({
  area: { flexGrow: 1, flexShrink: 1 },
});
