/*
 * Checks how stored values become properties and back, using a table that mixes renamed columns,
 * default conversions and converters of its own.
 */
import { expect, it } from 'vitest';
import { defineTable } from '../tables/defineTable';
import { dateTimeToIsoString, nullableDurationToSeconds } from './columnConverters';
import { DbValueConverter } from './DbValueConverter';

const table = defineTable('Calibration', {
  calibrationId: ['number', { property: 'id' }],
  updated: 'DateTime',
  edited: ['DateTime', { converter: dateTimeToIsoString }],
  seconds: ['Duration | null', { property: 'duration', converter: nullableDurationToSeconds }],
  isDone: 'boolean',
});
const converter = new DbValueConverter(table);

// The same instant in four stored forms. Text without a zone is taken as UTC, and 02:00 at +02:00
// is midnight there.
it.each([638222976000000000n, '638222976000000000', '2023-06-14T00:00:00.0000000', '2023-06-14T02:00:00+02:00'])(
  'reads the date %s in UTC',
  (updated) => {
    expect(converter.toEntity({ updated }).updated.format()).toBe('2023-06-14T00:00:00Z');
  },
);

it("reads rows under the columns' own names, whatever their case, and leaves out what they lack", () => {
  // 2700 seconds become 45 minutes through the column's own converter, and `other` belongs to no
  // column, so it is ignored.
  const entity = converter.toEntity({ CalibrationID: 7, Seconds: 2700, isdone: 0, other: 1 });
  expect({ ...entity, duration: entity.duration!.asMinutes() }).toEqual({ id: 7, duration: 45, isDone: false });
});

it('passes null through every column, whatever its type says', () => {
  // `edited` has a converter that cannot take null itself, so this depends on the null check
  // wrapped around it.
  const nulls = { id: null, updated: null, edited: null, duration: null, isDone: null };
  expect(converter.toEntity(nulls)).toEqual(nulls);
  expect(Object.keys(nulls).map((name) => converter.toStored(name, null))).toEqual([null, null, null, null, null]);
});
