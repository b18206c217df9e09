/**
 * Brings up the on-screen keyboard for addresses in a field of plain text. In a field of the browser's own e-mail type,
 * an address with an umlaut would come out as another one.
 */
export function askForEmailKeyboard(field: unknown): void {
  if (field instanceof HTMLElement) field.inputMode = 'email';
}

/**
 * Whether a text field has the focus, so that a phone shows its on-screen keyboard. While another window has the focus, as
 * when a split screen is arranged, the page still names the field that had it.
 */
export function isTyping(): boolean {
  if (typeof document === 'undefined' || !document.hasFocus()) return false;
  return !!document.activeElement?.matches('textarea, input:not([type=range])');
}

/** Tells how much of the window's height the on-screen keyboard covers, whenever that changes. */
export function onKeyboardChange(listener: (covered: number) => void): () => void {
  const viewport = typeof window === 'undefined' ? null : window.visualViewport;
  if (!viewport) return () => undefined;
  // Zoomed in, the viewport is smaller too.
  const report = () =>
    listener(viewport.scale > 1 ? 0 : Math.max(0, window.innerHeight - viewport.offsetTop - viewport.height));
  viewport.addEventListener('resize', report);
  return () => viewport.removeEventListener('resize', report);
}
