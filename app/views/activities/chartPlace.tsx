// Where the chart stands in the panel of a completed ride or activity.

import { colors } from '@app/components/theme/colors';
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

export const CHART_HEIGHT = 200;
const HEIGHT_FOR_FIXED_CHART = 640;

/** In a low window the chart would leave no room for anything else, so it scrolls away. */
export const useIsChartFixed = (): boolean => useWindowDimensions().height >= HEIGHT_FOR_FIXED_CHART;

/** Takes the place of a chart that cannot be drawn. */
export function ChartPlaceholder({ children }: { readonly children: ReactNode }) {
  return <View style={styles.placeholder}>{children}</View>;
}

const styles = StyleSheet.create({
  placeholder: {
    minHeight: CHART_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    padding: 24,
    backgroundColor: colors.grey2,
  },
});
