// What is invented for the sample rider can be told from what riders have done, whichever device brings it back.

import { randomUUID } from 'node:crypto';

const MARK = 'a5ea5011-';
const MINUTE = 60_000;

export const inventedId = (): string => MARK + randomUUID().slice(MARK.length);

/** What belongs to something invented is invented too. */
export const idFor = (ownerId: string, id: string): string =>
  ownerId.startsWith(MARK) ? MARK + id.slice(MARK.length) : id;

export const isInventedId = (id: unknown): boolean => typeof id === 'string' && id.startsWith(MARK);

/** Measurements have numbers as ids, which new data replaces. But hardly any real one is of a full minute. */
export const inventedTime = (instant: number): string => new Date(Math.ceil(instant / MINUTE) * MINUTE).toISOString();
export const isInventedTime = (time: string | null | undefined): boolean => !!time && Date.parse(time) % MINUTE === 0;
