import { inject } from '@app/core/container/inject';
import { TrainerMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { Devices } from '@app/devices/Devices';
import { ActiveDeviceModel } from '@app/devices/readings/ActiveDeviceModel';
import { DeviceTiltController } from '@app/devices/trainer/DeviceTiltController';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { TrainerModeTransition } from '@app/formats/workout-file/WorkoutFile';
import { runInAction } from 'mobx';
import { combineLatest, concatMap, map, merge, type Observable, skip, take, takeUntil, withLatestFrom } from 'rxjs';
import { toRedIvePrecision } from '../course/courseRules';
import { WattlinkCalculator } from './WattlinkCalculator';

const STEEPEST_TILT = 19;
const AVERAGED_SECONDS = [5, 10, 20];

/** What the player writes to its log after every tick. */
export interface TrainerControl {
  readonly mostRecentWattlinkLog: string | null;
  readonly mostRecentPowerMeterAndTrainerDifferencesLog: string | null;
}

export interface ITrainerControlFactory {
  /** From this call on, trainer control follows the ride by itself, until the ride is disposed. */
  makeTrainerControl(
    course$: Observable<CourseReader>,
    nextTick$: Observable<number>,
    willTick$: Observable<{ readonly tick: number }>,
    disposed$: Observable<unknown>,
  ): TrainerControl;
}

export class TrainerControlFactory implements ITrainerControlFactory {
  static readonly singleton = true;

  constructor(
    readonly logger: ITaggedLogger = inject(TaggedLogger, 'TrainerControl'),
    readonly model = inject(Devices).model,
    readonly readings = inject(ActiveDeviceModel),
    readonly tilt = inject(DeviceTiltController),
    readonly wattlink = inject(WattlinkCalculator),
    readonly session = inject(Devices).trainerModes,
  ) {}

  makeTrainerControl(
    course$: Observable<CourseReader>,
    nextTick$: Observable<number>,
    willTick$: Observable<{ readonly tick: number }>,
    disposed$: Observable<unknown>,
  ): TrainerControl {
    const control = new RideControl(this);
    const position$ = combineLatest([course$, nextTick$]);
    const start$ = position$.pipe(
      take(1),
      map(
        ([course, nextTick]) =>
          () =>
            control.onStart(nextTick, course),
      ),
    );
    const change$ = position$.pipe(
      skip(1),
      map(
        ([course, nextTick]) =>
          () =>
            control.aim(nextTick - 1, course),
      ),
    );
    const tick$ = willTick$.pipe(
      withLatestFrom(
        course$,
        ({ tick }, course) =>
          () =>
            control.onTick(tick, course),
      ),
    );
    const end$ = disposed$.pipe(map(() => () => this.session.clearWorkoutTrainerMode()));
    merge(merge(start$, change$, tick$).pipe(takeUntil(disposed$)), end$)
      .pipe(concatMap((handler) => this.runLater(handler)))
      .subscribe({
        error: (failure: unknown) => {
          this.logger.logWithIndexing(`Uncaught error in trainerControl event handlers. ${toJson(failure)}`);
          throw failure;
        },
        complete: () =>
          this.logger.logWithoutIndexing(
            'trainerControl event handlers complete. This should happen very soon after closing the player.',
          ),
      });
    return control;
  }

  /** A handler runs after the player has dispatched its tick, and as one action, so the trainer gets one command for it. */
  private runLater(handler: () => void): Promise<void> {
    return Promise.resolve()
      .then(() => runInAction(handler))
      .catch((failure: unknown) => this.logger.logWithoutIndexing(`Error in Promise. ${toJson(failure)}`));
  }
}

/** Turns the course of one ride into the workout's trainer mode and tilt. It never talks to a device itself. */
class RideControl implements TrainerControl {
  mostRecentWattlinkLog: string | null = null;
  mostRecentPowerMeterAndTrainerDifferencesLog: string | null = null;
  /** The meter's watts minus the trainer's, newest first. */
  private differences: readonly number[] = [];
  /** What power matching adds to the target since the last tick. */
  private offset = 0;

  constructor(private readonly services: Omit<TrainerControlFactory, 'makeTrainerControl'>) {}

  /** The workout may be resumed in its middle. */
  onStart(nextTick: number, course: CourseReader): void {
    const { session, tilt, logger } = this.services;
    if (course.isFreeRide) {
      session.setWorkoutTrainerModeToTestMode();
      logger.logWithoutIndexing('setWorkoutTrainerModeToTestMode because workout is a free ride');
    } else {
      const { watts } = targetAt(course, nextTick);
      logger.logWithoutIndexing(`Initializing trainerMode: Erg ${watts}`);
      session.setWorkoutTrainerModeToErg(watts);
    }
    tilt.setTiltPercentage(0);
  }

  onTick(tick: number, course: CourseReader): void {
    const { wattlink, logger } = this.services;
    const { ahead, isInCourse } = this.lookAhead(tick, course);
    const { watts, percent } = targetAt(course, ahead);
    const previous = targetAt(course, Math.max(0, isInCourse ? ahead - 1 : ahead));
    this.offset = wattlink.calculateWattlinkOffset(previous.watts, percent);
    try {
      this.aim(tick, course);
      this.describeTick(watts);
    } catch (failure) {
      logger.logWithoutIndexing(`onTick error. ${String(failure)}`);
    }
  }

  /** Sets the target at this place of the course. The rider may change either while no tick is played. */
  aim(tick: number, course: CourseReader): void {
    const { session, tilt, wattlink } = this.services;
    const { ahead, isInCourse } = this.lookAhead(tick, course);
    const { watts, percent } = targetAt(course, ahead);
    const transition = course.trainerModeTransitionAtTick(ahead);
    if (!isErgAt(course, ahead)) session.setWorkoutTrainerModeToTestMode();
    else if (transition) session.setWorkoutTrainerModeToErg(transition.ergModeData?.power ?? watts);
    else if (isInCourse || !session.isWorkoutInErgMode) {
      if (watts + this.offset < 0) {
        wattlink.resetWattlink();
        this.offset = 0;
      }
      session.setWorkoutTrainerModeToErg(watts + this.offset);
    }
    tilt.setTiltPercentage(tiltFor(percent));
  }

  /** The trainer needs time to follow a command, so it is told now what is due when that time has passed. */
  private lookAhead(tick: number, course: CourseReader): { ahead: number; isInCourse: boolean } {
    const end = course.sparsePoints.at(-1)?.seconds ?? 0;
    const ahead = Math.max(0, tick + this.services.model.trainerTimeOffset);
    return { ahead: Math.min(ahead, end), isInCourse: ahead <= end };
  }

  private describeTick(watts: number): void {
    const meter = this.services.readings.power;
    const trainer = this.services.model.trainerWithWattlink?.power ?? null;
    this.mostRecentWattlinkLog = [
      `Workout: ${watts}`,
      `Adjusted: ${Math.floor(watts + this.offset)}`,
      `Offset: ${this.offset}`,
      `Power Meter: ${meter}`,
      `Trainer Power: ${trainer}`,
    ].join('\t');

    this.mostRecentPowerMeterAndTrainerDifferencesLog = null;
    if (meter === null || trainer === null) return;
    this.differences = [meter - trainer, ...this.differences].slice(0, Math.max(...AVERAGED_SECONDS));
    const averages = AVERAGED_SECONDS.map((seconds) => {
      const sum = this.differences.slice(0, seconds).reduce((total, each) => total + each);
      return `${seconds} sec ${sum / seconds}`;
    });
    // Readers of the log files expect the closing brace.
    this.mostRecentPowerMeterAndTrainerDifferencesLog = `Wattlink Average - ${averages.join(', ')}}`;
  }
}

function targetAt(course: CourseReader, tick: number): { watts: number; percent: number } {
  const { rightWatts, rightPercent } = toRedIvePrecision(course.targetPowerAtTickUnrounded(tick));
  return { watts: rightWatts ?? 0, percent: rightPercent ?? 0 };
}

/** The latest transition decides, because a seek, a resumed ride or the look-ahead itself may skip the tick of one. */
function isErgAt(course: CourseReader, tick: number): boolean {
  let latest: TrainerModeTransition | null = null;
  for (const transition of course.trainerModes) {
    if (transition.tick <= tick && transition.tick > (latest?.tick ?? -Infinity)) latest = transition;
  }
  return latest ? latest.type === TrainerMode.Erg : !course.isFreeRide;
}

/** The bicycle starts to climb at 80 % of FTP, by one percent of grade for every five of FTP. */
function tiltFor(percentOfFtp: number): number {
  return percentOfFtp < 80 ? 0 : Math.min((percentOfFtp - 75) / 5, STEEPEST_TILT);
}

function toJson(failure: unknown): string {
  return JSON.stringify(failure instanceof Error ? { name: failure.name, message: failure.message } : failure);
}
