export interface FrameFigures {
  readonly frames: number;
  /** The number of frames that took over 50 ms. */
  readonly longFrames: number;
}

/** 12,000 points a second, which is faster than a hard fling. */
export const POINTS_A_FRAME = 200;

/** Scrolls the view by one step a frame. It uses nothing outside itself, so that its source can be sent to a page. */
export async function scrollFrames(view: Element, step: number, isDone: () => boolean): Promise<FrameFigures> {
  const figures = { frames: 0, longFrames: 0 };
  let last = await new Promise(requestAnimationFrame);
  while (!isDone()) {
    view.scrollTop += step;
    const now = await new Promise(requestAnimationFrame);
    figures.frames++;
    // Frames begin when the display refreshes, and three refreshes may measure a little over 50 ms.
    if (Math.round(now - last) > 50) figures.longFrames++;
    last = now;
  }
  return figures;
}
