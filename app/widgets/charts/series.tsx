import { area, line } from 'd3-shape';
import { memo, useId } from 'react';
import { Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { type ChartFrame, useChart } from './Chart';

/** A time in milliseconds with its value. A point without a value leaves a gap. */
export interface SeriesPoint {
  readonly x: number;
  readonly y: number | null;
}

interface SeriesProps {
  /** A series renders again when this list is replaced, so callers keep it between renders. */
  readonly data: readonly SeriesPoint[];
}

function pathsOf({ xScale, yScale, normalizeY }: ChartFrame, data: readonly SeriesPoint[]) {
  const left = ({ x }: SeriesPoint) => xScale(x);
  const top = ({ y }: SeriesPoint) => normalizeY(yScale(y ?? 0));
  const hasValue = ({ y }: SeriesPoint) => y !== null;
  return {
    line: () => line(left, top).defined(hasValue).digits(1)(data) ?? '',
    area: () => area(left, normalizeY(0), top).defined(hasValue).digits(1)(data) ?? '',
  };
}

/** Averages the points that share a pixel column. Gaps stay gaps. */
export function thinToPixels(data: readonly SeriesPoint[], xScale: (time: number) => number): SeriesPoint[] {
  const groups: { column: number | null; x: number; sum: number; count: number }[] = [];
  for (const { x, y } of data) {
    const column = y === null ? null : Math.floor(xScale(x));
    const last = groups.at(-1);
    if (last?.column === column) {
      last.sum += y ?? 0;
      last.count++;
    } else {
      groups.push({ column, x, sum: y ?? 0, count: 1 });
    }
  }
  return groups.map(({ column, x, sum, count }) => ({ x, y: column === null ? null : sum / count }));
}

const STROKE = { fill: 'none', strokeWidth: 1.25, strokeLinejoin: 'round' } as const;

/** Draws measured values at the chart's resolution. */
export const LineSeries = memo(function LineSeries(props: SeriesProps & { stroke: string; fill?: string }) {
  const { data, stroke, fill } = props;
  const frame = useChart();
  const paths = pathsOf(frame, thinToPixels(data, frame.xScale));
  return (
    <>
      {fill && <Path d={paths.area()} fill={fill} />}
      {stroke !== 'none' && <Path {...STROKE} d={paths.line()} stroke={stroke} />}
    </>
  );
});

/** Draws every point, so that the steps of a target stay exact. */
export const RawLineSeries = memo(function RawLineSeries({ data, stroke }: SeriesProps & { stroke: string }) {
  return <Path {...STROKE} d={pathsOf(useChart(), data).line()} stroke={stroke} />;
});

/** The profile of a workout. Under the lines of a ride it is always blue, because their colours are legible on that. */
export const CourseSeries = memo(function CourseSeries({ data, color }: SeriesProps & { color?: string }) {
  const frame = useChart();
  // Ids are global to the page, and a hidden chart's gradient would blank every chart that shared it.
  const id = `chart-gradient${useId()}`;
  if (data.length === 0) return null;
  if (color) return <Path d={pathsOf(frame, data).area()} fill={color} />;
  return (
    <>
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
          <Stop offset="0%" stopColor="#19a2eb" />
          <Stop offset="100%" stopColor="#51bef1" />
        </LinearGradient>
      </Defs>
      <Path d={pathsOf(frame, data).area()} fill={`url(#${id})`} />
    </>
  );
});
