export interface KeyboardDragListener {
  onStart(): void;
  onStep(direction: 1 | -1): void;
  /** `isDropped` is false when the drag was cancelled. */
  onEnd(isDropped: boolean): void;
}

const DIRECTIONS: Partial<Record<string, 1 | -1>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 };

/**
 * Lets the keyboard drag a focused view: Space or Enter lifts and drops it, the arrow keys move it, and Escape or
 * leaving it puts it back. Returns a function that unsubscribes.
 */
export function followKeyboardDrag(view: unknown, listener: KeyboardDragListener): () => void {
  const element = view as HTMLElement;
  let isLifted = false;

  const end = (isDropped: boolean) => {
    if (!isLifted) return;
    isLifted = false;
    listener.onEnd(isDropped);
  };
  const putBack = () => end(false);
  const toggle = () => {
    if (isLifted) return end(true);
    isLifted = true;
    listener.onStart();
  };

  const press = (event: KeyboardEvent) => {
    if (event.target !== element) return;
    const direction = DIRECTIONS[event.key];
    if (event.key === ' ' || event.key === 'Enter') {
      if (!event.repeat) toggle();
    } else if (isLifted && direction) listener.onStep(direction);
    else if (isLifted && event.key === 'Escape') putBack();
    else return;
    event.preventDefault();
    // The view is drawn in its new place by the next frame.
    requestAnimationFrame(() => element.scrollIntoView({ block: 'nearest' }));
  };

  element.addEventListener('keydown', press);
  element.addEventListener('blur', putBack);
  element.addEventListener('pointerdown', putBack);
  return () => {
    element.removeEventListener('keydown', press);
    element.removeEventListener('blur', putBack);
    element.removeEventListener('pointerdown', putBack);
  };
}
