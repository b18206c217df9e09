import { tStr } from '@app/core/translation/tStr';

export interface TextEdit {
  readonly before: string;
  readonly after: string;
  /** The characters are not shown, and not said either. */
  readonly isSecure: boolean;
}

/** The text to announce after an edit; empty for none. Only iOS needs the typed and deleted characters announced. */
export function describeEdit({ before, after, isSecure }: TextEdit, isIOS: boolean): string {
  const emptied = after === '' ? tStr('field empty') : '';
  if (!isIOS) return emptied;
  const change = after.length - before.length;
  if (isSecure) {
    if (change < 0) return tStr(emptied ? 'bullet deleted. field empty' : 'bullet deleted');
    return change === 1 ? tStr('bullet') : '';
  }
  const deleted = `${tStr('deleted')}"${before.slice(-1)}"`;
  if (emptied) return deleted + tStr('. field empty');
  if (change === -1) return deleted;
  return change === 1 ? after.slice(-1) : '';
}
