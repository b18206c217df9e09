import type { Container } from '@app/core/container/Container';
import type { Workout } from '@app/domain/workouts/Workout';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { takeUntil } from 'rxjs';
import { ControllerServices } from './controller/ControllerServices';
import { WorkoutPlayerController } from './controller/WorkoutPlayerController';
import { WorkoutPlayerControlMessageType } from './messages';
import { PlayerFactory } from './PlayerFactory';
import { isWorkoutArgs, type RideArgs } from './rideArguments';

/** The signal ends the wait for the synchronisation to stop. The caller disposes the controller. */
export type ControllerFactory = (args: RideArgs, signal?: AbortSignal) => Promise<WorkoutPlayerController>;

/** The one place where a ride is put together: its engine, its controller, and the messages between the two. */
export function initControllerFactory(container: Container): ControllerFactory {
  const playerFactory = container.get(PlayerFactory);
  const workouts = container.get(IWorkoutServiceType);

  return async (args, signal) => {
    const services = container.build(ControllerServices);
    await services.init();
    const ride = await playerFactory.prepareRide(args);
    // A resumed ride is in use from here on, until its player ends.
    const player = playerFactory.makeInProcessPlayer(ride);
    const { workoutId } = ride.initResult.workout;
    let level: Awaited<ReturnType<Workout['loadLevel']>> | undefined;
    try {
      level = await (await workouts.get(workoutId))?.loadLevel();
      await playerFactory.waitForSyncToStop(signal);
    } catch (failure) {
      player.onControlMessage({ type: WorkoutPlayerControlMessageType.Dispose });
      throw failure;
    }

    const controller = new WorkoutPlayerController(
      {
        workoutId,
        memberFtp: ride.memberSnapshot.ftp,
        workoutRecordId: isWorkoutArgs(args) ? null : args.workoutRecordId,
        hasSavedPart: ride.initResult.hasSavedPart,
        progressionId: level?.progressionId,
      },
      services,
    );
    if (ride.shouldMockRide) controller.countdown.skipCountdown();
    // The devices come last, because a rider who is pedalling already starts the ride with the first reading.
    controller.listenToPlayer(player.messages$);
    controller.controlMessages
      .pipe(takeUntil(player.disposer$))
      .subscribe((message) => player.onControlMessage(message));
    controller.listenToDevices(player.deviceState$);
    return controller;
  };
}
