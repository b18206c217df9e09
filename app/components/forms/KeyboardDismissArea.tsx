import type { ReactNode } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';

/**
 * A press beside the fields puts the keyboard away. A browser takes the focus from a field by itself when something
 * else is pressed, so all that is needed is something to press.
 */
export function KeyboardDismissArea({ children }: { readonly children?: ReactNode }) {
  return <View style={styles.area}>{children}</View>;
}

/**
 * Props of a scroll view: a finger that drags it puts the keyboard away. The toolkit's `keyboardDismissMode` would also do
 * so when the browser scrolls a field into view above the keyboard.
 */
export const dismissesKeyboardByDrag = { onTouchMove: () => Keyboard.dismiss() };

const styles = StyleSheet.create({
  area: { flexGrow: 1, flexShrink: 1 },
});
