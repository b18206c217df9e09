/*
 * Stores member settings as one row for each pair of setting id and member, so members on one
 * device can hold the same setting with different values.
 */
import { objectToString } from '../converters/objectToString';
import type { RowOf } from './DatabaseTable';
import { defineTable } from './defineTable';

export const memberSettingTable = defineTable(
  'MemberSetting',
  {
    id: 'string',
    updated: 'DateTime',
    isSynchronized: 'boolean',
    memberId: 'number',
    value: ['any', { converter: objectToString }],
  },
  ['id', 'memberId'],
);

export type DbMemberSetting = RowOf<typeof memberSettingTable>;
