export interface ScrollListener {
  /** Reports every movement, whoever caused it. */
  onScroll(top: number): void;
  onScrollEnd(): void;
  /** A wheel, finger, mouse button or key was used on the view. It need not scroll. */
  onInput(): void;
  onResize(height: number): void;
}

const INPUTS = ['wheel', 'pointerdown', 'keydown'] as const;

/** Reports the height and vertical scrolling of a visible scroll view. Returns a function that unsubscribes. */
export function followScroll(view: unknown, listener: ScrollListener): () => void {
  const element = view as HTMLElement;
  const following = new AbortController();
  const listen = (type: string, handle: () => void) =>
    element.addEventListener(type, handle, { passive: true, signal: following.signal });
  // A screen that lies hidden under another one has no height.
  const measure = () => element.clientHeight > 0 && listener.onResize(element.clientHeight);

  listen('scroll', () => {
    if (element.clientHeight === 0) return;
    rescueFocus(element);
    listener.onScroll(element.scrollTop);
  });
  listen('scrollend', () => listener.onScrollEnd());
  for (const type of INPUTS) listen(type, () => listener.onInput());
  const resizes = new ResizeObserver(measure);
  resizes.observe(element);
  measure();
  return () => {
    following.abort();
    resizes.disconnect();
  };
}

export function scrollTo(view: unknown, top: number, isAnimated: boolean): void {
  // React Native Web replaces the element's `scrollTo` with one that takes other arguments.
  (view as HTMLElement).scroll({ top, behavior: isAnimated ? 'smooth' : 'instant' });
}

/** A row that has scrolled far away is about to be removed. If it took the focus along, the keys would stop scrolling. */
function rescueFocus(element: HTMLElement): void {
  const focused = document.activeElement;
  if (!focused || focused === element || !element.contains(focused)) return;
  const view = element.getBoundingClientRect();
  const { top, bottom } = focused.getBoundingClientRect();
  if (bottom > view.top - view.height && top < view.bottom + view.height) return;
  element.tabIndex = -1;
  element.focus({ preventScroll: true });
}
