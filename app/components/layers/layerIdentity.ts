import { tStr } from '@app/core/translation/tStr';

const keys = new WeakMap<object, number>();
let last = 0;

/** A React key for an object without an id, so that a different object in the same place is mounted afresh. */
export function keyOf(object: object): number {
  const key = keys.get(object) ?? (last += 1);
  keys.set(object, key);
  return key;
}

/** The id of the title inside a layer that shows this content. */
export const titleIdOf = (content: object): string => `title-${keyOf(content)}`;

/**
 * What a screen reader calls a layer that shows no title: the `title` among the props of its content, if there is one.
 */
export function layerLabel(props: object, otherwise = tStr('Details')): string {
  const { title } = props as { title?: unknown };
  return typeof title === 'string' && title ? title : otherwise;
}
