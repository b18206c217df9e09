import { colors } from '@app/components/theme/colors';
import { secondsToMilliseconds } from '@app/core/units/conversions';
import { Ftp, YAxis } from '@app/widgets/charts/axes';
import { Chart, SvgContainer, useChart } from '@app/widgets/charts/Chart';
import { CourseSeries } from '@app/widgets/charts/series';
import { Canvas, type Pen } from '@platform/canvas/Canvas';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { G } from 'react-native-svg';
import type { PlayerProps } from '../layout/playerFrame';
import { getYAxisTicks, type Span } from './chartGeometry';
import { paintRide, type SeriesName } from './paintRide';

/** At full strength the course would distract from the figures, most of all in a dark room. */
const COURSE_OPACITY = 0.72;

interface LiveChartProps extends PlayerProps {
  readonly span: Span;
  /** What comes after this second belongs to the next interval, and is dimmed. */
  readonly dimAfter?: number;
  readonly testID: string;
  readonly children?: ReactNode;
}

/**
 * The ride over its course. A second that passes adds a segment to the canvas and moves a shade; the course and the
 * axes are drawn again only when the course or the span changes.
 */
export const LiveChart = observer(function LiveChart(props: LiveChartProps) {
  const { viewModel, span, dimAfter, testID, children } = props;
  const { course } = viewModel.controller;
  const { courseFtp, memberFtp } = viewModel.readings;
  const [from, to] = [secondsToMilliseconds(span[0]), secondsToMilliseconds(span[1])];
  const yAxisTicks = useMemo(() => getYAxisTicks(courseFtp), [courseFtp]);
  const coursePoints = useMemo(
    () =>
      course?.sparsePoints.map(({ seconds, ftpPercent }) => ({
        x: secondsToMilliseconds(seconds),
        y: (course.basedOnFtp * ftpPercent) / 100,
      })) ?? [],
    [course],
  );
  return (
    <View testID={testID} style={styles.fill}>
      <Chart time={{ from, to }} ftp={courseFtp} xAxisHeight={0}>
        <SvgContainer>
          <G opacity={COURSE_OPACITY}>
            <CourseSeries data={coursePoints} />
          </G>
        </SvgContainer>
        <ShadeOverThePast viewModel={viewModel} />
        {dimAfter !== undefined && <Shade side="after" time={secondsToMilliseconds(dimAfter)} />}
        <SvgContainer>
          <YAxis values={yAxisTicks} />
          <Ftp ftp={memberFtp} />
        </SvgContainer>
        <RideLines viewModel={viewModel} />
        {children}
      </Chart>
    </View>
  );
});

/** Darkens the part that has been ridden, so that the lines of the ride are easy to see on it. */
const ShadeOverThePast = observer(function ShadeOverThePast({ viewModel }: PlayerProps) {
  return viewModel.isBackgrounded ? null : <Shade side="before" time={viewModel.readings.currentTime} />;
});

function Shade({ side, time }: { readonly side: 'before' | 'after'; readonly time: number }) {
  const { width, xScale } = useChart();
  const translateX = side === 'before' ? xScale(time) - width : xScale(time);
  return <View style={[styles.shade, { transform: [{ translateX }] }]} />;
}

const RideLines = observer(function RideLines({ viewModel }: PlayerProps) {
  const frame = useChart();
  const { recordedTicks } = viewModel.controller;
  const { showHeartRate } = viewModel;
  const showCadence = viewModel.readings.shouldDrawCadenceInWorkoutPlayerCharts;
  const paint = useCallback(
    (pen: Pen) => {
      const names: SeriesName[] = ['target', 'cadence', 'heartRate', 'power'];
      const isShown = { target: true, cadence: showCadence, heartRate: showHeartRate, power: true };
      const shown = names.filter((name) => isShown[name]);
      return paintRide(pen, frame, recordedTicks, shown);
    },
    [frame, recordedTicks, showCadence, showHeartRate],
  );
  return <Canvas width={frame.width} height={frame.height} paint={paint} />;
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // On a layer of its own, the shade moves without the course being painted again.
  shade: {
    willChange: 'transform',
    ...StyleSheet.absoluteFill,
    backgroundColor: colors.grey2,
    opacity: 0.62,
    pointerEvents: 'none',
  },
});
