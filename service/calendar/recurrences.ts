import { RecurType } from '@app/core/enumerations';
import { randomUUID } from 'node:crypto';
import { anyObject, calendarTime, DAY, integer, list, or, orNull, readOwnRow, record, textId } from '../server/input';
import type { Answer, Resource, ServiceRequest } from '../server/Resource';
import { memberTable, type Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';

const readRecurrence = record({
  id: textId,
  created: calendarTime,
  startDate: calendarTime,
  endDate: orNull(calendarTime),
  occurrences: orNull(integer(0, 10_000)),
  recurType: integer(0, RecurType.CustomMonthly),
  recurEvery: integer(0, 1000),
  weekDays: or(integer(0, 127), 0),
  excludedIndices: or(list(integer(), 10_000), []),
  templateType: integer(0, 1),
  dataTemplate: or(anyObject(100_000), {}),
  modifierId: orNull(integer()),
});

/** Devices work out the occurrences themselves. */
type Recurrence = ReturnType<typeof readRecurrence> & { readonly updated: string };

export const recurrencesOf = memberTable<Recurrence>('CalendarRecurrence');

const toModel = (recurrence: Recurrence, { memberId }: Owner) => ({ ...recurrence, memberId, creatorId: memberId });

function save(request: ServiceRequest, recurrence: Unstamped<Recurrence>): Answer {
  return { body: inAskedCase(request, toModel(storeRow(recurrencesOf(request), recurrence), request)) };
}

export const recurrenceResources: readonly Resource[] = [
  {
    ...synchronised('v2/calendarrecurrences', recurrencesOf, { toModel }),
    post: (request) => save(request, readOwnRow(request, readRecurrence)),
  },
  {
    // The occurrences before the changed one stay as they were, in a series that ends on the day before it.
    path: 'v2/calendarrecurrences/thisandfuture',
    put: (request) => {
      const changed = readOwnRow(request, readRecurrence);
      const from = or(calendarTime, changed.startDate)(request.query.get('originalDate'), 'originalDate');
      const before = recurrencesOf(request).get(changed.id);
      if (!before || from <= before.startDate) return save(request, changed);
      save(request, { ...before, endDate: new Date(Date.parse(from) - DAY).toISOString(), occurrences: null });
      return save(request, { ...changed, id: randomUUID() });
    },
  },
];
