import { deviceTime } from '@app/core/dates/clock';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { TimerHandle, Timers } from '@platform/timers/Timers';
import { BehaviorSubject, type Observable, Subject } from 'rxjs';

const TIMER_NAME = 'workout-player-timer';
const NORMAL_PERIOD = 1000;
const TURBO_PERIOD = 100;
const SHORTEST_PERIOD = 10;
const SAMPLES_PER_TICK = 10;
/** In milliseconds. After a longer gap the device has slept or the page was frozen, so its seconds are not counted. */
const LONGEST_GAP = 15_000;

/** The time from one start of the clock to its next stop. */
interface Run {
  readonly timer: TimerHandle;
  readonly startedAt: number;
  /** Tick 0 is due at once; any other first tick is due after one period. */
  readonly headStart: number;
  emitted: number;
  sampledAt: number;
  sampledAtWallTime: number;
}

/** Produces the seconds of a ride. It counts them from the start of the run, so it catches up and never drifts. */
export class WorkoutPlayerClock {
  private readonly ticks = new Subject<number>();
  private readonly nextTicks = new BehaviorSubject(0);
  private readonly stalls = new Subject<void>();
  readonly tick$: Observable<number> = this.ticks;
  readonly nextTick$: Observable<number> = this.nextTicks;
  /** The clock has stopped by itself, at the last second before a gap. */
  readonly stalled$: Observable<void> = this.stalls;

  private msBetweenTicks = NORMAL_PERIOD;
  private run: Run | null = null;
  private readonly stopFollowingTurbo: () => void;

  constructor(
    private readonly timers: Timers,
    private readonly getNow: () => number,
    messageBus: MessageBus,
    private readonly logger: ITaggedLogger,
  ) {
    this.stopFollowingTurbo = messageBus.subscribe(MessageTypes.ToggleTurboMode, () => this.toggleTurboMode());
  }

  get nextTick(): number {
    return this.nextTicks.value;
  }

  start(): void {
    this.logger.logWithoutIndexing('Starting workout player clock');
    this.startRun();
  }

  pause(): void {
    this.logger.logWithoutIndexing('Pausing/stopping workout player clock');
    this.stopRun();
  }

  /** A running clock keeps its rhythm and plays this tick next. */
  seek(tick: number): void {
    this.nextTicks.next(tick);
  }

  setClockSpeed(msBetweenTicks: number): void {
    if (msBetweenTicks < SHORTEST_PERIOD) {
      this.logger.logWithoutIndexing(
        `Requested speed is faster than the sample rate. Setting speed to the sample rate, instead. Requested speed: ${msBetweenTicks}`,
      );
    }
    this.msBetweenTicks = Math.max(msBetweenTicks, SHORTEST_PERIOD);
    if (this.run) this.startRun();
  }

  dispose(): void {
    this.stopFollowingTurbo();
    this.stopRun();
  }

  private toggleTurboMode(): void {
    const turnOn = this.msBetweenTicks === NORMAL_PERIOD;
    this.setClockSpeed(turnOn ? TURBO_PERIOD : NORMAL_PERIOD);
    this.logger.logWithoutIndexing(turnOn ? 'Turbo mode ON' : 'Turbo mode OFF');
  }

  private startRun(): void {
    this.stopRun();
    const now = this.getNow();
    const run: Run = {
      timer: this.timers.setInterval(TIMER_NAME, 0, this.msBetweenTicks / SAMPLES_PER_TICK, () => this.sample(run)),
      startedAt: now,
      headStart: this.nextTick === 0 ? 1 : 0,
      emitted: 0,
      sampledAt: now,
      sampledAtWallTime: deviceTime(),
    };
    this.run = run;
  }

  private stopRun(): void {
    this.run?.timer.dispose();
    this.run = null;
  }

  private sample(run: Run): void {
    if (this.noticeGap(run)) return;
    const due = () => Math.floor((this.getNow() - run.startedAt) / this.msBetweenTicks) + run.headStart;
    const before = run.emitted;
    const behind = due() - before;
    if (behind > 1) {
      this.logger.log(`Behind schedule. elapsedRealTicks: ${before + behind} playerTicks: ${before} delta: ${behind}`);
    }
    // A subscriber may stop the clock, as the player does on the last tick. That also ends the catching up.
    while (this.run === run && run.emitted < due()) {
      const tick = this.nextTick;
      this.ticks.next(tick);
      this.nextTicks.next(tick + 1);
      run.emitted++;
    }
    if (run.emitted - before > 1) this.logger.log(`Ran ${run.emitted - before} ticks to catch up`);
  }

  /** On many systems the monotonic clock stops while the device sleeps. Only the wall clock shows that gap. */
  private noticeGap(run: Run): boolean {
    const [now, wallTime] = [this.getNow(), deviceTime()];
    const gap = Math.max(now - run.sampledAt, wallTime - run.sampledAtWallTime);
    run.sampledAt = now;
    run.sampledAtWallTime = wallTime;
    if (gap <= LONGEST_GAP) return false;
    this.logger.log(`The clock was silent for ${Math.round(gap)} ms. Pausing before tick ${this.nextTick}.`);
    this.stopRun();
    this.stalls.next();
    return true;
  }
}
