/*
 * Extends the plan tables and, where the device needs fresh data, sets `updated` back so that
 * synchronisation fetches it. Plans get a fixed early stamp, categories only a small step back.
 */
import { schemaMigration } from './schemaMigration';
import { addColumns, addMissingColumns, createTable, report } from './steps';

// An `updated` in 1902: synchronisation then finds every plan of the web service newer and fetches it.
const fetchPlansAgain = 'UPDATE Plan SET updated = 600000000000000000';

/**
 * The same statement appears under three names and timestamps, because a migration that has run is
 * not run again; each new round needs its own entry.
 */
export const ResyncPlans = schemaMigration('ResyncPlans', 1560442157346, fetchPlansAgain);
export const ResyncPlans2 = schemaMigration('ResyncPlans2', 1609990206848, fetchPlansAgain);
export const ResyncPlans3 = schemaMigration('ResyncPlans3', 1633124641961, fetchPlansAgain);

// The totals themselves come with the plans from the web service.
export const PlanTable_Tss_Duration_Migration = schemaMigration('PlanTable_migration', 1597807366388, [
  report('Migrating data'),
  report('Altering Table'),
  addMissingColumns('Plan', 'totalTss INTEGER', 'totalDuration INTEGER'),
  report('Getting old data'),
  'UPDATE Plan SET totalTss = 0, totalDuration = 0',
]);

export const AddCustomPlanPhase = schemaMigration(
  'AddCustomPlanPhase',
  1684767116165,
  createTable(
    'CustomPlanPhase',
    `id INTEGER NOT NULL PRIMARY KEY
     memberId INTEGER NOT NULL
     type INTEGER NOT NULL
     volume INTEGER NOT NULL
     start BIGINT NOT NULL
     end BIGINT NOT NULL
     customPlanId INTEGER NOT NULL
     planId INTEGER NOT NULL
     updated BIGINT NOT NULL`,
  ),
);

export const AddMastersEquivalentIdToPlansTable = schemaMigration(
  'AddMastersEquivalentIdToPlansTable',
  1694526353427,
  addColumns('Plan', 'mastersEquivalentId INTEGER'),
);

/**
 * Existing categories get NULL here, and their stamps stay unchanged. The next migration is what
 * has them fetched.
 */
export const PlanCategory_AddIsMasters = schemaMigration(
  'PlanCategory_AddIsMasters',
  1697131242881,
  addColumns('PlanCategory', 'isMasters INTEGER'),
);

/**
 * Taking 1000 off makes the web service's row the newer one, so isMasters arrives with it.
 */
export const PlanCategory_UpdateUpdatedDate = schemaMigration(
  'PlanCategory_UpdateUpdatedDate',
  1699547859462,
  'UPDATE PlanCategory SET updated = updated - 1000',
);
