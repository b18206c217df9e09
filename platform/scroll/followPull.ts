export interface PullListener {
  /** Gives how far the finger or mouse has moved down since the pull began. */
  onPull(distance: number): void;
  /** The distance is 0 when the pull was cut off. */
  onRelease(distance: number): void;
}

interface Point {
  readonly clientX: number;
  readonly clientY: number;
}

/** A press may stray this far and still be a press. */
const SLOP = 10;

/** Reports a finger or mouse that pulls a scroll view down from its top. Returns a function that unsubscribes. */
export function followPull(view: unknown, listener: PullListener): () => void {
  const element = view as HTMLElement;
  let start: Point | null = null;
  let distance: number | null = null;

  const begin = (point: Point) => {
    end(false);
    start = element.scrollTop < 1 ? point : null;
  };
  const move = ({ clientX, clientY }: Point) => {
    if (!start) return;
    const down = clientY - start.clientY;
    const sideways = Math.abs(clientX - start.clientX);
    if (distance === null && Math.hypot(down, sideways) < SLOP) return;
    if (element.scrollTop >= 1 || (distance === null && down < sideways)) return end(false);
    listener.onPull((distance = Math.max(0, down)));
  };
  const end = (isReleased: boolean) => {
    if (distance !== null) listener.onRelease(isReleased ? distance : 0);
    start = distance = null;
  };

  const following = new AbortController();
  const options = { passive: true, signal: following.signal };
  // Fingers are followed through touch events, because the browser cancels their pointer events when it takes over.
  element.addEventListener(
    'touchstart',
    ({ touches }) => (touches.length > 1 ? end(false) : begin(touches[0]!)),
    options,
  );
  element.addEventListener('touchmove', ({ touches }) => move(touches[0]!), options);
  element.addEventListener('touchend', () => end(true), options);
  element.addEventListener('touchcancel', () => end(false), options);

  const onMouse = (type: 'pointerdown' | 'pointermove' | 'pointerup', handle: (event: PointerEvent) => void) =>
    element.addEventListener(type, (event) => event.pointerType === 'mouse' && handle(event), options);
  onMouse('pointerdown', (event) => event.button === 0 && begin(event));
  onMouse('pointermove', (event) => {
    if (event.buttons !== 1) return end(false);
    move(event);
    // The release then counts as a click on the view, not on the row where the pull began.
    if (distance !== null) element.setPointerCapture(event.pointerId);
  });
  onMouse('pointerup', () => end(true));
  return () => following.abort();
}
