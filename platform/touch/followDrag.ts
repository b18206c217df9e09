interface Position {
  readonly x: number;
  readonly y: number;
}

export interface DragListener {
  onStart(): void;
  /** Where the finger or mouse is on the page, and how far that is from where the drag began. */
  onMove(position: Position, offset: Position): void;
  /** False when the machine cut the drag off. */
  onEnd(isDropped: boolean): void;
}

/** How long a finger rests to pick something up. One that moves earlier scrolls. */
const HOLD = 250;
/** How far a press may stray and still be one. */
const SLOP = 5;

/** Tells of drags that begin on the view. A mouse drags at once, a finger after it has rested. Gives a function that ends it. */
export function followDrag(view: unknown, listener: DragListener): () => void {
  const element = view as HTMLElement;
  let press: PointerEvent | null = null;
  let isDragging = false;

  const begin = (event: PointerEvent) => {
    if (press || !event.isPrimary || event.button !== 0) return;
    press = event;
    window.addEventListener('pointermove', move);
    window.addEventListener('pointerup', finish);
    window.addEventListener('pointercancel', finish);
  };

  const move = (event: PointerEvent) => {
    if (event.pointerId !== press?.pointerId) return;
    const offset = { x: event.clientX - press.clientX, y: event.clientY - press.clientY };
    if (!isDragging) {
      if (Math.hypot(offset.x, offset.y) < SLOP) return;
      const isPickedUp = event.pointerType === 'mouse' || event.timeStamp - press.timeStamp >= HOLD;
      if (!isPickedUp) return forget();
      isDragging = true;
      // The release then counts as a click on the view, not on a button inside it.
      element.setPointerCapture(event.pointerId);
      listener.onStart();
    }
    listener.onMove({ x: event.clientX, y: event.clientY }, offset);
  };

  const finish = (event: PointerEvent) => {
    if (event.pointerId !== press?.pointerId) return;
    const wasDragging = isDragging;
    forget();
    if (wasDragging) listener.onEnd(event.type === 'pointerup');
  };

  const forget = () => {
    press = null;
    isDragging = false;
    window.removeEventListener('pointermove', move);
    window.removeEventListener('pointerup', finish);
    window.removeEventListener('pointercancel', finish);
  };

  const keepFromScrolling = (event: TouchEvent) => {
    if (isDragging && event.cancelable) event.preventDefault();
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
