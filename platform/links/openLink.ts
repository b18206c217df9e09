const NO_WEBSITE = 'no-website.html';
const ALLOWED_SCHEMES = ['https:', 'http:', 'mailto:'];

/** Names under `.example` belong to nobody. The build uses them for addresses that were not configured. */
const isUnset = ({ hostname }: URL) => hostname.endsWith('.example');

/** Opens a page or a new mail outside the application. Answers false for an address that is neither. */
export function openLink(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const url = new URL(address);
  if (!ALLOWED_SCHEMES.includes(url.protocol)) return false;
  // Without an opener, the page that opens cannot steer this one.
  window.open(isUnset(url) ? NO_WEBSITE : address, '_blank', 'noopener,noreferrer');
  return true;
}
