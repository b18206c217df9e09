import { takeRideBack } from './activities/returnedRide';
import { annotationsOf, readAnnotation } from './calendar/annotations';
import { readRecurrence, recurrencesOf } from './calendar/recurrences';
import { readTrackedDay, trackedDaysOf } from './calendar/symptomTracking';
import { LAST_DECAY } from './levels/levels';
import { updateLevels } from './levels/updateLevels';
import { updatePlanPhases } from './plans/planRows';
import { takePlanBack } from './plans/returnedPlan';
import { removeSampleSeason, takesInvented } from './sample/sampleSeason';
import {
  anyValue,
  flag,
  integer,
  isObject,
  list,
  orNull,
  type Reader,
  record,
  stamp,
  text,
  textId,
} from './server/input';
import { type Answer, found, Refusal, type Resource, type ServiceRequest } from './server/Resource';
import { readSetting, settingsOf } from './settings/settings';
import { isInventedElsewhere, isInventedTime } from './store/invented';
import type { Owner } from './store/Store';
import type { Table } from './store/Table';
import { nextId, type Row } from './synchronisation/rows';
import { activitiesOf } from './tables/Activity';
import { biometricsOf, readBiometric, readThreshold, thresholdsOf } from './tables/measurements';
import { plannedActivitiesOf, readPlannedActivity } from './tables/PlannedActivity';
import { readSurveyResponse, surveyResponsesOf } from './tables/Survey';
import { favoritesOf } from './workouts/workoutFavorites';

type TakeBack = (request: ServiceRequest, row: unknown) => void;

/** So many does a device send. Each may cost a look through the whole table. */
const ROWS_AT_ONCE = 100;

const readStamp = record({ updated: stamp });
const readId = record({ id: textId });
const readIdentity = record({ id: anyValue(100), updated: orNull(text()) });
const readMark = record({ mark: text() });

/** Of several copies, the one that changed last is kept. What was deleted here stays deleted. */
function rowsOf<Fields extends Pick<Row, 'id'>>(
  tableOf: (owner: Owner) => Table<Fields & Row>,
  read: Reader<Fields>,
): TakeBack {
  return (request, value) => {
    const row = { ...read(value), ...readStamp(value) };
    const table = tableOf(request);
    const stored = table.get(row.id);
    if (stored ? stored.updated < row.updated : !table.wasDeleted(row.id)) table.set(row.id, row);
  };
}

/** New data gives them other ids, so a measurement is known by its value and time. */
function measurementsOf<Fields extends object>(
  tableOf: (
    owner: Owner,
  ) => Table<Fields & { readonly id: number; readonly memberId: number; readonly updated: string }>,
  read: Reader<Fields>,
): TakeBack {
  return (request, value) => {
    const { memberId, data } = request;
    const measurement = { ...read(value), ...readStamp(value) };
    const table = tableOf(request);
    const isKnown = table.all().some((row) => isAlike(row, measurement));
    if (!isKnown) {
      const id = nextId(data);
      table.set(id, { ...measurement, id, memberId });
    }
  };
}

const isAlike = (row: object, measurement: object) =>
  Object.entries(measurement).every(([key, value]) => row[key as keyof typeof row] === value);

const takeAnnotationBack = rowsOf(annotationsOf, readAnnotation);

/** By the name of the device's table. */
const TABLES = new Map<string, TakeBack>([
  ['CalendarRecurrence', rowsOf(recurrencesOf, readRecurrence)],
  ['FitnessThreshold', measurementsOf(thresholdsOf, readThreshold)],
  ['MemberBiometric', measurementsOf(biometricsOf, readBiometric)],
  ['MemberSetting', rowsOf(settingsOf, readSetting)],
  ['PlannedActivity', rowsOf(plannedActivitiesOf, readPlannedActivity)],
  ['SurveyResponse', rowsOf(surveyResponsesOf, readSurveyResponse)],
  ['SymptomTracking', rowsOf(trackedDaysOf, readTrackedDay)],
  ['WorkoutFavorite', rowsOf(favoritesOf, record({ id: integer(), value: flag }))],
  ['WorkoutRecord', takeRideBack],
  // Runs, swims and the like came from other services, and only those can send them again.
  ['Activity', (request, row) => void found(activitiesOf(request).get(readId(row).id), 'activity')],
  [
    'Annotation',
    (request, row) => {
      takeAnnotationBack(request, row);
      const stored = annotationsOf(request).get(readAnnotation(row).id);
      if (stored) takePlanBack(request, stored);
    },
  ],
]);

const readReturned = record({ table: text(), rows: list(anyValue(Infinity), ROWS_AT_ONCE) });

function isInvented({ data }: Owner, row: unknown): boolean {
  const { id, updated } = readIdentity(row);
  return typeof id === 'number' ? isInventedTime(updated) : isInventedElsewhere(data, id);
}

/** One row that cannot be read holds up no other. The device learns which, and keeps it. */
function takeBack(request: ServiceRequest): Answer {
  const { table, rows } = readReturned(request.body);
  const take = found(TABLES.get(table), 'table');
  const refused: unknown[] = [];
  const keepsInvented = takesInvented(request);
  const { history } = request.data;
  const before = history.mark;
  for (const row of rows) {
    try {
      if (keepsInvented || !isInvented(request, row)) take(request, row);
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      refused.push(isObject(row) ? (row.id ?? row.Id) : null);
    }
  }
  // A device that is interrupted sends the same rows again.
  if (history.mark !== before) {
    updatePlanPhases(request);
    const decayedUntil = settingsOf(request).get(LAST_DECAY)?.value;
    updateLevels(request, typeof decayedUntil === 'string' ? decayedUntil : '');
  }
  return { body: { refused } };
}

/**
 * A device that meets another run of the service asks whether its data still holds all that the device has seen. If it
 * doesn't, the file is new or a backup: the device then deletes nothing, and sends back what it has.
 */
export const returnedRowResources: readonly Resource[] = [
  {
    path: 'v1/knowndata',
    post: (request) => {
      const { mark } = readMark(request.body);
      const isKnown = request.data.history.includes(mark);
      if (!isKnown) removeSampleSeason(request, mark);
      return { body: { isKnown } };
    },
  },
  { path: 'v1/returnedrows', takesFiles: true, put: takeBack },
];
