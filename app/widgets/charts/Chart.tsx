import { useLayout } from '@app/components/feedback/useLayout';
import { colors } from '@app/components/theme/colors';
import { type ScaleLinear, scaleLinear } from 'd3-scale';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Svg } from 'react-native-svg';

/** The band below the plotting area that holds the labels of the time axis. */
export const X_AXIS_HEIGHT = 22;

/** In milliseconds from the start. */
export interface TimeRange {
  readonly from: number;
  readonly to: number;
}

/** Margins before and after the time range, as fractions of it. */
export interface ChartInset {
  readonly left?: number;
  readonly right?: number;
}

export interface ChartFrame {
  readonly time: TimeRange;
  readonly width: number;
  readonly height: number;
  readonly xScale: ScaleLinear<number, number>;
  /** Maps a value to its height above the bottom of the plotting area. */
  readonly yScale: ScaleLinear<number, number>;
  /** Maps such a height to a drawing coordinate, which runs from the top down. */
  readonly normalizeY: (height: number) => number;
}

export interface ChartProps {
  readonly time: TimeRange;
  /** The power scale runs from 0 to twice this value, as in the pictures on cards. */
  readonly ftp: number;
  readonly inset?: ChartInset;
  /** Without a size, the chart fills its parent. */
  readonly width?: number;
  readonly height?: number;
  readonly xAxisHeight?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

export function makeChartFrame(props: ChartProps & { readonly width: number; readonly height: number }): ChartFrame {
  const { time, ftp, inset: { left = 0, right = 0 } = {}, width, height, xAxisHeight = X_AXIS_HEIGHT } = props;
  // A scale over an empty range would put everything in its middle.
  const span = time.to - time.from || 1;
  const bottom = height - xAxisHeight;
  return {
    time,
    width,
    height,
    xScale: scaleLinear([time.from - span * left, time.from + span * (1 + right)], [0, width]),
    yScale: scaleLinear([0, 2 * ftp || 1], [0, bottom]),
    normalizeY: (above) => bottom - above,
  };
}

const ChartContext = createContext<ChartFrame | null>(null);

/** The frame keeps its identity until a scale changes, so a memoised piece does not render while a cursor moves. */
export function useChart(): ChartFrame {
  const frame = useContext(ChartContext);
  if (!frame) throw new Error('This piece must stand inside a Chart');
  return frame;
}

/** A box with a time scale and a power scale, which its children read with `useChart`. */
export function Chart({ time: { from, to }, ftp, inset, xAxisHeight, style, children, ...size }: ChartProps) {
  const [measured, onLayout] = useLayout();
  const { width = measured.width, height = measured.height } = size;
  const { left, right } = inset ?? {};
  const frame = useMemo(
    () => makeChartFrame({ time: { from, to }, ftp, inset: { left, right }, width, height, xAxisHeight }),
    [from, to, ftp, left, right, width, height, xAxisHeight],
  );
  return (
    <View onLayout={onLayout} style={[styles.box, size.height === undefined && styles.fill, size, style]}>
      {width > 0 && height > 0 && <ChartContext value={frame}>{children}</ChartContext>}
    </View>
  );
}

/** The drawing surface of a chart. Later children lie on top. */
export function SvgContainer({ children }: { readonly children?: ReactNode }) {
  const { width, height } = useChart();
  return (
    <Svg width={width} height={height} aria-hidden style={styles.surface}>
      {children}
    </Svg>
  );
}

const styles = StyleSheet.create({
  box: { backgroundColor: colors.grey2, overflow: 'hidden' },
  fill: { flex: 1 },
  surface: { position: 'absolute' },
});
