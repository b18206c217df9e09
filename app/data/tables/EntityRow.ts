/** One row's values under their property names. */
export type EntityRow = Record<string, unknown>;

/** What a repository writes of it: the row that an entity tells, or the record itself. */
export function rowOf(entity: object): EntityRow {
  return 'toJS' in entity ? (entity as { toJS(): EntityRow }).toJS() : (entity as EntityRow);
}
