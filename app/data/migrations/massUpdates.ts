/*
 * Creates the MassUpdate table and later rebuilds it so that memberId may be NULL.
 */
import { schemaMigration } from './schemaMigration';
import { createTable, rebuildTable } from './steps';

/**
 * At this stage memberId is required, so an update is recorded at most once per member, under the
 * joint key.
 */
export const AddMassUpdateTable = schemaMigration(
  'AddMassUpdateTable',
  1603486634650,
  createTable(
    'MassUpdate',
    `id TEXT NOT NULL
     memberId INTEGER NOT NULL
     isDone INTEGER NOT NULL
     ranOnAppVersion TEXT NOT NULL
     PRIMARY KEY (id, memberId)`,
  ),
);

// An update for everybody on the device belongs to no member.
export const GeneralMassUpdates = schemaMigration(
  'GeneralMassUpdates',
  1607441376482,
  rebuildTable(
    'MassUpdate',
    `id TEXT NOT NULL
     memberId INTEGER
     isDone INTEGER NOT NULL
     ranOnAppVersion TEXT NOT NULL
     PRIMARY KEY (id, memberId)`,
  ),
);
