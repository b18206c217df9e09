import type { StatementRequest } from '@platform/sqlite/statements';

/** Statements as they are sent to the worker. Each text is sent once, although ten thousand rows may share it. */
export interface PackedStatements {
  readonly texts: readonly string[];
  readonly requests: readonly (readonly [text: number, params: StatementRequest['params'], inTransaction: boolean])[];
}

export function packStatements(requests: readonly StatementRequest[]): PackedStatements {
  const places = new Map<string, number>();
  const placeOf = (sql: string) => {
    const place = places.get(sql) ?? places.size;
    places.set(sql, place);
    return place;
  };
  const packed = requests.map(({ sql, params, inTransaction }) => [placeOf(sql), params, inTransaction] as const);
  return { texts: [...places.keys()], requests: packed };
}

export function unpackStatements({ texts, requests }: PackedStatements): StatementRequest[] {
  return requests.map(([text, params, inTransaction]) => ({ sql: texts[text]!, params, inTransaction }));
}
