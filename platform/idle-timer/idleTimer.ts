let isWanted = false;
let lock: WakeLockSentinel | null = null;
let retry: ReturnType<typeof setTimeout> | undefined;

/** In milliseconds. A phone refuses for as long as it saves power. */
const RETRY_AFTER = 30_000;

/**
 * A page loses its lock whenever it is hidden, so the lock is asked for again when the page is back. The system may also
 * take it from a visible page.
 */
function renew(): void {
  clearTimeout(retry);
  if (!isWanted || document.visibilityState !== 'visible') return;
  hold().catch((failure: unknown) => {
    console.warn('the screen may go dark', failure);
    retry = setTimeout(renew, RETRY_AFTER);
  });
}

async function hold(): Promise<void> {
  const given = await navigator.wakeLock.request('screen');
  if (!isWanted || (lock && !lock.released)) return given.release();
  lock = given;
  given.addEventListener('release', renew);
}

/** Whether the screen dims and locks by itself while the application is in front. */
const idleTimer = {
  /** Keeps the screen on. Rejects when the browser refuses. */
  async disable(): Promise<void> {
    isWanted = true;
    if (!('wakeLock' in navigator)) throw new Error('This browser cannot keep the screen on');
    document.addEventListener('visibilitychange', renew);
    await hold();
  },

  async enable(): Promise<void> {
    isWanted = false;
    clearTimeout(retry);
    document.removeEventListener('visibilitychange', renew);
    const held = lock;
    lock = null;
    await held?.release();
  },
};

export default idleTimer;
