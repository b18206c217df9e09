const ALLOWED_SCHEMES = ['https:', 'http:', 'mailto:'];

/** Opens a page or a new mail outside the application. Answers false for an address that is neither. */
export function openLink(address: string): boolean {
  if (!URL.canParse(address) || !ALLOWED_SCHEMES.includes(new URL(address).protocol)) return false;
  // Without an opener, the page that opens cannot steer this one.
  window.open(address, '_blank', 'noopener,noreferrer');
  return true;
}
