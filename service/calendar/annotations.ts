/*
 * Reads, stores and serves a member's calendar annotations. A PUT passes the body through the
 * field readers, stores the row and answers with its model, in which the seconds of the table have
 * become time spans. A DELETE first settles which ids its query means, then removes them from the
 * same table.
 */
import { AnnotationTypes } from '@app/core/enumerations';
import type { DbAnnotation } from '@app/data/tables/calendarTables';
import {
  anyValue,
  calendarTime,
  integer,
  integerText,
  list,
  or,
  orNull,
  type Reader,
  type ReadersOf,
  readEditedRow,
  record,
  refuse,
  seconds,
  text,
  textId,
} from '../server/input';
import { NO_CONTENT, type Resource, type ServiceRequest } from '../server/Resource';
import { type Owner, tablePerMember } from '../store/Store';
import { storeRow, toOptionalTimeSpan, toTimeSpan } from '../synchronisation/rows';
import { inAskedCase, synchronised } from '../synchronisation/synchronised';

/** Devices parse a text as JSON, so one that is none would fail their every synchronisation. */
const readData: Reader<unknown> = (value, name) => {
  try {
    // JSON.parse throws on an empty text, so that one is let through untried. The parsed result is
    // dropped: anyValue gets the text as it came.
    if (typeof value === 'string' && value) JSON.parse(value);
  } catch {
    refuse(name, 'a value or its JSON text');
  }
  return anyValue(100_000)(value, name);
};

export const readAnnotation = record({
  id: textId,
  created: calendarTime,
  /** The first day at midnight UTC. */
  date: calendarTime,
  duration: seconds(3660),
  timeOfDay: orNull(seconds(1)),
  typeId: or(integer(1, AnnotationTypes.PlanWeek), AnnotationTypes.Note),
  colorId: or(integer(), 1),
  title: or(text(500), ''),
  text: orNull(text(20_000)),
  plannedActivityGroupId: orNull(textId),
  data: readData,
} satisfies ReadersOf<DbAnnotation>);

export type Annotation = ReturnType<typeof readAnnotation> & { readonly updated: string };

export const annotationsOf = tablePerMember<Annotation>('Annotation');

function toModel(annotation: Annotation, { memberId }: Owner) {
  const { duration, timeOfDay } = annotation;
  return { ...annotation, memberId, duration: toTimeSpan(duration), timeOfDay: toOptionalTimeSpan(timeOfDay) };
}

/** A request names annotations by `ids`, or all those of one type in a group. */
function namedIds(request: ServiceRequest): string[] {
  const { query } = request;
  // With `ids`, the group and type are not even read: `ids=a,b` gives the two ids a and b.
  if (query.has('ids')) return list(textId, 1000)(query.get('ids')!.split(','), 'ids');
  const group = textId(query.get('groupId'), 'groupId');
  const type = integerText(query.get('typeId'), 'typeId');
  return annotationsOf(request)
    .all()
    .filter(({ plannedActivityGroupId, typeId }) => plannedActivityGroupId === group && typeId === type)
    .map(({ id }) => id);
}

/**
 * The spread comes first, so the put and delete below replace any that synchronised supplies.
 */
export const annotations: Resource = {
  ...synchronised('v4/annotations', annotationsOf, { toModel }),
  put: (request) => {
    const rows = annotationsOf(request);
    const stored = storeRow(rows, readEditedRow(request, readAnnotation, rows));
    // Built from the stored row, not from the body, so that the answer carries its updated stamp.
    return { body: inAskedCase(request, toModel(stored, request)) };
  },
  delete: (request) => {
    for (const id of namedIds(request)) annotationsOf(request).delete(id);
    return NO_CONTENT;
  },
};
