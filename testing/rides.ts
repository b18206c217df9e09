import { TrainerMode } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { writeWorkoutFile } from '@app/formats/workout-file/writeWorkoutFile';
import { ActiveDeviceSubject } from '@app/player/ActiveDeviceSubject';
import type { WorkoutPlayerControlMessage, WorkoutPlayerOutputMessage } from '@app/player/messages';
import { NO_READINGS, type PlayerDeviceState } from '@app/player/PlayerDeviceState';
import { PlayerFactory } from '@app/player/PlayerFactory';
import type { RideArgs } from '@app/player/rideArguments';
import type { ManualTime } from './ManualTime';
import type { TestDevice } from './testDevice';

type Device = Pick<TestDevice, 'container'>;

export const TEST_WORKOUT_ID = 9_000_001;

/**
 * A flat stretch of a workout. One without a name is no interval, as a warm-up or a cool-down. In a "free" one the rider
 * sets the pace.
 */
export type Stretch = readonly [seconds: number, ftpPercent: number, name?: string, pace?: 'free'];

export function workoutFileOf(stretches: readonly Stretch[]): string {
  let end = 0;
  const spans = stretches.map(([seconds, ftpPercent, name, pace]) => ({
    start: end,
    end: (end += seconds),
    ftpPercent,
    name,
    pace,
  }));
  const ergAfterwards = { type: TrainerMode.Erg, ergModeData: { power: 50 }, standardModeData: null };
  const roadMeanwhile = { type: TrainerMode.Standard, ergModeData: null, standardModeData: { level: 3 } };
  return writeWorkoutFile({
    sparsePoints: spans.flatMap((span) => [span.start, span.end].map((seconds) => ({ ...span, seconds }))),
    realIntervals: [{ start: 0, end, name: 'Workout' }, ...spans].flatMap(({ name, ...span }) =>
      name ? [{ ...span, name, isFake: false, isTest: false }] : [],
    ),
    trainerModes: spans
      .filter(({ pace }) => pace)
      .flatMap((span) => [
        { ...roadMeanwhile, tick: span.start },
        { ...ergAfterwards, tick: span.end },
      ]),
    workoutTexts: [],
    cooldownTextStart: null,
  });
}

/** Adds a workout to a device whose disk holds the packaged workouts. */
export async function installWorkout({ container }: Device, stretches: readonly Stretch[], id = TEST_WORKOUT_ID) {
  const file = workoutFileOf(stretches);
  const workouts = container.get(WorkoutRepository);
  const template = await workouts.find(RAMP_TEST_ID);
  await workouts.saveWithWorkoutFileContents({ ...template, id, name: 'Test Piece', type: 0 }, file);
}

/** Sets what the player reads from the sensors, without any device. */
export function setReadings({ container }: Device, readings: Partial<PlayerDeviceState>): void {
  const isPowerAvailable = typeof readings.instantaneousPower === 'number';
  container.get(ActiveDeviceSubject).deviceState$.next({
    ...NO_READINGS,
    isPowerAvailable,
    isPedalingAvailable: isPowerAvailable || typeof readings.cadence === 'number',
    powerSource: isPowerAvailable ? 'Test Meter' : null,
    ...readings,
  });
}

/** The record and the file of a ride, as the disk holds them. */
export async function storedRide({ container }: Device, id: string) {
  const record = await container.get(WorkoutRecordRepository).find(id);
  return { record, ...(await container.get(ActivityDataService).readData(id)) };
}

/** Loads a ride into the engine alone, without a controller. The device's clock must be bound to `time`. */
export async function loadRide(device: Device, time: ManualTime, args: RideArgs) {
  const factory = device.container.get(PlayerFactory);
  const prepared = await factory.prepareRide(args);
  const player = factory.makeInProcessPlayer(prepared);
  const messages: WorkoutPlayerOutputMessage[] = [];
  player.messages$.subscribe((message) => messages.push(message));
  return {
    id: prepared.initResult.guid,
    player,
    messages,
    /** Resolves when the disk has been offered what the message brought about. */
    send(message: WorkoutPlayerControlMessage): Promise<void> {
      player.onControlMessage(message);
      time.advance(0);
      return player.written;
    },
    /** Lets the seconds pass, each offered to the disk before the next. */
    async pass(seconds: number, beforeEach?: () => void): Promise<void> {
      for (let second = 0; second < seconds; second++) {
        beforeEach?.();
        time.advance(1000);
        await player.written;
      }
    },
  };
}
