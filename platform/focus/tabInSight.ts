/** A row of which less than this shows is not yet in sight. */
const PEEK = 20;

/**
 * Makes the Tab key skip the rows of a long list that are out of sight, so that the keyboard does not have to pass
 * through all of them. The screen reader still reaches every row. Returns a function that ends this.
 */
export function tabInSight(list: unknown, column: unknown): () => void {
  const view = list as HTMLElement;
  const rows = (column as HTMLElement).children;
  const press = (event: KeyboardEvent) => {
    if (event.key !== 'Tab') return;
    const { top, bottom } = view.getBoundingClientRect();
    const hidden = ([...rows] as HTMLElement[]).filter((row) => {
      const place = row.getBoundingClientRect();
      return place.bottom < top + PEEK || place.top > bottom - PEEK;
    });
    if (hidden.some((row) => row.contains(document.activeElement))) view.focus({ preventScroll: true });
    for (const row of hidden) row.inert = true;
    // The browser moves the focus right after this event.
    setTimeout(() => hidden.forEach((row) => (row.inert = false)));
  };
  document.addEventListener('keydown', press, { capture: true });
  return () => document.removeEventListener('keydown', press, { capture: true });
}
