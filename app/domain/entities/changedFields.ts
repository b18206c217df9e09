/** What has changed. An estimate's value means nothing without its type, so the two go together. */
export function changedFields<Row extends object>(before: Row, after: Row): Partial<Row> {
  const isChanged = (field: string) =>
    JSON.stringify(before[field as keyof Row]) !== JSON.stringify(after[field as keyof Row]);
  const twinOf = (field: string) =>
    field.replace(/Estimate(Type|Value)$/, (_, end) => `Estimate${end === 'Type' ? 'Value' : 'Type'}`);
  const changed = Object.entries(after).filter(([field]) => isChanged(field) || isChanged(twinOf(field)));
  return Object.fromEntries(changed) as Partial<Row>;
}
