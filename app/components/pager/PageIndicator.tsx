/*
 * Draws a row of dots with the active one lit. It keeps no state and handles no presses, so the
 * mark moves only when the caller passes another page.
 */
import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors, keepsColors, lightFigure } from '../theme/colors';

interface PageIndicatorProps {
  readonly numPages: number;
  readonly activePage: number;
  readonly disabled?: boolean;
  readonly ref?: Ref<View>;
}

/** One dot for each page. */
export function PageIndicator({ numPages, activePage, disabled = false, ref }: PageIndicatorProps) {
  // Pages count from 0: with three pages, an active page of 1 lights the middle dot, and 3 or -1
  // lights none.
  return (
    <View ref={ref} style={[styles.row, disabled && styles.disabled]}>
      {Array.from({ length: numPages }, (_, page) => (
        <View key={page} style={[styles.dot, page === activePage && styles.active]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { ...keepsColors, flexDirection: 'row', alignSelf: 'center', gap: 8, paddingVertical: 2 },
  disabled: { opacity: 0.4 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: colors.grey6 },
  active: { backgroundColor: lightFigure },
});
