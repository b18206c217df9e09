// The tables that are only pulled, most of them field for field.

import {
  activityMetricTable,
  activityProgressionTable,
  activityTable,
  classificationTable,
} from '@app/data/tables/activityTables';
import { annotationColorTable, annotationTypeTable } from '@app/data/tables/calendarTables';
import type { DatabaseTable } from '@app/data/tables/DatabaseTable';
import { antManufacturerTable, deviceDetailTable, trainerTable } from '@app/data/tables/deviceTables';
import { externalWorkoutSyncRecordTable } from '@app/data/tables/externalWorkoutTables';
import {
  cyclingRungmarksHistoryTable,
  cyclingRungmarkTable,
  fitnessThresholdTable,
  progressionTable,
  ridegradeTable,
} from '@app/data/tables/levelTables';
import { genderTable, memberBiometricTable } from '@app/data/tables/memberTables';
import { customPlanPhaseTable, planCategoryTable, planTable } from '@app/data/tables/planTables';
import { surveyOptionTable, symptomTrackingTable } from '@app/data/tables/surveyTables';
import { dynamicContentTable } from '@app/data/tables/systemTables';
import { workoutProfileTable } from '@app/data/tables/workoutTables';
import { toPartialEntity as toPlan } from '@app/domain/plans/catalogue/PlanEndpoint';
import type { Definition } from '../commands/Definition';
import type { StoredRow } from '../commands/LocalTable';
import type { FieldsByKind } from '../commands/ModelShape';
import { shapeOfTable } from '../commands/shapeOfTable';
import { resourceAt } from './sources';

/** `unlike` names the fields that differ from their columns. */
function copied(
  table: DatabaseTable<StoredRow>,
  path: string,
  { unlike, ...more }: Partial<Definition> & { readonly unlike?: FieldsByKind } = {},
): Definition {
  // The setting renamed leads from the web service's field to the column, but shapeOfTable asks
  // the other way round, so the pairs are swapped. For progressions, memberId: 'creatorId' becomes
  // creatorId → memberId, and the column creatorId is filled from the field memberId. Without
  // renamed the map is empty and every column keeps its own name.
  const fields = new Map(Object.entries(more.renamed ?? {}).map(([field, property]) => [property, field]));
  // The date entry comes after the spread of unlike, because it would otherwise be replaced by the
  // caller's and lose updated. For plans the two are joined to 'updated? lastUpdate?'.
  const shape = shapeOfTable(
    table,
    { ...unlike, date: `updated? ${unlike?.date ?? ''}` },
    (property) => fields.get(property) ?? property,
  );
  // The caller's settings come last, so they win over the defaults here. The setting renamed stays
  // among them and becomes part of the definition, while unlike serves the shape alone and is
  // taken out.
  return { table, shape, endpoint: resourceAt(path), ...more };
}

// Catalogues, which all members of a device share.

export const antManufacturers = copied(antManufacturerTable, 'v1/antmanufacturers');
export const annotationTypes = copied(annotationTypeTable, 'v1/annotationtypes');
export const dynamicContents = copied(dynamicContentTable, 'v1/dynamiccontent');
export const genders = copied(genderTable, 'v1/genders');
export const workoutProfiles = copied(workoutProfileTable, 'v1/workoutprofiles');
export const annotationColors = copied(annotationColorTable, 'v1/annotationcolors');
export const deviceDetails = copied(deviceDetailTable, 'v1/devicedetails');
export const trainers = copied(trainerTable, 'v1/trainers');
/**
 * The member that the web service names in memberId is stored as the progression's creatorId.
 */
export const progressions = copied(progressionTable, 'v1/progressions', { renamed: { memberId: 'creatorId' } });
export const ridegrades = copied(ridegradeTable, 'v2/ridegrades', { batchesPerSavedPublish: 20 });
/**
 * The prime entry has no rangeColumn, so a prime run can add or renew options but does not delete
 * one that its list leaves out.
 */
export const surveyOptions = copied(surveyOptionTable, 'v1/surveyoptions', { prime: { stubs: 'surveyOptions' } });

export const planCategories = copied(planCategoryTable, 'v1/plancategories', {
  // The web service spells it with a zero.
  renamed: { v02MaxZone: 'vO2MaxZone' },
});

/**
 * Plans are not copied field for field: toPlan makes the row from the model. The fields under
 * unlike must still be declared, for the shape to know the nested lists and the second date that
 * come with a plan.
 */
export const plans = copied(planTable, 'v2/plans', {
  unlike: { number: 'totalDuration?', date: 'lastUpdate?', records: 'weeks? workouts? planActivities?' },
  renamed: { planCategoryId: 'categoryId' },
  map: toPlan,
});

// The member's own rows.

export const classifications = copied(classificationTable, 'v1/classifications', {
  unlike: { records: 'surveyOptions?' },
});
/**
 * Of the two rungmark tables, only this one can take its stubs from the prime response. The
 * history has a resource of its own below the same path.
 */
export const cyclingRungmarks = copied(cyclingRungmarkTable, 'v1/cyclingrungmarks', {
  prime: { stubs: 'cyclingRungmarks' },
  isComputed: true,
});
export const cyclingRungmarksHistory = copied(cyclingRungmarksHistoryTable, 'v1/cyclingrungmarks/history', {
  isComputed: true,
});
export const activityProgressions = copied(activityProgressionTable, 'v1/activityprogressions');
export const fitnessThresholds = copied(fitnessThresholdTable, 'v1/fitnessthresholds');
export const memberBiometrics = copied(memberBiometricTable, 'v1/memberbiometrics');
export const customPlanPhases = copied(customPlanPhaseTable, 'v1/customplanphases');

/**
 * The field externalId is read as a text that may be missing, in place of what its column would
 * suggest.
 */
export const externalWorkoutSyncRecords = copied(externalWorkoutSyncRecordTable, 'v2/externalworkoutsyncrecords', {
  unlike: { text: 'externalId?' },
});

/** The rows name no member: the table is emptied when another one signs in. */
export const symptomTracking = copied(symptomTrackingTable, 'v1/symptomtracking');

/**
 * Local rows are chosen by the activity they belong to. A metric that is left out here is unknown
 * to the manifest, so a missing stub cannot delete it.
 */
export const activityMetrics = copied(activityMetricTable, 'v1/activitymetrics', {
  prime: { stubs: 'activityMetrics' },
  // A metric belongs to the owner of its activity, and stays with one that the web service has lost.
  async getLocalEntities({ table, member }, _stubs, ids) {
    // The activities of all members are needed, because a metric of somebody else's activity can
    // only be told by finding that activity and its owner.
    const activities = await table(activityTable).readEverybodys({}, ['id', 'memberId', 'isSynchronized']);
    // Only an explicit false marks an activity as unsent. A missing flag counts as synchronised.
    const isShared = ({ memberId, isSynchronized }: (typeof activities)[number]) =>
      memberId === member.id && isSynchronized !== false;
    // The set holds the activities to leave out, not those to keep, so that a metric whose
    // activity is not stored still passes. Say activity 1 is the member's and synchronised, 2 is
    // unsent and 3 is another member's: the set is 2 and 3. Metrics of 1 and of an absent 9 are
    // kept, and those of 2 and 3 are not.
    const foreign = new Set(activities.filter((activity) => !isShared(activity)).map(({ id }) => id));
    // Without ids the table's metrics are read without a filter; PrimeSyncCommand passes the ids
    // that it wants compared. The column activityId is read for the filter below.
    const metrics = await table(activityMetricTable).read(ids && { id: ids }, ['id', 'updated', 'activityId']);
    return metrics.filter(({ activityId }) => !foreign.has(activityId));
  },
});
