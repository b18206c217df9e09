/** Browsers give private files, encryption and Bluetooth only to pages from HTTPS or from the machine itself. */
export function isSecureContext(): boolean {
  return window.isSecureContext;
}
