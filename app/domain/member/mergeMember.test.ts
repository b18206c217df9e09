/*
 * Checks which side wins when mergeMember joins a device's record with the web service's. The
 * records are variations of one base record, so an expected value shows which side it came from.
 * The table runs with that base as the noted record. The tests after it cover a device that has
 * noted nothing, and a web service that has lost the time of a change.
 */
import type { MemberModel } from '@app/data/tables/memberTables';
import { describe, expect, it } from 'vitest';
import type { DatedMember } from './memberModel';
import { mergeMember } from './mergeMember';

/**
 * The weight has no measurement time here, so any dated weight counts as later than this one.
 */
const known = {
  Id: 1,
  Updated: '2026-05-01T10:00:00.000Z',
  FirstName: 'Robin',
  LastName: 'Alder',
  IsMetric: true,
  Roles: ['MCT'],
  Ftp: 240,
  FtpUpdated: '2026-04-01T00:00:00.000Z',
  FtpSource: 3,
  WeightKg: 70,
  WeightUpdated: null,
  LastAppContact: null,
} as unknown as MemberModel;

/**
 * Passed as the web service's time, two hours after the base record. A stamp more than a second
 * beyond it is cut back to it, as the row with the year 2030 shows.
 */
const NOW = Date.parse('2026-05-01T12:00:00.000Z');
/**
 * Builds a record changed in the given second of 10:00. The stamp comes last, so an Updated among
 * the changes has no effect; a row that needs another one spreads the result and sets it
 * afterwards.
 */
const at = (second: string, changes: Partial<DatedMember> = {}) => ({
  ...known,
  ...changes,
  Updated: `2026-05-01T10:00:${second}Z`,
});

describe('mergeMember', () => {
  // A row holds its name, the device's record, the web service's record and the fields to expect.
  // Choices are compared in whole seconds: 05.900 and 05.000 both count as second 5, so the device
  // is not later and the web service's LastName stays.
  it.each([
    [
      'fields that only one side changed survive',
      at('05.000', { FirstName: 'Bo' }),
      at('09.000', { LastName: 'Hale' }),
      { FirstName: 'Bo', LastName: 'Hale' },
    ],
    [
      'of two changes of one field, the newer record has its way',
      at('06.000', { LastName: 'Here' }),
      at('05.000', { LastName: 'There' }),
      { LastName: 'Here' },
    ],
    [
      'within one second, the web service has',
      at('05.900', { LastName: 'Here' }),
      at('05.000', { LastName: 'There' }),
      { LastName: 'There' },
    ],
    [
      'a value that another device has changed and taken back since is as that device left it',
      at('07.000', { FirstName: 'Bo', ChangeTimes: { FirstName: '2026-05-01T10:00:02.000Z' } }),
      at('06.000', { ChangeTimes: { FirstName: '2026-05-01T10:00:06.000Z' } }),
      { FirstName: 'Robin' },
    ],
    [
      'a later measurement wins, on a record however old',
      at('09.000', { Ftp: 250, FtpUpdated: '2026-04-02T00:00:00.000Z' }),
      at('01.000', { Ftp: 260, FtpUpdated: '2026-04-03T00:00:00.000Z', FtpSource: 2 }),
      { Ftp: 260, FtpSource: 2 },
    ],
    [
      'a measurement that only this device took wins, however far its clock is behind',
      at('09.000', { Ftp: 250, FtpUpdated: '2026-03-01T00:00:00.000Z' }),
      at('10.000'),
      { Ftp: 250, FtpUpdated: '2026-04-01T00:00:01.000Z' },
    ],
    [
      'one that only another device took wins, however far our clock was ahead',
      { ...at('09.000', { FirstName: 'Bo' }), Updated: '2030-01-01T00:00:00.000Z' },
      at('10.000', { WeightKg: 69, WeightUpdated: '2026-04-01T00:00:00.000Z' }),
      { FirstName: 'Bo', WeightKg: 69, Updated: '2026-05-01T12:00:00.000Z' },
    ],
    ['roles are given, not taken', at('09.000', { Roles: ['Admin'] }), at('01.000', { Roles: [] }), { Roles: [] }],
  ])('%s', (_, local, remote, expected) => {
    // Only the fields that a row names are compared, so each row can leave out what it does not
    // settle.
    expect(mergeMember(known, local, remote, NOW)).toMatchObject(expected);
  });

  it('takes the newer record whole where nothing is known', () => {
    const local = at('05.000', { FirstName: 'Bo' });
    expect(mergeMember(null, local, at('04.000', { LastName: 'Hale' }), NOW)).toMatchObject({
      FirstName: 'Bo',
      LastName: 'Alder',
    });
    // Both records now fall in second 5. The device is not later in any field, so even its
    // FirstName gives way.
    expect(mergeMember(null, local, at('05.000', { LastName: 'Hale' }), NOW)).toMatchObject({
      FirstName: 'Robin',
      LastName: 'Hale',
    });
  });

  it('gives a choice back to a web service that has lost it, although its record is newer by another choice', () => {
    // Nothing is noted, and only the device has a time for LastName, so its choice wins although 5
    // is less than 9. FirstName has no time on the device, so second 5 of the record counts
    // against 9 and the web service wins.
    const lost = at('05.000', { LastName: 'Hale', ChangeTimes: { LastName: '2026-05-01T10:00:05.000Z' } });
    const remote = at('09.000', { FirstName: 'Bo', ChangeTimes: { FirstName: '2026-05-01T10:00:09.000Z' } });
    expect(mergeMember(null, lost, remote, NOW)).toMatchObject({ FirstName: 'Bo', LastName: 'Hale' });
  });

  it('sends a choice to a web service that has lost the time of the one before, and has a newer record', () => {
    const times = (IsMetric: string) => ({ ChangeTimes: { IsMetric } });
    const local = at('05.000', { IsMetric: false, ...times('2026-05-01T10:00:05.000Z') });
    const remote = at('09.000', { FirstName: 'Bo', ChangeTimes: { FirstName: '2026-05-01T10:00:09.000Z' } });
    // The noted time of IsMetric is missing from the web service's record, while the value is
    // still the noted one. That counts as untouched there, so the device's change wins without
    // being the later one.
    const noted = { ...known, ...times('2026-05-01T09:00:00.000Z') };
    expect(mergeMember(noted, local, remote, NOW)).toMatchObject({ FirstName: 'Bo', IsMetric: false });
  });
});
