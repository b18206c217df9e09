import { utcNow } from '@app/core/dates/DateTime';
import type { MemberModel } from '@app/data/tables/memberTables';
import { Member } from '@app/domain/member/Member';
import { toEntity } from '@app/domain/member/memberModel';
import { sam } from '@testing/service';
import { expect, it } from 'vitest';
import { valuesOf } from './accountValues';

const account = toEntity(sam.member as MemberModel);
const entered = { ftp: 231, ftpUpdated: utcNow(), weightKg: 68, weightUpdated: utcNow() };

it.each([
  ['nothing for a new account', {}, { ftp: '', weight: '' }],
  ['what the rider has entered', entered, { ftp: '231', weight: '68' }],
])('the first form begins with %s', (_, changes, expected) =>
  expect(valuesOf(new Member({ ...account, ...changes }))).toMatchObject(expected),
);
