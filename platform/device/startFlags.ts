import { readDimensions } from './dimensions';

/** The smaller side from which a window has room for the layouts of a tablet. */
const TABLET_MIN_SIDE = 600;

/** `?tablet=1` or `?tablet=0` in the page's address decides the form factor, whatever the window's size. */
function detectTablet(): boolean {
  const asked = typeof location === 'undefined' ? null : new URLSearchParams(location.search).get('tablet');
  if (asked === '1' || asked === '0') return asked === '1';
  const { width, height } = readDimensions().window;
  return Math.min(width, height) >= TABLET_MIN_SIDE;
}

/** Fixed at start: turning the device or resizing the window changes neither the flag nor what was built on it. */
export const isTablet = detectTablet();

/** The browser build follows the Android flavour of the application. */
export const isAndroid: boolean = true;
export const isIOS: boolean = false;
