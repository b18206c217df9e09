import { millisecondsToSeconds, secondsToMilliseconds } from '@app/core/units/conversions';
import { positionOfTick, type RecordedTick } from '@app/player/figures/RecordedTick';
import type { ChartFrame } from '@app/widgets/charts/Chart';
import {
  CADENCE_LINE_SERIES_COLOR,
  HEART_RATE_LINE_SERIES_COLOR,
  POWER_LINE_SERIES_COLOR,
  TARGET_LINE_SERIES_COLOR,
} from '@app/widgets/charts/seriesColors';
import type { LinePen } from '@platform/canvas/Canvas';
import { autorun } from 'mobx';
import {
  createLineSeriesGenerator,
  createTargetLineSeriesGenerator,
  getTicksPerPixel,
  type Point,
  type Segment,
} from './lineSeries';

const STROKES = {
  target: { color: TARGET_LINE_SERIES_COLOR, width: 1 },
  cadence: { color: CADENCE_LINE_SERIES_COLOR, width: 1 },
  heartRate: { color: HEART_RATE_LINE_SERIES_COLOR, width: 2 },
  power: { color: POWER_LINE_SERIES_COLOR, width: 2 },
};

export type SeriesName = keyof typeof STROKES;

/**
 * Paints the seconds that were ridden on a blank canvas, later series on top, and then only what each new second adds.
 * The list is observable. Returns the function that stops following it.
 */
export function paintRide(
  pen: LinePen,
  frame: ChartFrame,
  recorded: readonly RecordedTick[],
  names: readonly SeriesName[],
): () => void {
  const from = millisecondsToSeconds(frame.time.from);
  const ticksPerPixel = getTicksPerPixel(frame.width, millisecondsToSeconds(frame.time.to) - from);
  const startSeries = () => {
    // The line enters the chart from the last second before it.
    const startIndex = Math.max(0, positionOfTick(recorded, from) - 1);
    return names.map((name) => ({
      name,
      generate:
        name === 'target'
          ? createTargetLineSeriesGenerator(ticksPerPixel, startIndex)
          : createLineSeriesGenerator(ticksPerPixel, name, startIndex),
    }));
  };

  let series: ReturnType<typeof startSeries> | null = null;
  let newest: RecordedTick | undefined;
  let count = 0;
  return autorun(() => {
    const wasRewound = count > recorded.length || (count > 0 && recorded[count - 1] !== newest);
    if (wasRewound) pen.clearRect(0, 0, frame.width, frame.height);
    if (wasRewound || !series) series = startSeries();
    for (const { name, generate } of series) strokeSegments(pen, frame, name, generate(recorded));
    count = recorded.length;
    newest = count > 0 ? recorded[count - 1] : undefined;
  });
}

function strokeSegments(pen: LinePen, frame: ChartFrame, name: SeriesName, segments: readonly Segment[]): void {
  if (segments.length === 0) return;
  const { color, width } = STROKES[name];
  // A sprint above the scale runs along the top edge, where it would otherwise look like a dropout.
  const place = ({ x, y }: Point) =>
    [frame.xScale(secondsToMilliseconds(x)), Math.max(width / 2, frame.normalizeY(frame.yScale(y)))] as const;
  pen.strokeStyle = color;
  pen.lineWidth = width;
  pen.lineCap = pen.lineJoin = 'round';
  pen.beginPath();
  segments.forEach(({ from, to }, index) => {
    if (from !== segments[index - 1]?.to) pen.moveTo(...place(from));
    pen.lineTo(...place(to));
  });
  pen.stroke();
}
