/** On a page that is never idle, the next job starts after this many milliseconds. */
const LONGEST_WAIT = 200;

const waiting = new Set<() => Promise<void>>();
let isWorking = false;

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
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === 'undefined') setTimeout(resolve);
    else requestIdleCallback(resolve, { timeout: LONGEST_WAIT });
  });
}
