/** A row of which less than this shows is not yet in sight. */
const PEEK = 20;

/**
 * Leads the Tab key through a long list. From outside it reaches the first row in sight, not one that lies ready above,
 * and from there one row after another, for as long as there are rows. Shift and Tab lead back the same way and out of
 * the list, since an endless list would otherwise never let the keyboard go. Returns a function that ends this.
 */
export function tabThroughRows(list: unknown, column: unknown): () => void {
  const view = list as HTMLElement;
  const rows = (column as HTMLElement).children as HTMLCollectionOf<HTMLElement>;
  /** Where in the column the keyboard came in. */
  let entry = 0;
  /** The row with the focus, and where it was when this was looked at last. */
  let current: { readonly row: HTMLElement; readonly top: number } | null = null;
  /** Rows above may still get their content, which moves all that follows. */
  const follow = () => {
    if (current?.row.isConnected) entry += current.row.offsetTop - current.top;
    const row = [...rows].find((each) => each.contains(document.activeElement));
    current = row ? { row, top: row.offsetTop } : null;
  };
  const press = (event: KeyboardEvent) => {
    if (event.key !== 'Tab') return;
    follow();
    const { top, bottom } = view.getBoundingClientRect();
    const hidden = [...rows].filter((row) => {
      const place = row.getBoundingClientRect();
      return place.bottom < top + PEEK || place.top > bottom - PEEK;
    });
    // A rider who has scrolled on with the wheel goes on from what shows now.
    if (hidden.some((row) => row.contains(document.activeElement))) view.focus({ preventScroll: true });
    const isInside = [...rows].some((row) => row.contains(document.activeElement));
    if (isInside && !event.shiftKey) return;
    const shown = [...rows].filter((row) => !hidden.includes(row));
    if (!isInside) entry = Math.min(...shown.map((row) => row.offsetTop));
    const skipped = isInside ? hidden.filter((row) => row.offsetTop < entry) : hidden;
    for (const row of skipped) row.inert = true;
    // The browser moves the focus right after this event.
    setTimeout(() => skipped.forEach((row) => (row.inert = false)));
  };
  document.addEventListener('keydown', press, { capture: true });
  view.addEventListener('focusin', follow);
  return () => {
    document.removeEventListener('keydown', press, { capture: true });
    view.removeEventListener('focusin', follow);
  };
}
