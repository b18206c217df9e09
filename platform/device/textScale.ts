/** The root font size of a browser whose text size was left alone. */
const STANDARD_ROOT_SIZE = 16;

function readTextScale(): number {
  if (typeof document === 'undefined') return 1;
  const rootSize = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  return rootSize > 0 ? rootSize / STANDARD_ROOT_SIZE : 1;
}

/** How much larger than normal the device is set to show text: 1.5 for 150 %. Read once, at start. */
export const textScale = readTextScale();
