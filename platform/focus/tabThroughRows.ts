/** A row of which less than this shows is not yet in sight. */
const PEEK = 20;

/**
 * Leads the Tab key through a long list. From outside it reaches the first row in sight, not one that lies ready above,
 * and from there one row after another, for as long as there are rows. Shift and Tab lead back the same way and out of
 * the list, since an endless list would otherwise never let the keyboard go. `follow` takes a place in the column, and
 * returns a function that tells where the row that was there is now. Returns a function that ends this.
 */
export function tabThroughRows(list: unknown, column: unknown, follow: (top: number) => () => number): () => void {
  const view = list as HTMLElement;
  const rows = (column as HTMLElement).children as HTMLCollectionOf<HTMLElement>;
  /** Where the row is through which the keyboard came in. */
  let entry = () => 0;
  const press = (event: KeyboardEvent) => {
    if (event.key !== 'Tab') return;
    const { top, bottom } = view.getBoundingClientRect();
    const hidden = [...rows].filter((row) => {
      const place = row.getBoundingClientRect();
      return place.bottom < top + PEEK || place.top > bottom - PEEK;
    });
    // A rider who has scrolled on with the wheel goes on from what shows now.
    if (hidden.some((row) => row.contains(document.activeElement))) view.focus({ preventScroll: true });
    const current = [...rows].find((row) => row.contains(document.activeElement));
    if (current && !event.shiftKey) return;
    const shown = [...rows].filter((row) => !hidden.includes(row));
    if (!current) entry = follow(Math.min(...shown.map((row) => row.offsetTop)));
    const isBefore = (row: HTMLElement) => !!current && row.offsetTop < Math.min(current.offsetTop, entry());
    const skipped = current ? [...rows].filter(isBefore) : hidden;
    for (const row of skipped) row.inert = true;
    // The browser moves the focus right after this event.
    setTimeout(() => skipped.forEach((row) => (row.inert = false)));
  };
  document.addEventListener('keydown', press, { capture: true });
  return () => document.removeEventListener('keydown', press, { capture: true });
}
