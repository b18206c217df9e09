/*
 * Checks the numbers that Speed yields for each kind of key, then the texts that formatters and
 * clock functions make of such numbers, and finally the weight and mile conversions. Most rows are
 * worked examples, with missing, zero and negative values among them.
 */
import { expect, it } from 'vitest';
import { durationOf } from '../dates/DateTime';
import { durationAsTime, formatClock, secondsAsHours, secondsAsMinutes } from './clockTexts';
import { kilogramsToPounds, kmToMiles, poundsToKilograms } from './conversions';
import { Distance } from './Distance';
import { Format, formatNullableNumber, formatSpeed, QuickFmt, speedToPace, swimPaceString } from './Format';
import { Speed, type SpeedUnitKey } from './Speed';

// 1.25 m/s takes 80 seconds for 100 m and 80 / 1.09361, rounded to 73, for 100 yards. The rows
// with 0.05 and 0.005 lie on either side of the 0.01 floor that `fromMps` sets, below which a pace
// is 0.
it.each<[number, SpeedUnitKey, number, number]>([
  [1.25, 'sec-per-m-y', 80, 73],
  [4, 'sec-per-km-mi', 250, 402],
  [4, 'min-per', 4, 7],
  [10, 'kph-mph', 36, 22.369],
  [0.05, 'sec-per-m-y', 2000, 1829],
  [0.005, 'sec-per-m-y', 0, 0],
  [0, 'sec-per-km-mi', 0, 0],
])('%d m/s in %s are %d metric and %d statute', (mps, key, metric, statute) => {
  expect(Speed.fromMps(mps, true).speed(key)).toBeCloseTo(metric);
  // The speed was built as metric, so this also shows that the argument overrides the value's own
  // system.
  expect(Speed.fromMps(mps, true).speed(key, false)).toBeCloseTo(statute);
});

/**
 * Without a second argument the distance is statute, so rows without `isMetric` expect feet or
 * miles; the speeds below are metric.
 */
const distance = (meters: number) => Format.distance(Distance.fromMeters(meters));
const speed = (mps: number) => Format.speed(Speed.fromMps(mps, true));

// The texts are written while the table is built, so each test only compares two finished strings.
it.each([
  ['1640.4', distance(1500).distance('m-yd', { units: false, decimals: 1 })],
  ['1.5km', distance(1500).distance('km-mi', { isMetric: true, decimals: 1, spaces: 0 })],
  ['328 ft', distance(0).set(100).distance('m-ft')],
  ['---', distance(0).distance('km-mi')],
  ['0.0', distance(0).distance('km-mi', { falsy: '', decimals: 1 })],
  ['---', speed(-3).speed('kph-mph')],
  ['1:13 /100y', speed(1.25).speed('sec-per-m-y', { isMetric: false })],
  ['22 mph', QuickFmt.formatter(false).speed(5, 10, 'kph-mph').max],
  ['172 spm', QuickFmt.formatter(true).cadence(171.6, 190, 'run').avg],
  ['1:36 /100m', swimPaceString(95.6, true)],
  ['0:00 /100yd', swimPaceString(-1, false)],
  ['6:42', speedToPace(4, false)],
  ['18.6', formatSpeed(30, false)],
  ['0', formatNullableNumber(0)],
  ['01:00:05', formatClock(3_605_000, 'hh:mm:ss')],
  ['75:00', formatClock(4_500_000, 'mm:ss')],
  ['25:30', formatClock(91_800_000, 'HH:mm')],
  ['2:00', secondsAsMinutes(119.6)],
  ['0:04:10', secondsAsHours(250)],
  ['00:45:00', durationAsTime(durationOf(2_700_000))],
])('writes "%s"', (expected, written) => {
  expect(written).toBe(expected);
});

it('converts weights both ways, and rounds miles only when asked', () => {
  expect(kilogramsToPounds(70)).toBeCloseTo(154.324);
  // Checked to nine decimals because the round trip may leave a tiny floating-point error.
  expect(poundsToKilograms(kilogramsToPounds(70))).toBeCloseTo(70, 9);
  expect([kmToMiles(1), kmToMiles(1, 2)]).toEqual([0.6213712, 0.62]);
});
