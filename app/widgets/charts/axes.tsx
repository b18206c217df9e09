/*
 * Draws the time labels, the horizontal grid and the FTP line of a chart as SVG. All of them take
 * their scales from the surrounding chart's context, so they line up with its series. Values pass
 * through yScale and then normalizeY, which turns a height above the baseline into a distance from
 * the top.
 */
import { colors } from '@app/components/theme/colors';
import { boldFace, regularFontFamily } from '@app/components/theme/fonts';
import { type ClockFormat, formatClock } from '@app/core/units/clockTexts';
import { memo } from 'react';
import { G, Line, Text } from 'react-native-svg';
import { useChart } from './Chart';

const SECOND = 1000;
const MINUTE = 60_000;
/** The steps in which people count minutes. Round decimal numbers would give labels such as 00:16:40. */
const TIME_STEPS = [
  ...[5, 10, 15, 30].map((seconds) => seconds * SECOND),
  ...[1, 2, 5, 10, 15, 30, 60, 120, 240, 480].map((minutes) => minutes * MINUTE),
];
/**
 * The least distance between two time labels, in the chart's units of width.
 */
const TIME_LABEL_ROOM = 56;
const LABEL = { fontSize: 10, fontFamily: regularFontFamily, fill: colors.grey9 } as const;

export const XAxis = memo(function XAxis({ timeFormat }: { readonly timeFormat: ClockFormat }) {
  const { time, width, xScale, normalizeY } = useChart();
  // The finest step whose labels have room. On a chart 600 wide that shows one hour, 5 minutes
  // take 50 and 10 minutes take 100, so the step is 10 minutes. If no step is wide enough, the
  // whole range is the step.
  const step = TIME_STEPS.find((each) => xScale(each) - xScale(0) >= TIME_LABEL_ROOM) ?? time.to - time.from;
  // With steps below a minute, several neighbouring labels would read the same in hours and
  // minutes.
  const format = step < MINUTE && timeFormat === 'HH:mm' ? 'mm:ss' : timeFormat;
  const first = Math.ceil(time.from / step);
  // Ticks are multiples of the step, not distances from the start. From 90,000 to 400,000 with a
  // step of 60,000, first is 2 and the five ticks run from 120,000 to 360,000.
  const ticks = Array.from({ length: Math.floor(time.to / step) - first + 1 }, (_, index) => (first + index) * step);
  // Labels are centred on their ticks, so one too close to either edge would be cut off.
  const isClearOfEdges = (tick: number) => Math.min(xScale(tick), width - xScale(tick)) >= TIME_LABEL_ROOM / 3;
  const y = normalizeY(0);
  return ticks.filter(isClearOfEdges).map((tick) => (
    <G key={tick}>
      <Line x1={xScale(tick)} x2={xScale(tick)} y1={y} y2={y + 4} stroke={colors.grey6} />
      <Text {...LABEL} x={xScale(tick)} y={y + 15} textAnchor="middle">
        {formatClock(tick, format)}
      </Text>
    </G>
  ));
});

/** A line of one point is sharp only in the middle of a pixel. */
const sharp = (y: number) => Math.floor(y) + 0.5;

export interface YAxisProps {
  /** Without them, the grid has as many round values as the height allows. */
  readonly values?: readonly number[];
  readonly label?: (value: number) => string;
}

export const YAxis = memo(function YAxis({ values, label = String }: YAxisProps) {
  const { width, height, yScale, normalizeY } = useChart();
  const count = height < 180 ? 2 : height < 240 ? 4 : 6;
  // The count is only a wish, since the scale prefers round values. Its lowest tick is dropped,
  // but values from the caller are all drawn.
  return (values ?? yScale.ticks(count).slice(1)).map((value) => {
    const y = sharp(normalizeY(yScale(value)));
    return (
      <G key={value}>
        <Line x1={0} x2={width} y1={y} y2={y} stroke={colors.white} strokeOpacity={0.08} />
        <Text {...LABEL} fill={colors.grey13} x={3} y={y + 11}>
          {label(value)}
        </Text>
      </G>
    );
  });
});

/**
 * Without a value, the line lies at zero and the label says so.
 */
export const Ftp = memo(function Ftp({ ftp = 0 }: { readonly ftp?: number }) {
  const { width, yScale, normalizeY } = useChart();
  const y = sharp(normalizeY(yScale(ftp)));
  return (
    <G>
      <Line x1={0} x2={width} y1={y} y2={y} stroke={`var(--text, ${colors.white})`} />
      <Text {...boldFace} x={width - 4} y={y - 4} fontSize={10} fill={colors.white} textAnchor="end">
        {`FTP ${ftp}`}
      </Text>
    </G>
  );
});
