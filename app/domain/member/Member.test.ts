/*
 * Checks the member's conversion from and to the web service's form, the values derived from it,
 * and the list of symptoms. Most tests build a member from one partial model and override the
 * fields they are about.
 */
import { utcNow } from '@app/core/dates/DateTime';
import type { MemberModel } from '@app/data/tables/memberTables';
import moment from 'moment';
import { expect, it } from 'vitest';
import { fitnessMetricsOf } from './fitnessMetrics';
import { Member } from './Member';
import { toEntity, toModel } from './memberModel';
import { lowerCaseKeysToEntity, symptomOptions } from './symptomOptions';

const model = {
  Id: 1,
  Updated: '2026-01-01T10:00:00',
  Roles: ['MCT'],
  Locale: 'en-US',
  ConnectedProviders: ['Garmin', 'Strava', 'Apple'],
  FtpUpdated: null,
  HasPlannedTraining: true,
  HasCompletedRampTest: false,
  LastAppContact: '2026-01-01T10:00:00Z',
} as unknown as MemberModel;
const member = (changes: object) => new Member({ ...toEntity(model), ...changes });

it('is read from what the web service sends, and is sent back in the same form', () => {
  const record = toEntity(model);
  // The text carries no time zone and is read as UTC.
  expect(record.updated.toISOString()).toBe('2026-01-01T10:00:00.000Z');
  expect(record).toMatchObject({
    intervalBeepVolume: 0.5,
    memberSettings: {},
    hasPlannedTraining: true,
    hasCompletedRampTest: false,
  });
  const sent = toModel(new Member(record));
  // The model above has nine keys, so the sent form also includes fields that it left out.
  expect(Object.keys(sent)).toHaveLength(36);
  // `LastAppContact` goes out as null although the model came with a date.
  expect(sent).toMatchObject({ Updated: '2026-01-01T10:00:00.000Z', FtpUpdated: null, LastAppContact: null });
});

it('derives what screens ask for', () => {
  const [early, late] = [moment.utc('2026-01-01'), moment.utc('2026-02-01')];
  // The watts per kilogram depend on both FTP and weight, so the later of the two dates counts,
  // and a missing one is ignored.
  expect(member({ ftpUpdated: null, weightUpdated: null }).ftpPerKgUpdated).toBeNull();
  expect(member({ ftpUpdated: null, weightUpdated: early }).ftpPerKgUpdated).toEqual(early);
  expect(member({ ftpUpdated: late, weightUpdated: early }).ftpPerKgUpdated).toEqual(late);
  const dateOfBirth = utcNow().subtract(12, 'years');
  // Being twelve years old bars the member only when `dobAssertion` is set; without it the same
  // date of birth is let through.
  expect(member({ dateOfBirth, dobAssertion: early }).canDoGroupWorkout).toBe(false);
  expect(member({ dateOfBirth, dobAssertion: null }).canDoGroupWorkout).toBe(true);
  expect(member({}).connectedPushProviders).toEqual([0, 13]);
  // Null is kept, while an unsupported or undefined locale falls back to `en-US`.
  expect([null, 'de', 'tlh', undefined].map((locale) => member({ locale }).locale)).toEqual([
    null,
    'de',
    'en-US',
    'en-US',
  ]);
});

// 250 W over 72.5 kg is 3.448, rounded to 3.45, and 72.5 kg is 159.8 lb. The ratio always uses
// kilograms, and a weight of zero gives 0 instead of a division by zero.
it.each([
  [{ weightKg: 72.5, isMetric: true }, 3.45, 72.5],
  [{ weightKg: 72.5, isMetric: false }, 3.45, 159.8],
  [{ weightKg: 0, isMetric: true }, 0, 0],
])('gives the watts per kilogram and the weight of a member with %o', (changes, wattsPerKg, weight) => {
  expect(fitnessMetricsOf(member({ ftp: 250, ...changes }))).toEqual({ ftp: 250, wattsPerKg, weight });
});

it('lists 44 symptoms', () => {
  expect(symptomOptions).toHaveLength(44);
  // Ids start at 1, so index 37 holds id 38. The function returns JSON text, which is parsed
  // before comparing.
  expect(JSON.parse(lowerCaseKeysToEntity(symptomOptions[37]!))).toEqual({
    id: 38,
    category: 'on the bike',
    subcategory: 'legs felt',
    description: 'powerful',
    flow: 1,
  });
});
