import { defineTable } from './defineTable';

/** The updates ordered by the web service that have run here; without a member, for everybody on the device. */
export const massUpdateTable = defineTable(
  'MassUpdate',
  {
    id: 'string',
    memberId: 'number | null',
    isDone: 'boolean',
    ranOnAppVersion: 'string',
  },
  ['id', 'memberId'],
);
