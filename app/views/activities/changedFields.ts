const ESTIMATE = ['stressEstimateType', 'stressEstimateValue'];

/** What the rider has changed in a form. An estimate's value means nothing without its type, so the two go together. */
export function changedFields<Edits extends object>(before: Edits, after: Edits): Partial<Edits> {
  const changed = Object.keys(after).filter((field) => before[field as keyof Edits] !== after[field as keyof Edits]);
  const isEstimated = changed.some((field) => ESTIMATE.includes(field));
  const isSent = (field: string) => changed.includes(field) || (isEstimated && ESTIMATE.includes(field));
  return Object.fromEntries(Object.entries(after).filter(([field]) => isSent(field))) as Partial<Edits>;
}
