export interface EdgeScroller {
  /** Tells how far down the window the finger is. */
  follow(y: number): void;
  /** How far the view has scrolled since the scroller was made. */
  distance(): number;
  stop(): void;
}

/** How near an edge the scrolling begins. */
const EDGE = 56;
/** In points per millisecond, at the edge and beyond it. */
const TOP_SPEED = 0.7;

function scrollViewAround(element: HTMLElement): HTMLElement | null {
  const parent = element.parentElement;
  if (!parent) return null;
  const scrolls = parent.scrollHeight > parent.clientHeight && /auto|scroll/.test(getComputedStyle(parent).overflowY);
  return scrolls ? parent : scrollViewAround(parent);
}

/** Scrolls the view around a dragged element while the finger is near the view's top or bottom. */
export function scrollAtEdges(element: HTMLElement, onScroll: () => void): EdgeScroller {
  const view = scrollViewAround(element);
  if (!view) return { follow: () => undefined, distance: () => 0, stop: () => undefined };

  const { top, bottom } = view.getBoundingClientRect();
  const start = view.scrollTop;
  // Measured before the drag, because the dragged element makes the content longer when it passes the end.
  const end = view.scrollHeight - view.clientHeight;
  const nearness = (gap: number) => Math.min(1, Math.max(0, 1 - gap / EDGE));
  let speed = 0;
  let last = performance.now();

  const advance = () => {
    const now = performance.now();
    if (speed) {
      view.scrollTop = Math.min(end, view.scrollTop + speed * (now - last));
      onScroll();
    }
    last = now;
    frame = requestAnimationFrame(advance);
  };
  let frame = requestAnimationFrame(advance);

  return {
    follow: (y) => void (speed = TOP_SPEED * (nearness(bottom - y) - nearness(y - top))),
    distance: () => view.scrollTop - start,
    stop: () => cancelAnimationFrame(frame),
  };
}
