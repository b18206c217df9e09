/**
 * What differs from any of the versions before: the one that the rider found, and what earlier attempts have sent, since
 * each may have been stored although its answer was lost. An estimate's value means nothing without its type, so the two
 * go together.
 */
export function changedFields<Row extends object>(after: Row, ...before: readonly Row[]): Partial<Row> {
  const isChanged = (field: string) =>
    before.some((row) => JSON.stringify(row[field as keyof Row]) !== JSON.stringify(after[field as keyof Row]));
  const twinOf = (field: string) =>
    field.replace(/Estimate(Type|Value)$/, (_, end) => `Estimate${end === 'Type' ? 'Value' : 'Type'}`);
  const changed = Object.entries(after).filter(([field]) => isChanged(field) || isChanged(twinOf(field)));
  return Object.fromEntries(changed) as Partial<Row>;
}
