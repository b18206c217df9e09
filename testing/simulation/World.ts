import { OneAtATime } from '@platform/scheduling/OneAtATime';
import axios, { type AxiosAdapter, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import moment from 'moment';
import { AsyncLocalStorage } from 'node:async_hooks';
import { Agent } from 'node:http';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { vi } from 'vitest';

export const MINUTE = 60_000;
/** A Monday morning. */
const BEGINNING = Date.UTC(2026, 2, 2, 7);
/** Work that takes longer than this counts as never ending. */
const PATIENCE = 60 * MINUTE;

/** A class like Node's own, because MobX would copy a plain object that is kept in an observable field. */
class Timer {
  constructor(
    readonly owner: Machine,
    readonly call: () => void,
    readonly period: number | null,
    public dueAt: number,
  ) {}

  ref(): this {
    return this;
  }

  unref(): this {
    return this;
  }

  hasRef(): boolean {
    return true;
  }
}

/**
 * What each page has for itself, and several pages in one process would otherwise share: its clock, its timers and its
 * connection to the web service. All work that is begun inside `run` belongs to the machine, even if it ends much
 * later.
 */
export class Machine {
  /** By how many milliseconds the clock is ahead. */
  clockError = 0;
  /** The clock that the page reads. The application stores its corrected clock here. */
  correctedNow: (() => number) | null = null;
  isOn = true;

  constructor(readonly send: AxiosAdapter) {}

  run<Result>(work: () => Result): Result {
    return running.run(this, work);
  }
}

const overHttp = axios.getAdapter('http');
/** Unlike Node's own, it never closes a connection while this computer is busy. */
const httpAgent = new Agent({ keepAlive: true });
const running = new AsyncLocalStorage<Machine>();

/**
 * One clock for all machines. It stands still while any machine works or waits for an answer, and then jumps to the
 * next timer. So hours pass in a moment, and the order of events does not depend on how busy this computer is.
 */
export class World {
  private time = 0;
  private timers: Timer[] = [];
  private readonly requests = new OneAtATime();
  private exchanges = 0;
  /** What went wrong at once. */
  readonly faults: string[] = [];
  private readonly restore: (() => void)[] = [];

  constructor(randomId: () => string) {
    this.replaceClocks();
    this.replaceTimers();
    const usualAdapter = axios.defaults.adapter;
    axios.defaults.adapter = (config) => running.getStore()!.send(config);
    const ids = vi.spyOn(crypto, 'randomUUID').mockImplementation(randomId as typeof crypto.randomUUID);
    this.restore.push(
      () => (axios.defaults.adapter = usualAdapter),
      () => ids.mockRestore(),
    );
  }

  /** The true time. */
  get now(): number {
    return BEGINNING + this.time;
  }

  end(): void {
    this.timers = [];
    for (const restore of this.restore.toReversed()) restore();
  }

  /** Sends a request over HTTP. Requests are answered one after another, so that their order is always the same. */
  async exchange(config: InternalAxiosRequestConfig): Promise<AxiosResponse> {
    this.exchanges++;
    try {
      const response = await this.requests.run(() =>
        running.exit(() => overHttp({ ...config, timeout: 0, httpAgent })),
      );
      if (response.status >= 500) this.faults.push(`The web service broke down at ${config.method} ${config.url}`);
      // Node writes the real time into every answer. Compressing takes real time too, so no device is asked to.
      Object.assign(response.headers, { date: new Date(this.now).toUTCString(), 'accept-encoding': 'identity' });
      return response;
    } finally {
      this.exchanges--;
    }
  }

  /** Stops everything on the machine, as when its battery is taken out. */
  switchOff(machine: Machine): void {
    machine.isOn = false;
    this.timers = this.timers.filter(({ owner }) => owner !== machine);
  }

  async pass(milliseconds: number): Promise<void> {
    const end = this.time + milliseconds;
    await this.settled();
    while (await this.goOn(end));
    this.time = end;
  }

  /** Lets time pass until the work is over. Returns undefined if that takes longer than `patience`. */
  async until<Result>(work: Promise<Result>, patience = PATIENCE): Promise<Result | undefined> {
    const end = this.time + patience;
    let isOver = false;
    const noteEnd = () => void (isOver = true);
    work.then(noteEnd, noteEnd);
    await this.settled();
    while (!isOver && (await this.goOn(end)));
    return isOver ? work : undefined;
  }

  /** Runs the next timer and the work that follows from it. Returns false if no timer is due until `end`. */
  private async goOn(end: number): Promise<boolean> {
    const next = this.timers.reduce<Timer | null>(
      (first, each) => (first && first.dueAt <= each.dueAt ? first : each),
      null,
    );
    if (!next || next.dueAt > end) return false;
    this.time = Math.max(this.time, next.dueAt);
    if (next.period === null) this.timers.splice(this.timers.indexOf(next), 1);
    else next.dueAt = this.time + next.period;
    next.owner.run(next.call);
    await this.settled();
    return true;
  }

  /** Resolves when all work waits for a timer. */
  private async settled(): Promise<void> {
    for (let calm = 0; calm < 3; calm++) {
      await nextTurn();
      if (this.exchanges > 0) calm = await this.requests.idle.then(() => -1);
    }
  }

  private replaceClocks(): void {
    const RealDate = Date;
    const dateNow = () => this.now + (running.getStore()?.clockError ?? 0);
    globalThis.Date = class extends RealDate {
      static override readonly now = dateNow;
      constructor(...value: [number]) {
        super(...(value.length > 0 ? value : ([dateNow()] as const)));
      }
      static override [Symbol.hasInstance](value: unknown): boolean {
        return value instanceof RealDate;
      }
    } as DateConstructor;
    const performanceNow = performance.now.bind(performance);
    performance.now = () => (running.getStore() ? this.time : performanceNow());
    const momentNow = Object.getOwnPropertyDescriptor(moment, 'now')!;
    const service: Pick<Machine, 'correctedNow'> = { correctedNow: null };
    Object.defineProperty(moment, 'now', {
      configurable: true,
      enumerable: true,
      get: () => (running.getStore() ?? service).correctedNow ?? dateNow,
      set(now: () => number) {
        (running.getStore() ?? service).correctedNow = now;
      },
    });
    this.restore.push(() => {
      globalThis.Date = RealDate;
      performance.now = performanceNow;
      Object.defineProperty(moment, 'now', momentNow);
    });
  }

  private replaceTimers(): void {
    const { setTimeout, setInterval, clearTimeout, clearInterval } = globalThis;
    const start =
      (startReal: typeof setTimeout | typeof setInterval, isPeriodic: boolean) =>
      (call: (...args: unknown[]) => void, delay = 0, ...args: unknown[]) => {
        const owner = running.getStore();
        if (!owner) return startReal(call, delay, ...args);
        const wait = Math.max(1, delay);
        const timer = new Timer(owner, () => call(...args), isPeriodic ? wait : null, this.time + wait);
        if (owner.isOn) this.timers.push(timer);
        return timer;
      };
    const clear = (timer: Timer & NodeJS.Timeout) => {
      const index = this.timers.indexOf(timer);
      if (index >= 0) this.timers.splice(index, 1);
      else clearTimeout(timer);
    };
    Object.assign(globalThis, {
      setTimeout: start(setTimeout, false),
      setInterval: start(setInterval, true),
      clearTimeout: clear,
      clearInterval: clear,
    });
    this.restore.push(() => Object.assign(globalThis, { setTimeout, setInterval, clearTimeout, clearInterval }));
  }
}
