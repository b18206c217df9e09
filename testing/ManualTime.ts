import type { Container } from '@app/core/container/Container';
import { GetNow, TimerFactoryType } from '@app/core/system/platformTokens';
import type { TimerHandle, Timers } from '@platform/timers/Timers';

interface Timer {
  dueAt: number;
  readonly period: number | null;
  readonly callback: () => void;
}

/** The player's clock and timers under a test's control. Every other timer stays real, so HTTP goes on working. */
export class ManualTime implements Timers {
  private now = 0;
  private readonly timers = new Set<Timer>();

  /** Pass this as the `configure` option of a test device. */
  readonly bindTo = (container: Container): void => {
    container.rebind(TimerFactoryType).toConstant(this);
    container.rebind(GetNow).toConstant(() => this.now);
  };

  setTimeout(name: string, ms: number, callback: () => void): TimerHandle {
    return this.add(name, { dueAt: this.now + ms, period: null, callback });
  }

  setInterval(name: string, due: number, period: number, callback: () => void): TimerHandle {
    return this.add(name, { dueAt: this.now + due, period, callback });
  }

  advance(ms: number): void {
    const end = this.now + ms;
    for (let timer = this.nextUntil(end); timer; timer = this.nextUntil(end)) {
      this.now = Math.max(this.now, timer.dueAt);
      if (timer.period === null) this.timers.delete(timer);
      else timer.dueAt = this.now + timer.period;
      timer.callback();
    }
    this.now = end;
  }

  /** Time passes, but no timer fires, as in a frozen page. */
  freeze(ms: number): void {
    this.now += ms;
  }

  private add(name: string, timer: Timer): TimerHandle {
    this.timers.add(timer);
    return { name, dispose: () => void this.timers.delete(timer) };
  }

  private nextUntil(end: number): Timer | undefined {
    return [...this.timers].filter(({ dueAt }) => dueAt <= end).sort((one, other) => one.dueAt - other.dueAt)[0];
  }
}
