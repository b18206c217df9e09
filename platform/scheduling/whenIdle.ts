/** A page that is never idle runs the work after this many milliseconds. */
const LONGEST_WAIT = 1000;

/** Runs the work once a frame leaves time for it. Gives a function that calls it off. */
export function whenIdle(work: () => void): () => void {
  if (typeof requestIdleCallback === 'undefined') {
    const timer = setTimeout(work);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(work, { timeout: LONGEST_WAIT });
  return () => cancelIdleCallback(request);
}
