import type { SqlValue } from '../connection/IDbConnection';

export interface Statement {
  readonly text: string;
  readonly params: SqlValue[];
}

/** Names come from the table definitions only. Brackets, since a misspelt name in double quotes would pass for a text. */
export function quoted(name: string): string {
  return `[${name}]`;
}

/** A list travels as one parameter, however long it is: `IN ${listOf}` with `listParameter(values)`. */
export const listOf = '(SELECT value FROM json_each(?))';

export function listParameter(values: readonly SqlValue[]): string {
  return `[${values.map((value) => (typeof value === 'bigint' ? value : JSON.stringify(value))).join(',')}]`;
}
