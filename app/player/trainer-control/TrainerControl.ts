import { inject } from '@app/core/container/inject';
import { TrainerMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { Devices } from '@app/devices/Devices';
import { ActiveDeviceModel } from '@app/devices/readings/ActiveDeviceModel';
import { DeviceTiltController } from '@app/devices/trainer/DeviceTiltController';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { TrainerModeTransition } from '@app/formats/workout-file/WorkoutFile';
import { runInAction } from 'mobx';
import { concatMap, map, merge, type Observable, take, takeUntil, withLatestFrom } from 'rxjs';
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
    willTick$: Observable<{ readonly tick: number }>,
    disposed$: Observable<unknown>,
  ): TrainerControl {
    const control = new RideControl(this);
    const start$ = course$.pipe(
      take(1),
      map((course) => () => control.onStart(course)),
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
    merge(merge(start$, tick$).pipe(takeUntil(disposed$)), end$)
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

  constructor(private readonly services: Omit<TrainerControlFactory, 'makeTrainerControl'>) {}

  onStart(course: CourseReader): void {
    const { session, tilt, logger } = this.services;
    if (course.isFreeRide) {
      session.setWorkoutTrainerModeToTestMode();
      logger.logWithoutIndexing('setWorkoutTrainerModeToTestMode because workout is a free ride');
    } else {
      const { watts } = targetAt(course, 0);
      logger.logWithoutIndexing(`Initializing trainerMode: Erg ${watts}`);
      session.setWorkoutTrainerModeToErg(watts);
    }
    tilt.setTiltPercentage(0);
  }

  onTick(tick: number, course: CourseReader): void {
    const { session, tilt, wattlink, model, logger } = this.services;
    // The trainer needs time to follow a command, so it is told now what is due when that time has passed.
    const end = course.sparsePoints.at(-1)?.seconds ?? 0;
    const inCourse = tick + model.trainerTimeOffset <= end;
    const ahead = Math.min(tick + model.trainerTimeOffset, end);
    const { watts, percent } = targetAt(course, ahead);

    let transition: TrainerModeTransition | null;
    try {
      transition = course.trainerModeTransitionAtTick(ahead);
    } catch (failure) {
      return logger.logWithoutIndexing(`onTick error. ${String(failure)}`);
    }
    const isErg = isErgAt(course, ahead);
    if (!isErg) session.setWorkoutTrainerModeToTestMode();
    else if (transition || !session.isWorkoutInErgMode) {
      session.setWorkoutTrainerModeToErg(transition?.ergModeData?.power ?? watts);
    }

    const previous = targetAt(course, Math.max(0, inCourse ? ahead - 1 : ahead));
    const offset = wattlink.calculateWattlinkOffset(previous.watts, percent);
    let adjusted = watts + offset;
    if (inCourse && isErg && !transition) {
      if (adjusted < 0) {
        wattlink.resetWattlink();
        adjusted = watts;
      }
      session.setWorkoutTrainerModeToErg(adjusted);
    }
    tilt.setTiltPercentage(tiltFor(percent));
    this.describeTick(watts, adjusted, offset);
  }

  private describeTick(watts: number, adjusted: number, offset: number): void {
    const meter = this.services.readings.power;
    const trainer = this.services.model.trainerWithWattlink?.power ?? null;
    this.mostRecentWattlinkLog = [
      `Workout: ${watts}`,
      `Adjusted: ${Math.floor(adjusted)}`,
      `Offset: ${offset}`,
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
