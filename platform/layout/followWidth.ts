/**
 * Reports a view's width and its changes, and returns a function that unsubscribes. React Native Web's `onLayout`
 * measures in a later task, which forces a second layout of the page for every row of a list.
 */
export function followWidth(view: unknown, onWidth: (width: number) => void): () => void {
  if (typeof ResizeObserver === 'undefined') return () => {};
  const resizes = new ResizeObserver(([entry]) => onWidth(entry!.contentRect.width));
  resizes.observe(view as Element);
  return () => resizes.disconnect();
}
