/*
 * Turns changes of route, ride stage, dormancy and sensor interruption into calls that resume,
 * suspend or quieten the device service. init wires up these triggers and is meant to run once, as
 * its subscriptions are not kept for disposal. keepAwake and scheduleLightweight share one timer,
 * so the latest trigger decides. Their work passes through withDevices, which imports the device
 * layer on first use and queues what arrives meanwhile.
 */
import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { ITrainerInUse } from '@app/core/tracking/ClientSettingsTracking';
import { PlayerStageType } from '@app/core/training/playerStage';
import type { Devices } from '@app/devices/Devices';
import type { Device } from '@app/devices/model/Device';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { isAndroid } from '@platform/device/startFlags';
import { reaction, when } from 'mobx';
import { ApplicationStateService } from '../application-state/ApplicationStateService';

/** Searching drains batteries, so it stops this many milliseconds after the last screen that needed it. */
export const LIGHTWEIGHT_DELAY = 120_000;
const ROUTES_WITH_DEVICES: readonly string[] = [ROUTES.DEVICES, ROUTES.WORKOUT_PLAYER];

/** Loads the device layer when it is first needed, and searches for devices only while a screen or a ride needs one. */
export class DeviceLifecycle implements ITrainerInUse {
  static readonly singleton = true;

  /**
   * Stays null until the layer has loaded. The getters below read it without starting a load, so
   * they answer null or undefined until then.
   */
  private devices: Devices | null = null;
  /**
   * Callers that arrive during a load share this promise. A failed load sets it back to null, so
   * the next call tries again.
   */
  private loading: Promise<Devices> | null = null;
  /**
   * Keeps its last value when the rider leaves the player, which is why isRiding checks the route
   * as well.
   */
  private stage: PlayerStageType | undefined;
  private lightweightTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly container = inject(Container),
    private readonly applicationState = inject(ApplicationStateService),
    private readonly navigation = inject(NavigationService),
    private readonly sync = inject(ISyncServiceType),
    private readonly messageBus = inject(MessageBus),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceLifecycle'),
  ) {}

  init(): void {
    // A reaction skips the value it starts with, so an application that is awake at launch does
    // not load the device layer here.
    reaction(
      () => this.applicationState.isDormant,
      (isDormant) => this.withDevices(({ service }) => (isDormant ? service.suspend() : service.resume())),
    );
    // Runs once and then disposes of itself, so the radios are not started again when the second
    // condition also comes true.
    when(
      // A rider who opens the devices or a workout does not wait for the first synchronisation to end.
      () => this.sync.isPrimeSyncComplete || this.showsDevices,
      () => this.withDevices((devices) => devices.startRadios()),
    );
    reaction(
      () => this.navigation.currentRoute,
      () => this.onRouteChanged(),
    );
    this.messageBus.subscribe(MessageTypes.RideStageChanged, ({ stage }) => this.onStageChanged(stage.stage));
  }

  get lastActiveTrainer(): Device | null {
    return this.devices?.model.lastActiveTrainer ?? null;
  }

  getUserConfiguration(trainer: Device) {
    return this.devices?.trainerModes.getUserConfiguration(trainer);
  }

  private get showsDevices(): boolean {
    return ROUTES_WITH_DEVICES.includes(this.navigation.currentRoute);
  }

  private get isRiding(): boolean {
    return this.navigation.currentRoute === ROUTES.WORKOUT_PLAYER && this.stage === PlayerStageType.Running;
  }

  private onRouteChanged(): void {
    if (this.showsDevices) this.keepAwake();
    else this.scheduleLightweight();
    this.updateLostDeviceDetection();
  }

  /**
   * Stages other than these two are remembered but leave the timer as it is.
   */
  private onStageChanged(stage: PlayerStageType | undefined): void {
    this.stage = stage;
    if (stage === PlayerStageType.Paused) this.keepAwake();
    if (stage === PlayerStageType.Running) this.scheduleLightweight();
  }

  /**
   * When a sensor is back during a paused ride on the player, neither condition holds and the
   * search goes on. In a running ride, or away from the device screens, the delay starts again.
   */
  private onInterruptionChanged(isInterrupted: boolean): void {
    if (isInterrupted) this.keepAwake();
    else if (this.isRiding || !this.showsDevices) this.scheduleLightweight();
  }

  /**
   * Does nothing before the layer has loaded, so load calls it again for the route that is current
   * by then.
   */
  private updateLostDeviceDetection(): void {
    this.devices?.service.ant.setDoLostDeviceDetection(isAndroid && this.navigation.currentRoute === ROUTES.DEVICES);
  }

  private keepAwake(): void {
    // Without this, a timer set by an earlier screen could still stop the search after it was
    // resumed.
    clearTimeout(this.lightweightTimer);
    this.withDevices(({ service }) => service.resume());
  }

  private scheduleLightweight(): void {
    // Each call starts the full delay anew: a second call 100 seconds after the first means
    // lightweight mode at 220 seconds, not at 120.
    clearTimeout(this.lightweightTimer);
    const goLightweight = async ({ service, model }: Devices) => {
      // A ride that has lost a sensor needs the search to find it again. When it is back, this is scheduled anew.
      if (!this.isRiding || !model.atLeastOneDeviceInterrupted) await service.goLightweight();
    };
    this.lightweightTimer = setTimeout(() => this.withDevices(goLightweight), LIGHTWEIGHT_DELAY);
  }

  /** Work starts in the order of these calls, also while the code is still loading. */
  private withDevices(work: (devices: Devices) => Promise<void>): void {
    this.loading ??= this.load().catch((failure: unknown) => {
      this.loading = null;
      throw failure;
    });
    // Callbacks start in the order they were added, but one does not wait for the promise of the
    // one before. The catch at the end covers both loading and the work, since callers do not wait
    // for a result.
    this.loading.then(work).catch((failure: unknown) => this.logger.log('The devices did not respond:', failure));
  }

  private async load(): Promise<Devices> {
    // The import at the top is of the type alone, so the device code is fetched only when this
    // line runs.
    const devices = this.container.get((await import('@app/devices/Devices')).Devices);
    // Has to be set before the next call, which reads this field.
    this.devices = devices;
    this.updateLostDeviceDetection();
    reaction(
      () => devices.model.atLeastOneDeviceInterrupted,
      (isInterrupted) => this.onInterruptionChanged(isInterrupted),
    );
    return devices;
  }
}
