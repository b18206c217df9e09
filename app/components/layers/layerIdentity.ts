import { tStr } from '@app/core/translation/tStr';

const keys = new WeakMap<object, number>();
let last = 0;

/** A rendering key for what has only its identity: something new in the same place starts afresh. */
export function keyOf(object: object): number {
  const key = keys.get(object) ?? (last += 1);
  keys.set(object, key);
  return key;
}

/** What a screen reader calls a layer: the title that its content was given. */
export function layerLabel(props: object, otherwise = tStr('Details')): string {
  const { title } = props as { title?: unknown };
  return typeof title === 'string' && title ? title : otherwise;
}
