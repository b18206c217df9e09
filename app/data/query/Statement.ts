import type { SqlValue } from '../connection/IDbConnection';

export interface Statement {
  readonly text: string;
  readonly params: SqlValue[];
}

/**
 * Names come from the table definitions only. They stand in brackets, because SQLite would take a misspelt name in
 * double quotes for a text.
 */
export function quoted(name: string): string {
  return `[${name}]`;
}

/** A list is passed as one parameter, however long it is: `IN ${listOf}` with `listParameter(values)`. */
export const listOf = '(SELECT value FROM json_each(?))';

export function listParameter(values: readonly SqlValue[]): string {
  return `[${values.map((value) => (typeof value === 'bigint' ? value : JSON.stringify(value))).join(',')}]`;
}

/** A template tag for a statement or a piece of one. A value becomes a bound parameter; a piece is spliced in. */
export function sql(texts: TemplateStringsArray, ...values: readonly (string | number | Statement)[]): Statement {
  const pieces = values.map((value) => (typeof value === 'object' ? value : { text: '?', params: [value] }));
  return {
    text: texts.map((text, index) => text + (pieces[index]?.text ?? '')).join(''),
    params: pieces.flatMap(({ params }) => params),
  };
}

/** Leaves out the pieces that are not given. */
export function joinSql(separator: string, pieces: readonly (Statement | false | undefined)[]): Statement {
  const given = pieces.filter((piece) => !!piece);
  return { text: given.map(({ text }) => text).join(separator), params: given.flatMap(({ params }) => params) };
}

/** The condition that the term of at least one value is true. Without values there is no condition. */
export function anyOf<Value>(values: readonly Value[], term: (value: Value) => Statement): Statement | undefined {
  return values.length > 0 ? sql`(${joinSql(' OR ', values.map(term))})` : undefined;
}
