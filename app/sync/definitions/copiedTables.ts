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
import { type FieldsByKind, ModelShape } from '../commands/ModelShape';
import { resourceAt } from './sources';

function copied(
  table: DatabaseTable<StoredRow>,
  path: string,
  fields: FieldsByKind,
  more: Partial<Definition> = {},
): Definition {
  const shape = new ModelShape({ ...fields, date: `updated? ${fields.date ?? ''}` });
  return { table, shape, endpoint: resourceAt(path), ...more };
}

// Catalogues, which all members of a device share.

export const antManufacturers = copied(antManufacturerTable, 'v1/antmanufacturers', { number: 'id', text: 'name' });
export const annotationTypes = copied(annotationTypeTable, 'v1/annotationtypes', { number: 'id', text: 'name' });
export const dynamicContents = copied(dynamicContentTable, 'v1/dynamiccontent', { number: 'id', text: 'content' });
export const genders = copied(genderTable, 'v1/genders', { number: 'id', text: 'name' });
export const workoutProfiles = copied(workoutProfileTable, 'v1/workoutprofiles', { number: 'id', text: 'name' });

export const annotationColors = copied(annotationColorTable, 'v1/annotationcolors', {
  number: 'id annotationTypeId',
  text: 'darkHex lightHex display',
});

export const deviceDetails = copied(deviceDetailTable, 'v1/devicedetails', {
  number: 'id sensorType antManufacturerId? antModelId? bestPracticesId? pairingHelpId?',
  text: 'advertisingData? name?',
  boolean: 'supportsAnt supportsBluetooth',
});

export const trainers = copied(trainerTable, 'v1/trainers', {
  number: 'id coefficientA coefficientB coefficientC coefficientD sortOrder type parentId?',
  text: 'name description?',
});

export const progressions = copied(
  progressionTable,
  'v1/progressions',
  { number: 'id memberId', text: 'text' },
  { renamed: { memberId: 'creatorId' } },
);

export const ridegrades = copied(
  ridegradeTable,
  'v2/ridegrades',
  { number: 'id workoutId value progressionId', boolean: 'isPrimary' },
  { batchesPerSavedPublish: 20 },
);

export const surveyOptions = copied(
  surveyOptionTable,
  'v1/surveyoptions',
  { number: 'id type kind parentId? progressionVariance?', text: 'text description?' },
  { prime: { stubs: 'surveyOptions' } },
);

export const planCategories = copied(
  planCategoryTable,
  'v1/plancategories',
  {
    number: `id sortOrder duration parentId?
      enduranceZone sustainedPowerZone thresholdZone v02MaxZone highPowerZone burstPowerZone`,
    text: 'name color? description? forRidersWho? shortName?',
    boolean: 'isMasters?',
  },
  // The web service spells it with a zero.
  { renamed: { v02MaxZone: 'vO2MaxZone' } },
);

export const plans = copied(
  planTable,
  'v2/plans',
  {
    number: 'id planCategoryId sortOrder totalTss totalDuration? mastersEquivalentId?',
    text: 'name shortName description? color?',
    boolean: 'isTriathlonPlan',
    date: 'lastUpdate?',
    records: 'weeks? workouts? planActivities?',
  },
  { map: toPlan },
);

// The member's own rows.

export const classifications = copied(classificationTable, 'v1/classifications', {
  guid: 'id workoutRecordId',
  number: 'modelVersion type',
  text: 'modelName',
  boolean: 'isCutShort',
  records: 'surveyOptions?',
});

export const cyclingRungmarks = copied(
  cyclingRungmarkTable,
  'v1/cyclingrungmarks',
  { number: 'id rungmark reason previousLevel?', guid: 'workoutRecordId? plannedActivityId?', date: 'changed?' },
  { prime: { stubs: 'cyclingRungmarks' } },
);

export const cyclingRungmarksHistory = copied(cyclingRungmarksHistoryTable, 'v1/cyclingrungmarks/history', {
  number: 'id progressionId rungmark',
  guid: 'workoutRecordId?',
  boolean: 'keepScore',
  date: 'date',
});

export const activityProgressions = copied(activityProgressionTable, 'v1/activityprogressions', {
  guid: 'id',
  number: `memberId? progressionId keyLevel levelAfterActivity levelBeforeActivity delta
    fallBackProgressionId fallBackLevel difficultyRating`,
  records: 'secondaryProgressions',
});

export const fitnessThresholds = copied(fitnessThresholdTable, 'v1/fitnessthresholds', {
  number: 'id memberId? value source',
});

export const memberBiometrics = copied(memberBiometricTable, 'v1/memberbiometrics', {
  number: 'id memberId? type value?',
});

export const customPlanPhases = copied(customPlanPhaseTable, 'v1/customplanphases', {
  number: 'id memberId? type volume customPlanId planId',
  date: 'start end',
});

export const externalWorkoutSyncRecords = copied(externalWorkoutSyncRecordTable, 'v2/externalworkoutsyncrecords', {
  number: 'id providerType workoutId',
  guid: 'calendarRecurrenceId? plannedActivityId?',
  text: 'externalId?',
  boolean: 'syncSuccess',
  date: 'scheduledDate',
});

/** The rows name no member: the table is emptied when another one signs in. */
export const symptomTracking = copied(symptomTrackingTable, 'v1/symptomtracking', {
  number: 'id periodFlowId?',
  date: 'date',
  records: 'symptoms',
});

export const activityMetrics = copied(
  activityMetricTable,
  'v1/activitymetrics',
  { number: 'id type value', guid: 'activityId', text: 'parameters?' },
  {
    prime: { stubs: 'activityMetrics' },
    // A metric belongs to the owner of its activity.
    async getLocalEntities({ table, member }, _stubs, ids) {
      const activities = await table(activityTable).readEverybodys({}, ['id', 'memberId']);
      const foreign = new Set(activities.filter(({ memberId }) => memberId !== member.id).map(({ id }) => id));
      const metrics = await table(activityMetricTable).read(ids && { id: ids }, ['id', 'updated', 'activityId']);
      return metrics.filter(({ activityId }) => !foreign.has(activityId));
    },
  },
);
