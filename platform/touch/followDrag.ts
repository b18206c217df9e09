import { type EdgeScroller, scrollAtEdges } from './scrollAtEdges';

interface Position {
  readonly x: number;
  readonly y: number;
}

export interface DragListener {
  onStart(): void;
  /**
   * `position` is the pointer's place on the page as it was scrolled when the drag began. `offset` is the distance
   * moved.
   */
  onMove(position: Position, offset: Position): void;
  /** `isDropped` is false when the browser cancelled the drag. */
  onEnd(isDropped: boolean): void;
}

/** A finger must rest for this many milliseconds to start a drag. If it moves earlier, the view scrolls. */
const HOLD = 250;
/** A press may move this many points before it counts as a drag. */
const SLOP = 5;
/** A long press on one of these controls does not start a drag. */
const CONTROLS = 'button, [role="button"], [role="radio"]';

/**
 * Reports drags that begin on the view, and returns a function that unsubscribes. A mouse drags at once, a finger after
 * a long press.
 */
export function followDrag(view: unknown, listener: DragListener): () => void {
  const element = view as HTMLElement;
  let press: PointerEvent | null = null;
  let finger: Position = { x: 0, y: 0 };
  let hold: ReturnType<typeof setTimeout> | undefined;
  /** Null while nothing is being dragged. */
  let scroller: EdgeScroller | null = null;

  const begin = (event: PointerEvent) => {
    if (press || !event.isPrimary || event.button !== 0) return;
    press = event;
    finger = { x: event.clientX, y: event.clientY };
    const isOnControl = event.target instanceof Element && event.target.closest(CONTROLS);
    if (event.pointerType !== 'mouse' && !isOnControl) hold = setTimeout(pickUp, HOLD, event);
    window.addEventListener('pointermove', move);
    window.addEventListener('pointerup', finish);
    window.addEventListener('pointercancel', finish);
  };

  const pickUp = ({ pointerId }: PointerEvent) => {
    clearTimeout(hold);
    scroller = scrollAtEdges(element, report);
    // The release then counts as a click on the view, not on a button inside it.
    element.setPointerCapture(pointerId);
    listener.onStart();
  };

  const report = () => {
    if (!press || !scroller) return;
    const { x } = finger;
    const y = finger.y + scroller.distance();
    listener.onMove({ x, y }, { x: x - press.clientX, y: y - press.clientY });
  };

  const move = (event: PointerEvent) => {
    if (event.pointerId !== press?.pointerId) return;
    finger = { x: event.clientX, y: event.clientY };
    if (!scroller) {
      if (Math.hypot(finger.x - press.clientX, finger.y - press.clientY) < SLOP) return;
      const isPickedUp = event.pointerType === 'mouse' || event.timeStamp - press.timeStamp >= HOLD;
      if (!isPickedUp) return forget();
      pickUp(event);
    }
    scroller?.follow(finger.y);
    report();
  };

  const finish = (event: PointerEvent) => {
    if (event.pointerId !== press?.pointerId) return;
    const wasDragging = scroller !== null;
    forget();
    if (wasDragging) listener.onEnd(event.type === 'pointerup');
  };

  const forget = () => {
    press = null;
    clearTimeout(hold);
    scroller?.stop();
    scroller = null;
    window.removeEventListener('pointermove', move);
    window.removeEventListener('pointerup', finish);
    window.removeEventListener('pointercancel', finish);
  };

  const keepFromScrolling = (event: TouchEvent) => {
    if (scroller && event.cancelable) event.preventDefault();
  };
  const keepMenuAway = (event: Event) => {
    if (press && press.pointerType !== 'mouse') event.preventDefault();
  };

  // A mouse would select the text that it passes.
  element.style.userSelect = 'none';
  element.addEventListener('pointerdown', begin);
  element.addEventListener('touchmove', keepFromScrolling, { passive: false });
  element.addEventListener('contextmenu', keepMenuAway);
  return () => {
    forget();
    element.removeEventListener('pointerdown', begin);
    element.removeEventListener('touchmove', keepFromScrolling);
    element.removeEventListener('contextmenu', keepMenuAway);
  };
}
