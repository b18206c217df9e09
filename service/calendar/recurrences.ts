import { idsOfSeriesFrom, occurrenceId, occurrencesOf, positionsLeft } from '@app/core/dates/recurrence';
import { parseDay } from '@app/core/dates/StoredDay';
import { RecurrenceTemplateType, RecurType } from '@app/core/enumerations';
import type { DbCalendarRecurrence } from '@app/data/tables/calendarTables';
import moment from 'moment';
import { randomUUID } from 'node:crypto';
import {
  anyObject,
  calendarTime,
  DAY,
  integer,
  isObject,
  list,
  number,
  or,
  orNull,
  type ReadersOf,
  readOwnRow,
  record,
  text,
  textId,
} from '../server/input';
import { type Answer, Refusal, type Resource, type ServiceRequest } from '../server/Resource';
import { type Owner, tablePerMember } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';
import { type PlannedActivity, readPlannedActivity } from '../tables/PlannedActivity';
import { dayOf } from './days';

export const readRecurrence = record({
  id: textId,
  created: calendarTime,
  startDate: calendarTime,
  endDate: orNull(calendarTime),
  occurrences: orNull(integer(0, 10_000)),
  recurType: integer(0, RecurType.CustomMonthly),
  recurEvery: integer(1, 1000),
  weekDays: or(integer(0, 127), 0),
  excludedIndices: or(list(integer(), 10_000), []),
  templateType: integer(0, 1),
  dataTemplate: or(anyObject(100_000), {}),
  modifierId: orNull(integer()),
} satisfies ReadersOf<DbCalendarRecurrence>);

export type Recurrence = ReturnType<typeof readRecurrence> & { readonly updated: string };

export const recurrencesOf = tablePerMember<Recurrence>('CalendarRecurrence');

export const toModel = (recurrence: Recurrence, { memberId }: Owner) => ({
  ...recurrence,
  memberId,
  creatorId: memberId,
});

const readTemplate = record({ duration: or(number(0, 31 * 86_400), 0), timeOfDay: orNull(text()) });

/** The planned activities that the series stand for between two days, each with the series that it would leave. */
export function occurrencesBetween(owner: Owner, first: string, last: string) {
  return recurrencesOf(owner)
    .all()
    .flatMap((series) => {
      const template = templateOf(series);
      if (!template) return [];
      return occurrencesOf(ruleOf(series))
        .map(({ index, date }) => ({
          activity: { ...template, id: occurrenceId(series.id, index), date: dayOf(date) },
          rest: { ...series, excludedIndices: [...series.excludedIndices, index] },
        }))
        .filter(({ activity }) => activity.date >= first && activity.date <= last);
    });
}

const ruleOf = ({ startDate, endDate, ...series }: Unstamped<Recurrence>) => ({
  ...series,
  startDate: parseDay(startDate),
  endDate: endDate ? parseDay(endDate) : null,
});

/** Null for a template that is no planned activity: templates are kept as they were sent, unchecked. */
function templateOf({ id, created, templateType, dataTemplate }: Recurrence): Unstamped<PlannedActivity> | null {
  if (templateType !== RecurrenceTemplateType.PlannedActivity || !isObject(dataTemplate)) return null;
  try {
    const { duration, timeOfDay } = readTemplate(dataTemplate);
    const unlike = { id, created, date: created, duration: null, timeOfDay: null, actualDuration: null };
    const fields = readPlannedActivity({ ...dataTemplate, ...unlike });
    const start = timeOfDay ? Math.round(moment.duration(timeOfDay).asSeconds()) : null;
    return { ...fields, workoutId: fields.workoutId || null, duration: Math.round(duration), timeOfDay: start };
  } catch (failure) {
    if (failure instanceof Refusal) return null;
    throw failure;
  }
}

/**
 * A device that does not know yet that a series has ended earlier sends its old end, so the stored end stays. When the
 * rider corrects a form and sends it again, `created` is new, and the series may get any end.
 */
function withStoredEnd(request: ServiceRequest, sent: Unstamped<Recurrence>): Unstamped<Recurrence> {
  const known = recurrencesOf(request).get(sent.id);
  if (!known?.endDate || known.created !== sent.created) return sent;
  const { endDate, occurrences } = known;
  return sent.endDate && sent.endDate <= endDate ? sent : { ...sent, endDate, occurrences };
}

/**
 * A device that has not heard yet that an activity was made to repeat goes on changing the single one, which then stands
 * for the first occurrence.
 */
export function replaceFirstOccurrence(owner: Owner, { id }: Pick<PlannedActivity, 'id'>): void {
  const [seriesId, olderId] = idsOfSeriesFrom(id);
  const series = recurrencesOf(owner).get(seriesId) ?? recurrencesOf(owner).get(olderId);
  if (!series) return;
  const excludedIndices = [...new Set([0, ...series.excludedIndices])];
  storeRow<Unstamped<Recurrence>>(recurrencesOf(owner), { ...series, excludedIndices });
}

/**
 * An occurrence never returns to its series, so a device that has not heard of an exclusion yet cannot undo it. But with
 * a new rhythm, the positions stand for other days.
 */
function save(request: ServiceRequest, recurrence: Unstamped<Recurrence>): Recurrence {
  const known = recurrencesOf(request).get(recurrence.id);
  const left = known ? positionsLeft(ruleOf(known), ruleOf(recurrence)) : [];
  const excludedIndices = [...new Set([...left, ...recurrence.excludedIndices])];
  return storeRow<Unstamped<Recurrence>>(recurrencesOf(request), { ...recurrence, excludedIndices });
}

/** Saves the series that the request holds. */
export const saveSeries = (request: ServiceRequest) =>
  save(request, withStoredEnd(request, readOwnRow(request, readRecurrence)));

const answerWith = (request: ServiceRequest, stored: Recurrence): Answer => ({
  body: inAskedCase(request, toModel(stored, request)),
});

export const recurrenceResources: readonly Resource[] = [
  {
    ...synchronised('v2/calendarrecurrences', recurrencesOf, { toModel }),
    post: (request) => answerWith(request, saveSeries(request)),
  },
  {
    // The occurrences before the changed one stay as they were, in a series that ends on the day before it.
    path: 'v2/calendarrecurrences/thisandfuture',
    put: (request) => {
      const changed = readOwnRow(request, readRecurrence);
      const from = or(calendarTime, changed.startDate)(request.query.get('originalDate'), 'originalDate');
      const before = recurrencesOf(request).get(changed.id);
      if (!before || from <= before.startDate) return answerWith(request, save(request, changed));
      save(request, { ...before, endDate: new Date(Date.parse(from) - DAY).toISOString(), occurrences: null });
      return answerWith(request, save(request, { ...changed, id: randomUUID() }));
    },
  },
];
