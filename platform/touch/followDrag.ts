import { type EdgeScroller, scrollAtEdges } from './scrollAtEdges';

interface Position {
  readonly x: number;
  readonly y: number;
}

export interface DragListener {
  onStart(): void;
  /** Where the finger or mouse is on the page as it lay when the drag began, and how far it has come on it. */
  onMove(position: Position, offset: Position): void;
  /** False when the machine cut the drag off. */
  onEnd(isDropped: boolean): void;
}

/** How long a finger rests to pick something up. One that moves earlier scrolls. */
const HOLD = 250;
/** How far a press may stray and still be one. */
const SLOP = 5;
/** A slow press on one of these is still a press. */
const CONTROLS = 'button, [role="button"], [role="radio"]';

/** Tells of drags that begin on the view. A mouse drags at once, a finger after it has rested. Gives a function that ends it. */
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
