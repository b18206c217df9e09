/*
 * Keeps the symptoms that a member tracks per day in a table of their own, synchronised like other
 * rows. A `put` checks the body with `readTrackedDay`, stores it and answers with the stored row.
 */
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { symptomTrackingTable } from '@app/data/tables/surveyTables';
import { calendarTime, integer, list, or, orNull, type ReadersOf, record, text } from '../server/input';
import type { Resource } from '../server/Resource';
import { tablePerMember } from '../store/Store';
import { storeRow } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';

/**
 * A day may come without symptoms, which are then stored as an empty list.
 */
export const readTrackedDay = record({
  /** Devices take the time in milliseconds. */
  id: integer(0, Number.MAX_SAFE_INTEGER),
  date: calendarTime,
  periodFlowId: orNull(integer()),
  symptoms: or(
    list(record({ id: integer(), category: text(), subcategory: or(text(), ''), description: or(text(), '') }), 200),
    [],
  ),
} satisfies ReadersOf<RowOf<typeof symptomTrackingTable>>);

export const trackedDaysOf = tablePerMember<ReturnType<typeof readTrackedDay> & { readonly updated: string }>(
  'SymptomTracking',
);

export const symptomTracking: Resource = {
  ...synchronised('v1/symptomtracking', trackedDaysOf),
  // Follows the spread so that this handler is the one that counts.
  put: (request) => ({ body: storeRow(trackedDaysOf(request), readTrackedDay(request.body)) }),
};
