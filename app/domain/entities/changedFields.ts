import { changedValues, withWholeGroups } from '@app/core/tools/sameValues';

/**
 * What differs from any of the versions before: the one that the rider found, and the unconfirmed ones that earlier
 * attempts have sent, since each may have been stored although its answer was lost. An estimate's value means nothing
 * without its type, so the two go together.
 */
export function changedFields<Row extends object>(after: Row, ...before: readonly Row[]): Partial<Row> {
  const types = Object.keys(after).filter((field) => field.endsWith('EstimateType'));
  const estimates = types.map((type) => [type, type.replace(/Type$/, 'Value')] as (keyof Row)[]);
  return withWholeGroups(changedValues(after, ...before), after, ...estimates);
}
