/*
 * Carries one visit to the player from the route's parameters to a view model, and undoes it when
 * the visit ends. init registers the visit, gathers the ride's arguments and the slots, creates
 * the controller and wraps it in the view model that observers wait for. dispose aborts a signal
 * that init checks between its steps, so a ride that arrives late is given up instead of shown.
 * The signal stays aborted, so a disposed visit cannot load again.
 */
import { ContainerType } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { BackHandlerService, WORKOUT_PLAYER } from '@app/navigation/BackHandlerService';
import { isWorkoutPlayerWorkoutIdParams, ROUTES, type WorkoutPlayerParams } from '@app/navigation/routes';
import { initControllerFactory } from '@app/player/controllerFactory';
import type { RideArgs } from '@app/player/rideArguments';
import { PostRampTest, PostWorkoutDetails, WorkoutSurveyOverlay } from '@app/slots/afterRide';
import { ChooseDeviceNotice, DeviceQuickActionsBottomSheet } from '@app/slots/devices';
import { KestrelWorkflowSteps, PostWorkoutDetectionBlock } from '@app/slots/ftpDetection';
import { NewFTP, NoPowerDataSheet } from '@app/slots/ridePrompts';
import { CalendarCompletedWorkoutDetails } from '@app/slots/rides';
import { SettingsPanel } from '@app/slots/settings';
import { makeObservable, observableRef, runInAction } from 'mobx';
import { keepAwake, logBatteryInfo } from '../background/keepAwake';
import { leavePlayer } from '../ending/leavePlayer';
import { PlayerServices } from './PlayerServices';
import { WorkoutPlayerViewModel } from './WorkoutPlayerViewModel';

/**
 * These are preloaded together with the ride's arguments, so the ride waits for them, and one
 * failed preload makes init fail.
 */
export const SLOTS_OF_A_RIDE = [
  NewFTP,
  NoPowerDataSheet,
  ChooseDeviceNotice,
  DeviceQuickActionsBottomSheet,
  SettingsPanel,
  WorkoutSurveyOverlay,
  PostWorkoutDetails,
  CalendarCompletedWorkoutDetails,
  PostRampTest,
  PostWorkoutDetectionBlock,
  KestrelWorkflowSteps,
];

/** One visit of the player's route. It loads the ride, and gives it up again whenever the rider leaves. Observable. */
export class PlayerVisit {
  /** Null until the ride is loaded. */
  viewModel: WorkoutPlayerViewModel | null = null;

  private readonly services: PlayerServices;
  private readonly left = new AbortController();
  private letSleep: (() => void) | null = null;

  constructor(
    private readonly container = inject(ContainerType),
    private readonly backHandlers = BackHandlerService.getInstance(),
  ) {
    this.services = container.build(PlayerServices);
    makeObservable(this, { viewModel: observableRef });
  }

  /** May be called again after it has failed. */
  async init(params: WorkoutPlayerParams): Promise<void> {
    const { services } = this;
    const { signal } = this.left;
    // A second attempt after a failure finds letSleep set, and so does not register the back
    // handler or the wake hold twice.
    if (!this.letSleep) this.arrive();
    const [args, is24HourTimeFormat] = await Promise.all([
      this.rideArgsOf(params),
      services.platform.is24HourTimeFormat(),
      ...SLOTS_OF_A_RIDE.map((slot) => slot.preload()),
    ]);
    // The visit may have been disposed during the wait. No controller exists yet, so there is
    // nothing to give back.
    if (signal.aborted) return;

    // After a departure a failure concerns nobody: it is swallowed, and the missing controller
    // ends the method below. Any other failure goes to the caller, who may try again.
    const controller = await initControllerFactory(this.container)(args, signal).catch((failure: unknown) => {
      if (!signal.aborted) throw failure;
    });
    if (!controller) return;
    // Until the view model exists, this method has to dispose the controller itself, both when the
    // rider has left and when the workout cannot be fetched.
    try {
      const workout = controller.workoutId === null ? null : await services.workouts.get(controller.workoutId);
      if (signal.aborted) return controller.dispose();
      const viewModel = new WorkoutPlayerViewModel(controller, workout ?? null, services, is24HourTimeFormat);
      runInAction(() => (this.viewModel = viewModel));
    } catch (failure) {
      controller.dispose();
      throw failure;
    }
  }

  leave(): void {
    leavePlayer(this.services);
  }

  /**
   * May come before, during or after the load, hence the optional calls. An init that is still
   * waiting sees the aborted signal and disposes its own controller.
   */
  dispose(): void {
    this.left.abort();
    this.backHandlers.unsubscribe(WORKOUT_PLAYER);
    this.letSleep?.();
    this.viewModel?.dispose();
    this.services.ridesUnderWay.setPlayerOpen(false);
    void this.services.messageBus.publish({ type: MessageTypes.PowerSavingStop });
  }

  private arrive(): void {
    // The newest handler takes a press, so this one is registered before any prompt of the ride can open.
    this.backHandlers.subscribe(WORKOUT_PLAYER, () => this.onBack());
    this.letSleep = keepAwake(this.services);
    this.services.ridesUnderWay.setPlayerOpen(true);
    logBatteryInfo(this.services);
  }

  /**
   * A route on top of the player is closed first. On the player itself the view model decides, but
   * while the ride loads, or after loading has failed, there is none and Back leaves at once.
   */
  private onBack(): void {
    const { navigation } = this.services;
    if (navigation.currentRoute !== ROUTES.WORKOUT_PLAYER) navigation.goBack();
    else if (this.viewModel) this.viewModel.handleBack();
    else this.leave();
  }

  private async rideArgsOf(params: WorkoutPlayerParams): Promise<RideArgs> {
    // Without a workout's id, the id in the parameters is that of a ride record, and the ride is
    // opened from this record. Only a new ride needs the checks and the member's FTP below.
    if (!isWorkoutPlayerWorkoutIdParams(params)) return { workoutRecordId: params.id };
    const { id: workoutId, plannedActivityId = null, shouldMockRide } = params;
    const workout = await this.services.workouts.get(workoutId);
    if (!workout) throw new Error(`Workout does not exist. ID: ${workoutId}`);
    if (workout.ftpMultiplier === null) throw new Error(`ftpMultiplier is null. ID: ${workoutId}`);
    const basedOnFtp = this.services.members.loggedInMember.ftp;
    return { workoutId, basedOnFtp, plannedActivityIdToAssociate: plannedActivityId, shouldMockRide };
  }
}
