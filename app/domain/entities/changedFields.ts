/** What has changed. An estimate's value means nothing without its type, so the two go together. */
export function changedFields<Row extends object>(before: Row, after: Row): Partial<Row> {
  const isChanged = (field: string) =>
    JSON.stringify(before[field as keyof Row]) !== JSON.stringify(after[field as keyof Row]);
  const twinOf = (field: string) =>
    field.replace(/Estimate(Type|Value)$/, (_, end) => `Estimate${end === 'Type' ? 'Value' : 'Type'}`);
  const changed = Object.entries(after).filter(([field]) => isChanged(field) || isChanged(twinOf(field)));
  return Object.fromEntries(changed) as Partial<Row>;
}

/**
 * What differs from any of the versions: the one that the rider found, and what earlier attempts have sent. Each of those
 * may have been stored although its answer was lost.
 */
export function changedSince<Row extends object>(versions: readonly Row[], after: Row): Partial<Row> {
  return Object.assign({}, ...versions.map((before) => changedFields(before, after)));
}
