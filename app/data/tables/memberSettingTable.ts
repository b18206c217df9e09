import { objectToString } from '../converters/objectToString';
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
