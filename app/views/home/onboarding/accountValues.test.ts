/*
 * Checks the way from a member to the first form values, and from the values to the stored time
 * zone, with real Member objects built from one test account.
 */
import { utcNow } from '@app/core/dates/DateTime';
import type { MemberModel } from '@app/data/tables/memberTables';
import { Member } from '@app/domain/member/Member';
import { toEntity } from '@app/domain/member/memberModel';
import { sam } from '@testing/service';
import { expect, it } from 'vitest';
import { toMemberChanges, valuesOf } from './accountValues';

const account = toEntity(sam.member as MemberModel);
/**
 * Both dates are later than the sign-up, which is what makes valuesOf show these figures.
 */
const entered = { ftp: 231, ftpUpdated: utcNow(), weightKg: 68, weightUpdated: utcNow() };

// The last row converts the weight: 68 kg are 149.91 lbs, shown as 149.9.
it.each([
  ['nothing for a new account', {}, 'Europe/Berlin', { ftp: '', weight: '', isMetric: true }],
  ['pounds in the United States', {}, 'America/Indianapolis', { ftp: '', weight: '', isMetric: false }],
  ['what the rider has entered', entered, 'Asia/Calcutta', { ftp: '231', weight: '68', isMetric: true }],
  ['that in pounds', entered, 'Pacific/Honolulu', { ftp: '231', weight: '149.9', isMetric: false }],
])('the first form begins with %s', (_, changes, deviceZone, expected) =>
  expect(valuesOf(new Member({ ...account, ...changes }), deviceZone)).toMatchObject(expected),
);

// An undefined result means that the key is left out, so the member keeps the former zone.
it.each([
  ['Asia/Calcutta', 'Asia/Calcutta'],
  ['Etc/Unknown', undefined],
])('a device in %s stores the zone %s', (deviceZone, stored) => {
  const values = valuesOf(new Member(account), deviceZone);
  expect(toMemberChanges(values, deviceZone).tzdbIdentifier).toBe(stored);
});
