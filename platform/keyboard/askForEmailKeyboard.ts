/**
 * Brings up the on-screen keyboard for addresses in a field of plain text. In a field of the browser's own e-mail type,
 * an address with an umlaut would come out as another one.
 */
export function askForEmailKeyboard(field: unknown): void {
  if (field instanceof HTMLElement) field.inputMode = 'email';
}
