export interface SwipeListener {
  /** Whether a finger put down here, counted from the view's left edge, may begin a swipe. */
  isStart(x: number): boolean;
  /** Swipes go to the right unless it says otherwise. */
  goesLeft?(): boolean;
  /** How far the finger has moved to the right. */
  onMove(travel: number): void;
  /** With the speed at the end, in points per second. */
  onRelease(travel: number, velocity: number): void;
  /** The browser cancelled the swipe. */
  onCancel(): void;
}

interface Sample {
  readonly x: number;
  readonly y: number;
  readonly time: number;
}

/**
 * Velocity is measured over this many milliseconds before the release, so a finger that has come to rest does not
 * fling.
 */
const MEASURED_FOR = 100;

/** Reports horizontal swipes on the view, and returns a function that unsubscribes. */
export function followSwipe(view: unknown, listener: SwipeListener): () => void {
  const element = view as HTMLElement;
  let start: Sample | null = null;
  let latest: Sample[] = [];
  let isSwiping = false;

  const sample = ({ changedTouches, timeStamp }: TouchEvent): Sample => {
    const { clientX, clientY } = changedTouches[0]!;
    return { x: clientX, y: clientY, time: timeStamp };
  };
  const begin = (event: TouchEvent) => {
    // A second finger ends the swipe of the first.
    if (isSwiping) listener.onCancel();
    isSwiping = false;
    const first = sample(event);
    // A slider takes sideways movements for itself.
    const isFree = event.touches.length === 1 && !(event.target as Element).matches('input[type=range]');
    start = isFree && listener.isStart(first.x - element.getBoundingClientRect().left) ? first : null;
    latest = [first];
  };
  const move = (event: TouchEvent) => {
    if (!start) return;
    const now = sample(event);
    const travel = now.x - start.x;
    if (!isSwiping) {
      isSwiping = (listener.goesLeft?.() ? -travel : travel) > Math.abs(now.y - start.y);
      if (!isSwiping) return void (start = null);
    }
    // Otherwise the browser treats the touch as a scroll and throttles its events.
    if (event.cancelable) event.preventDefault();
    latest = [...latest.filter(({ time }) => now.time - time < MEASURED_FOR), now];
    listener.onMove(travel);
  };
  const end = (event: TouchEvent) => {
    if (!start || !isSwiping) return;
    const now = sample(event);
    const { x, time } = latest.find((earlier) => now.time - earlier.time < MEASURED_FOR) ?? now;
    const velocity = now.time > time ? ((now.x - x) / (now.time - time)) * 1000 : 0;
    const travel = now.x - start.x;
    start = null;
    isSwiping = false;
    if (event.type === 'touchend') listener.onRelease(travel, velocity);
    else listener.onCancel();
  };

  const listeners = { touchstart: begin, touchmove: move, touchend: end, touchcancel: end };
  const entries = Object.entries(listeners) as [keyof typeof listeners, (event: TouchEvent) => void][];
  for (const [type, listen] of entries) element.addEventListener(type, listen, { passive: false });
  return () => {
    for (const [type, listen] of entries) element.removeEventListener(type, listen);
  };
}
