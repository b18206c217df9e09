/** Positions count from the view's left edge, and may lie outside of it during a drag. */
export interface PointerListener {
  /** A mouse moves over the view without a pressed button. Null when it leaves. */
  onHover(x: number | null): void;
  onPress(x: number): void;
  onDrag(x: number): void;
  /** `x` is null when the drag was cancelled: by the browser, or because nobody follows it any more. */
  onRelease(x: number | null, isMouse: boolean): void;
}

/** Follows a finger or mouse from the moment it is put down on the view. Returns a function that stops following. */
export function followPointer(view: unknown, listener: PointerListener): () => void {
  const element = view as HTMLElement;
  const stop = new AbortController();
  const options = { signal: stop.signal };
  let pressed: number | null = null;
  const xOf = (event: PointerEvent) => event.clientX - element.getBoundingClientRect().left;

  const press = (event: PointerEvent) => {
    if (pressed !== null || event.button !== 0) return;
    pressed = event.pointerId;
    element.setPointerCapture(pressed);
    listener.onPress(xOf(event));
  };
  const move = (event: PointerEvent) => {
    if (event.pointerId === pressed) listener.onDrag(xOf(event));
    else if (pressed === null && event.pointerType === 'mouse') listener.onHover(xOf(event));
  };
  const release = (event: PointerEvent) => {
    if (event.pointerId !== pressed) return;
    pressed = null;
    listener.onRelease(event.type === 'pointerup' ? xOf(event) : null, event.pointerType === 'mouse');
  };

  element.style.touchAction = 'none';
  element.style.userSelect = 'none';
  element.addEventListener('pointerdown', press, options);
  element.addEventListener('pointermove', move, options);
  element.addEventListener('pointerup', release, options);
  element.addEventListener('pointercancel', release, options);
  element.addEventListener('pointerleave', (event) => event.pointerType === 'mouse' && listener.onHover(null), options);
  // A drag that begins near the left edge would otherwise also swipe the panel away.
  element.addEventListener('touchstart', (event) => event.stopPropagation(), { ...options, passive: true });
  return () => {
    stop.abort();
    // A finger may scroll or swipe over the view again.
    element.style.touchAction = '';
    // The finger may still be down, but nobody hears of its release any more.
    if (pressed !== null) listener.onRelease(null, false);
  };
}
