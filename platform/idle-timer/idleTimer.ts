let isWanted = false;
let lock: WakeLockSentinel | null = null;

/** A page loses its lock whenever it is hidden, so the lock is asked for again when the page is back. */
function renew(): void {
  if (document.visibilityState !== 'visible') return;
  hold().catch((failure: unknown) => console.warn('the screen may go dark', failure));
}

async function hold(): Promise<void> {
  const given = await navigator.wakeLock.request('screen');
  if (isWanted && (!lock || lock.released)) lock = given;
  else await given.release();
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
    document.removeEventListener('visibilitychange', renew);
    const held = lock;
    lock = null;
    await held?.release();
  },
};

export default idleTimer;
