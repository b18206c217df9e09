import { tStr } from '@app/core/translation/tStr';

/** What a screen reader calls a layer: the title that its content was given. */
export function layerLabel(props: object, otherwise = tStr('Details')): string {
  const { title } = props as { title?: unknown };
  return typeof title === 'string' && title ? title : otherwise;
}
