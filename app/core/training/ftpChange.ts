/** The change from one FTP to the next in percent, to one decimal. */
export function getFtpChangePercentage(from: number, to: number): number {
  return Math.round(((to - from) / from) * 1000) / 10;
}

/** A change too small to show has neither direction. */
export function getFtpChangeSign(from: number, to: number): '+' | '-' | '±' {
  const percentage = getFtpChangePercentage(from, to);
  if (percentage > 0) return '+';
  return percentage < 0 ? '-' : '±';
}

/** The name of the theme's colour for the change. */
export function getPercentageChangeColor(from: number, to: number): 'green' | 'grey10' {
  return getFtpChangePercentage(from, to) > 0 ? 'green' : 'grey10';
}
