/*
 * Draws the weekly training stress of a plan as SVG from a finished layout, without working out
 * any week, month or scale itself. TssDrawing hands the layout to small components, and the yOf it
 * carries turns stress into a height for bars, average and grid alike, so they stay in line. What
 * comes later in the markup lies on top: the line of the selected week runs behind its bar, and
 * the average runs over the bars.
 */
import { colors } from '@app/components/theme/colors';
import { regularFontFamily } from '@app/components/theme/fonts';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { writeNumber } from '@app/core/translation/writeNumber';
import { G, Line, Polyline, Rect, Svg, Text } from 'react-native-svg';
import { BARS_BOTTOM, BARS_LEFT, tssChartColors, type TssChartLayout, yAxisLabelsSection } from './tssChartLayout';

/**
 * Both heights go with the same width, so the drawing keeps its scale and the spare 10 points are
 * split into 5 above and 5 below. A y on the surface is therefore 5 more than the same y in the
 * layout.
 */
const SURFACE_HEIGHT = 200;
const DRAWING_HEIGHT = 190;
/** The drawing is centred on a taller surface, which leaves room for the uppermost label. */
export const DRAWING_TOP = (SURFACE_HEIGHT - DRAWING_HEIGHT) / 2;

const LABEL = { fill: colors.grey9, fontFamily: regularFontFamily, fontSize: 11 };

interface Piece {
  readonly layout: TssChartLayout;
}

export function TssDrawing({ layout, selectedWeekIndex }: Piece & { readonly selectedWeekIndex: number }) {
  const { width, weeks, phases, yOf } = layout;
  // An index of -1, which findWeekAt gives for no bar, finds no week here, so neither the line nor
  // a highlighted bar is drawn.
  const selected = weeks[selectedWeekIndex];
  const average = weeks.map(({ centre, sixWeekAverageTss }) => `${centre},${yOf(sixWeekAverageTss)}`);
  return (
    <Svg width={width} height={SURFACE_HEIGHT} viewBox={`0 0 ${width} ${DRAWING_HEIGHT}`}>
      {selected && <Line x1={selected.centre} x2={selected.centre} y1={0} y2={BARS_BOTTOM} stroke={colors.grey7} />}
      <YAxis layout={layout} />
      <WeekTssRectangles layout={layout} selectedWeekIndex={selectedWeekIndex} />
      <Polyline points={average.join(' ')} stroke={tssChartColors.movingAverage} strokeWidth={1.5} fill="none" />
      {phases.map((bar) => (
        <Rect key={bar.left} x={bar.left} y={163} width={bar.width} height={3} fill={tssChartColors[bar.phase]} />
      ))}
      <XAxis layout={layout} />
    </Svg>
  );
}

function YAxis({ layout: { yAxisTicks, yOf, width } }: Piece) {
  // Zero gets a solid line as the foot of the bars; the other ticks get dashed ones.
  return yAxisTicks.map((tick) => (
    <G key={tick}>
      <Text {...LABEL} x={yAxisLabelsSection.width} y={yOf(tick)} dy="0.35em" textAnchor="end">
        {writeNumber(tick)}
      </Text>
      <Line
        x1={BARS_LEFT}
        x2={width}
        y1={yOf(tick)}
        y2={yOf(tick)}
        stroke={tick === 0 ? tssChartColors.movingAverage : tssChartColors.grid}
        strokeDasharray={tick === 0 ? undefined : 5}
      />
    </G>
  ));
}

/** The bar of the workouts covers the lower part of the bar of the total, so events show on top. */
function WeekTssRectangles({ layout, selectedWeekIndex }: Piece & { readonly selectedWeekIndex: number }) {
  const { weeks, weekWidth, yOf } = layout;
  return weeks.map(({ left, workoutTss, eventTss, totalTss }, index) => {
    // SVG measures y downwards, so a bar starts at yOf and reaches down to BARS_BOTTOM. On an axis
    // up to 600, a stress of 300 starts at 80 and is 80 high. With 60 from workouts and 40 from
    // events, the bar of 100 is drawn first and its upper 40 stay visible. In the selected week
    // both have one colour, so the split disappears.
    const bar = (tss: number, color: string) => (
      <Rect
        x={left}
        y={yOf(tss)}
        width={weekWidth}
        height={BARS_BOTTOM - yOf(tss)}
        fill={index === selectedWeekIndex ? colors.yellow3 : color}
      />
    );
    return (
      <G key={left}>
        {eventTss > 0 && bar(totalTss, tssChartColors.event)}
        {workoutTss > 0 && bar(workoutTss, tssChartColors.workout)}
      </G>
    );
  });
}

function XAxis({ layout: { months } }: Piece) {
  const { withLocale } = useDateFormatter();
  return months.map(({ date, x }, index) => {
    // A name stands halfway between its own mark and the next, so the last month gets a mark but
    // no name. January shows the year instead.
    const next = months[index + 1];
    return (
      <G key={x}>
        <Text {...LABEL} x={x} y={178}>
          |
        </Text>
        {next && (
          <Text {...LABEL} x={(x + next.x) / 2} y={184} textAnchor="middle">
            {withLocale(date, date.month() === 0 ? 'YYYY' : 'MMM')}
          </Text>
        )}
      </G>
    );
  });
}
