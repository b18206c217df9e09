/** Moves the keyboard and the screen reader to the first element inside the view that carries the test id. */
export function focusFirst(view: unknown, testID: string, { scrolls = false } = {}): void {
  (view as HTMLElement | null)
    ?.querySelector<HTMLElement>(`[data-testid="${testID}"]`)
    ?.focus({ preventScroll: !scrolls });
}
