/*
 * Asks the ride to lengthen the current interval or to take an extension back, and tells the
 * screen when each is possible. A press changes no course here: it publishes a tracking message
 * and sends a control message to the ride. The extension counts as made only when its commit is
 * reported back, and that report sets or clears the single extension that can be undone. Both
 * availability checks rest on the tick under way, so both are false before the first played tick
 * and after the end.
 */
import { trackedAction } from '@app/core/messages/trackedAction';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { ExtendInterval } from '@app/formats/workout-file/extensions';
import { makeAutoObservable } from 'mobx';
import { canExtendInterval } from '../course/courseRules';
import { WorkoutPlayerControlMessageType } from '../messages';
import type { ControllerServices } from './ControllerServices';
import type { WorkoutPlayerController } from './WorkoutPlayerController';

const UNDO_SECONDS = 15;
/** In seconds. It takes riders longer to notice an extension for which they pressed no button. */
const UNDO_SECONDS_WITH_PEDAL_TO_EXTEND = 60;

/** Lengthens the warm-up or the cool-down, and takes that back. Observable. */
export class IntervalExtensions {
  mostRecentExtension: { readonly extension: ExtendInterval; readonly undoableUntil: number } | null = null;

  constructor(
    private readonly ride: WorkoutPlayerController,
    private readonly services: Pick<ControllerServices, 'messageBus' | 'memberSettingService'>,
  ) {
    // With deep set to false MobX observes only the reference in mostRecentExtension, so the
    // record must be replaced as a whole, not changed in place.
    makeAutoObservable(this, {}, { deep: false });
  }

  get isExtendIntervalAvailable(): boolean {
    const { course, playerStage, behavior } = this.ride;
    const tick = this.tickUnderWay;
    return course !== null && tick !== null && canExtendInterval(course, tick, playerStage, behavior.canExtendWarmup);
  }

  get isUndoExtendIntervalAvailable(): boolean {
    const tick = this.tickUnderWay;
    if (tick === null || !this.mostRecentExtension) return false;
    const { extension, undoableUntil } = this.mostRecentExtension;
    // Both limits must hold. The deadline is inclusive, the end of the added stretch is not: an
    // extension of 300 seconds from tick 60 can be undone through 75, one of 10 seconds only
    // through 69.
    return tick <= undoableUntil && tick < extension.start + extension.duration;
  }

  extendCurrentInterval(bySeconds: number): void {
    this.ride.logger.logWithoutIndexing(`extendCurrentInterval ${JSON.stringify({ bySeconds })}`);
    this.request(false, bySeconds);
  }

  undoExtendInterval(): void {
    this.ride.logger.logWithoutIndexing('undoExtendInterval');
    this.request(true, 0);
  }

  onExtendIntervalCommitted(extension: ExtendInterval): void {
    if (this.ride.lastPlayedTick === null) {
      return this.ride.logger.logWithIndexing('The player should be started before any extensions are committed.');
    }
    // The setting is read at the commit and only the deadline is kept, so a later change of the
    // setting does not move it.
    const isPedalToExtend = this.services.memberSettingService.value(MemberSettingKey.PedalToExtendWorkout);
    const undoableUntil = extension.start + (isPedalToExtend ? UNDO_SECONDS_WITH_PEDAL_TO_EXTEND : UNDO_SECONDS);
    // A committed undo clears the record, so it cannot be undone itself. A further extension
    // replaces the one before.
    this.mostRecentExtension = extension.undo ? null : { extension, undoableUntil };
  }

  /** The tick that is shown. Null before the first played tick and after the end of the ride. */
  private get tickUnderWay(): number | null {
    const { lastPlayedTick, isWorkoutEndedByAnyMeans, tickToDisplay } = this.ride;
    return lastPlayedTick === null || isWorkoutEndedByAnyMeans ? null : tickToDisplay;
  }

  private request(undo: boolean, duration: number): void {
    const { course, lastPlayedTick, tickToDisplay: tick, behavior, logger } = this.ride;
    if (lastPlayedTick === null) {
      return logger.logWithIndexing(
        "Can't extend interval until the ride is started. This method should have not been called.",
      );
    }
    if (tick === null) {
      const what = undo ? 'undo an interval extension' : 'extend an interval';
      return logger.logWithIndexing(`tickToDisplay is null -- it doesn't make sense to ${what}.`);
    }
    if (course) {
      const name = trackedNameAt(course, tick);
      // Rounded to whole minutes: 300 seconds are tracked as 5. An undo is tracked without
      // minutes.
      const minutes = String(Math.round(duration / 60));
      void this.services.messageBus.publish(undo ? trackedAction(`${name}Undo`) : trackedAction(name, minutes));
    }
    this.ride.send({
      type: WorkoutPlayerControlMessageType.ExtendIntervalRequested,
      undo,
      duration,
      requestedAtTick: tick,
      isWarmupExtendable: behavior.canExtendWarmup,
    });
  }
}

function trackedNameAt(course: CourseReader, tick: number): string {
  if (course.isInExtendableWarmupInterval(tick)) return 'RideWarmupExtended';
  return course.isInExtendableCooldownInterval(tick) ? 'RideCooldownExtended' : 'RideIntervalExtended';
}
