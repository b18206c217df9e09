/** While the rider scrolls a page that is never idle, the next job starts after this many milliseconds. */
const LONGEST_WAIT = 200;
/**
 * The same for a page that stands still. Chromium reports no idle time in the two seconds after a gesture, although the
 * page has nothing to do then.
 */
const LONGEST_WAIT_AT_REST = 20;
/** The page stands still if nothing has scrolled for this many milliseconds. */
const REST = 100;

const waiting = new Set<() => Promise<void>>();
let isWorking = false;
let scrolledAt = -Infinity;
globalThis.addEventListener?.('scroll', () => (scrolledAt = performance.now()), { capture: true, passive: true });

/** Runs jobs one at a time, each when a frame leaves time for it. Returns a function that withdraws a waiting job. */
export function whenIdle(job: () => Promise<void>): () => void {
  waiting.add(job);
  if (!isWorking) void work();
  return () => void waiting.delete(job);
}

async function work(): Promise<void> {
  isWorking = true;
  while (waiting.size > 0) {
    await idleTime();
    const [job] = waiting;
    if (!job) break;
    waiting.delete(job);
    await job().catch(console.error);
  }
  isWorking = false;
}

function idleTime(): Promise<unknown> {
  const timeout = performance.now() - scrolledAt < REST ? LONGEST_WAIT : LONGEST_WAIT_AT_REST;
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === 'undefined') setTimeout(resolve);
    else requestIdleCallback(resolve, { timeout });
  });
}
