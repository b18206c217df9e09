import { MessageTypes } from '@app/core/messages/MessageTypes';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { offerToResumeCrashedRide, repairCrashedRidesForAllMembers } from '@app/shell/launch/crashedRides';
import { syncAtEverySignIn } from '@app/shell/launch/synchronisation';
import { Scheduler, SynchronousScheduler, SyncPauses } from '@app/sync/pacing';
import moment from 'moment';
import { robin } from '../service';
import { newTestDisk, openTestDevice, type TestDevice, type TestDisk } from '../testDevice';
import { Line } from './Line';
// The application loads these on demand. They are here from the start, so that no time passes while they load.
import '@app/devices/Devices';
import '@app/player/CrashedRideRepair';
import '@app/sync/actions';
import '@app/sync/logs/logActions';
import '@app/sync/pictures/ImageGenerationAction';
import 'moment/locale/en-gb';
import type { SimulatedService } from './SimulatedService';
import { SAME_TIME } from './Told';
import { Machine, type World } from './World';

export type Rider = typeof robin;

/** A device with its disk, on which the application is started, ended and used. */
export class SimulatedDevice {
  readonly line: Line;
  clockError = 0;
  /** Who has signed in last, or has tried to. */
  rider: Rider = robin;
  /** All who have signed in here. Changes that a rider left unsent are sent at the next sign-in. */
  readonly riders = new Set<Rider>();
  private machine!: Machine;
  private current!: TestDevice;

  private constructor(
    readonly name: string,
    private readonly world: World,
    private readonly service: SimulatedService,
    readonly disk: TestDisk,
  ) {
    this.line = new Line(world, () => this.end());
  }

  static async buy(
    name: string,
    world: World,
    service: SimulatedService,
    database?: Uint8Array,
  ): Promise<SimulatedDevice> {
    const device = new SimulatedDevice(name, world, service, await newTestDisk({ workouts: true, database }));
    await device.start();
    return device;
  }

  get isOn(): boolean {
    return this.machine.isOn;
  }

  /** Whether the application's clock is right, by itself or because the web service has told the time. */
  get knowsTime(): boolean {
    return Math.abs(this.machine.run(() => moment.now()) - this.world.now) < SAME_TIME;
  }

  get isSignedIn(): boolean {
    return this.app.login.isLoggedIn;
  }

  get app(): TestDevice {
    return this.current;
  }

  /** Starts the application in the order of a real launch. */
  async start(): Promise<void> {
    this.machine = new Machine((config) => this.line.send(config));
    this.machine.clockError = this.clockError;
    await this.use(async () => {
      const configure = (container: TestDevice['container']) => {
        container.rebind(Scheduler).to(SynchronousScheduler).asSingleton();
        container.get(SyncPauses).retry = new SyncPauses().retry;
      };
      const app = (this.current = await openTestDevice(this.service.apiAddress, this.disk, { configure }));
      app.network.setConnected(!this.line.isCut);
      await app.credentials.init();
      await repairCrashedRidesForAllMembers(app.container);
      await app.settings.load();
      syncAtEverySignIn(app.container);
      const isKnown = app.credentials.isAuthorized;
      // By a clock that is months ahead, the days without the web service are over.
      if (!(await app.login.autoLogIn()) && isKnown && this.knowsTime)
        this.world.faults.push(`The ${this.name} does not let its rider in`);
      offerToResumeCrashedRide(app.container);
    });
  }

  /** The rides that wait to be sent, of all who have signed in here. */
  async unsentRides() {
    const filter = { isSynchronized: false };
    return (await this.use(({ container }) => container.get(WorkoutRecordRepository).all({ filter }))) ?? [];
  }

  async signIn(rider: Rider): Promise<void> {
    await this.use(async ({ login }) => {
      await login.logout();
      await login.login(rider.member.Username, rider.password);
    });
    this.rider = rider;
    if (this.isSignedIn) this.riders.add(rider);
  }

  /** Ends the application in the middle of whatever it does. */
  end(): void {
    this.world.switchOff(this.machine);
  }

  setClock(error: number): void {
    this.clockError = error;
    this.machine.clockError = error;
  }

  setConnected(isConnected: boolean): void {
    this.line.isCut = !isConnected;
    this.machine.run(() => this.app.network.setConnected(isConnected));
  }

  /** The rider puts the device away, and takes it up again when that time is over. */
  async rest(milliseconds: number): Promise<void> {
    await this.use(({ bus }) => bus.publish({ type: MessageTypes.AppDeactivated }));
    await this.world.pass(milliseconds);
    await this.use(({ bus }) => bus.publish({ type: MessageTypes.AppActivated }));
  }

  use<Result>(work: (app: TestDevice) => Promise<Result>, patience?: number): Promise<Result | undefined> {
    return this.world.until(
      this.machine.run(() => work(this.current)),
      patience,
    );
  }
}
