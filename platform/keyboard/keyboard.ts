/**
 * Brings up the on-screen keyboard for addresses in a field of plain text. In a field of the browser's own e-mail type,
 * an address with an umlaut would come out as another one.
 */
export function askForEmailKeyboard(field: unknown): void {
  if (field instanceof HTMLElement) field.inputMode = 'email';
}

/** The digits and decimal marks of Arabic and Persian keyboards, and the wide ones of Japanese. */
const OTHER_SIGNS = /[٠-٩۰-۹０-９٫．]/g;

/** From now on, the field turns such signs into ours as soon as they are typed. */
export function takeAllDigits(field: unknown): void {
  const input = field as HTMLInputElement;
  const rewrite = (event: Event) => {
    const signs = [...input.value.matchAll(OTHER_SIGNS)];
    if (signs.length === 0) return;
    // An input method that is disturbed while it composes a text writes it again. Nobody hears of that text yet.
    if ((event as InputEvent).isComposing) return void event.stopPropagation();
    for (const { 0: sign, index } of signs) {
      const ours = '٫．'.includes(sign) ? '.' : String(sign.charCodeAt(0) % 16);
      // After an assignment to the value, React would take the change for its own.
      input.setRangeText(ours, index, index + 1, 'end');
    }
    if (event.type === 'compositionend') input.dispatchEvent(new Event('input', { bubbles: true }));
  };
  input.addEventListener('input', rewrite);
  input.addEventListener('compositionend', rewrite);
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
