import { ThreadTimers } from './ThreadTimers';
import type { TimerHandle } from './Timers';

/** Starts the interval `id`, or ends it when it has no due time. */
export interface IntervalMessage {
  readonly id: number;
  readonly due?: number;
  readonly period?: number;
}

const timers = new ThreadTimers();
const running = new Map<number, TimerHandle>();

self.addEventListener('message', ({ data: { id, due, period = 0 } }: MessageEvent<IntervalMessage>) => {
  running.get(id)?.dispose();
  running.delete(id);
  if (due !== undefined)
    running.set(
      id,
      timers.setInterval(String(id), due, period, () => self.postMessage(id)),
    );
});
