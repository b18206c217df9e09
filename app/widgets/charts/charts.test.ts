// @vitest-environment document
import { expect, it } from 'vitest';
import { makeChartFrame } from './Chart';
import { thinToPixels } from './series';

/**
 * With insets of 0.08 on both sides, this width leaves exactly 100 for the time range.
 */
const size = { width: 116, height: 100, xAxisHeight: 0 };

it('leaves the inset free around the time range, and puts the FTP at half height', () => {
  const time = { from: 60_000, to: 120_000 };
  const { xScale, yScale, normalizeY } = makeChartFrame({
    ...size,
    time,
    ftp: 250,
    inset: { left: 0.08, right: 0.08 },
  });
  // An inset is a share of the range's width, not of the chart's: 8 + 100 + 8 = 116.
  expect([xScale(time.from), xScale(time.to)]).toEqual([expect.closeTo(8), expect.closeTo(108)]);
  expect([0, 250, 500].map((watts) => normalizeY(yScale(watts)))).toEqual([100, 50, 0]);
});

// Both ranges are empty here, and the scales must still give numbers that can be drawn.
it('keeps the origin in the corner without a duration or an FTP', () => {
  const { xScale, yScale } = makeChartFrame({ ...size, time: { from: 0, to: 0 }, ftp: 0 });
  expect([xScale(0), yScale(0)]).toEqual([0, 0]);
});

it('averages the points of one pixel, and keeps a pause as a gap', () => {
  const data = [100, 200, 300, null, null, 50].map((y, x) => ({ x, y }));
  // The columns are 0, 0, 1, none, none and 2, so 100 and 200 become 150, and the two empty points
  // become one gap.
  expect(thinToPixels(data, (x) => x / 2).map(({ y }) => y)).toEqual([150, 300, null, 50]);
});
