// What is invented for the sample rider can be told from what riders have done, whichever device brings it back.

import { randomUUID } from 'node:crypto';
import type { Store } from './Store';

const MARK = 'a5ea5011-';
const PREFIX_LENGTH = 'a5ea5011-0000-0000-'.length;
const MINUTE = 60_000;

/** The same for all copies of the data. */
const prefixOf = ({ history: { origin } }: Store) => `${MARK}${origin.slice(0, 4)}-${origin.slice(4, 8)}-`;

export const inventedId = (data: Store): string => prefixOf(data) + randomUUID().slice(PREFIX_LENGTH);

/** What belongs to something invented is invented too. */
export const idFor = (ownerId: string, id: string): string =>
  ownerId.startsWith(MARK) ? ownerId.slice(0, PREFIX_LENGTH) + id.slice(PREFIX_LENGTH) : id;

export const isInventedElsewhere = (data: Store, id: unknown): boolean =>
  typeof id === 'string' && id.startsWith(MARK) && !id.startsWith(prefixOf(data));

/** Measurements have numbers as ids, which new data replaces. But hardly any real one is of a full minute. */
export const inventedTime = (instant: number): string => new Date(Math.ceil(instant / MINUTE) * MINUTE).toISOString();
export const isInventedTime = (time: string | null | undefined): boolean => !!time && Date.parse(time) % MINUTE === 0;
