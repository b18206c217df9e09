export interface TimerHandle {
  readonly name: string;
  dispose(): void;
}

/** Timers that keep their pace. The name tells in a log what a timer is for. */
export interface Timers {
  setTimeout(name: string, ms: number, callback: () => void): TimerHandle;
  /** Calls back first after `due`, then every `period` milliseconds. */
  setInterval(name: string, due: number, period: number, callback: () => void): TimerHandle;
}

/** Milliseconds since the start of the page. They never jump when the wall clock is set. */
export function monotonicNow(): number {
  return performance.now();
}
