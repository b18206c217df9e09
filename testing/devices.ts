/*
 * Provides sensors and trainers for tests in two ways. `connectSimulated` switches on one of the
 * app's own simulated devices, while `ScriptedRadio` takes the place of the Bluetooth connector
 * and advertises `ScriptedSensor` objects that the test drives itself. `connect` then waits for a
 * device of either kind to be discovered and connects it. Readings set on a scripted sensor reach
 * the app through its observable behaviour, and the commands sent to that behaviour end up in
 * arrays on the sensor.
 */
import type { Container } from '@app/core/container/Container';
import { SensorType, TrainerMode } from '@app/core/enumerations';
import { Devices } from '@app/devices/Devices';
import { DeviceConnector } from '@app/devices/discovery/DeviceConnector';
import type { Device } from '@app/devices/model/Device';
import { LowLevelDeviceState, lowLevelDisconnectStates } from '@app/devices/model/deviceStates';
import type { BLEBehavior, BLECharacteristic, BLEDevice } from '@app/devices/model/sides';
import type { TrainerModeCommand } from '@app/devices/model/trainerModes';
import { newConfig } from '@app/devices/simulated/simulatedConfigs';
import { AbstractBluetoothConnector } from '@app/devices/transports/connectors';
import { CreateFromBLECompositeDeviceFactory } from '@app/devices/transports/CreateFromBLECompositeDeviceFactory';
import type { SimulatedDeviceConfig } from '@app/domain/settings/MemberSettings';
import { makeAutoObservable, observable, runInAction, when } from 'mobx';
import { vi } from 'vitest';

/**
 * Adds a simulated device, switches it on and connects it as the rider would. That takes a second, which passes at once
 * under fake timers. `simulated.configure({ powerToReport })` changes what it reports from its next second on.
 */
export async function connectSimulated(
  container: Container,
  type = SensorType.Trainer,
  changes: Partial<SimulatedDeviceConfig> = {},
) {
  const manager = container.get(Devices).service.simulatedDeviceManager;
  const simulated = manager.createDeviceFromConfig({ ...newConfig(type), ...changes });
  await manager.turnOnDevice(simulated.id);
  return { simulated, device: await connect(container, simulated.id) };
}

/** Waits for the device to be discovered, and connects it as the rider would. */
export async function connect(container: Container, id: string): Promise<Device> {
  const { model } = container.get(Devices);
  // Has no time limit: a device that is never discovered keeps the test waiting here.
  await when(() => model.isDeviceDiscovered(id));
  const device = model.getDevice(id)!;
  container.get(DeviceConnector).userWantsDeviceConnected(device);
  // Under fake timers the clock stands still during the wait below, so the second has to be passed
  // here. A device that connected at once needs none.
  if (!device.isConnected && vi.isFakeTimers()) await vi.advanceTimersByTimeAsync(1000);
  await when(() => device.isConnected);
  return device;
}

type Readings = Pick<BLEBehavior, 'power' | 'cadence' | 'speed' | 'heartRate'>;
type CalibrationState = Pick<
  BLEBehavior,
  'isCalibrating' | 'isCalibrationReady' | 'zeroCalibrationResult' | 'spindownCalibrationResult'
>;
/**
 * Readings, `init` and `dispose` are left out because `makeBehavior` supplies them.
 */
export type SensorTraits = Omit<BLEBehavior, 'init' | 'dispose' | keyof Readings>;

export const POWER_METER: SensorTraits = { sensorType: SensorType.Power, supportsPower: true, supportsCadence: true };
export const HEART_RATE_STRAP: SensorTraits = { sensorType: SensorType.HeartRate, supportsHeartRate: true };
export const TRAINER: SensorTraits = {
  sensorType: SensorType.Trainer,
  isTrainer: true,
  supportsPower: true,
  supportedTrainerModes: [TrainerMode.Erg, TrainerMode.Resistance, TrainerMode.Standard],
  trainerTimeOffset: 2,
  defaultErgPower: 50,
};

/**
 * A Bluetooth device without its byte protocol: the test sets the readings, and can read the commands that it was sent.
 */
export class ScriptedSensor implements BLEDevice {
  connectionState = LowLevelDeviceState.Disconnected;
  /**
   * While this is set, the radio does not advertise the sensor and a new attempt to connect leaves
   * the state as it was. Setting it does not end an existing connection.
   */
  isLost = false;
  characteristicNotification: { count: number; characteristic: BLECharacteristic } | null = null;
  readings: Readings = {};
  calibration: CalibrationState = {};
  readonly advertisingDataCount = 1;
  readonly supportedServices = [];
  readonly commands: TrainerModeCommand[] = [];
  readonly tilts: number[] = [];
  connections = 0;
  /** Its attempts to connect do not end by themselves. */
  isSlowToConnect = false;
  /** How many behaviours were made for it and not disposed of. */
  liveBehaviors = 0;

  constructor(
    readonly deviceIdentifier: string,
    readonly traits: SensorTraits,
    readonly advertisingName = deviceIdentifier,
  ) {
    // Without deep observation, MobX notices when a field is replaced but not when its content
    // changes. Hence `report` assigns a new object, and a push to `commands` or `tilts` wakes no
    // observer.
    makeAutoObservable(this, {}, { deep: false });
  }

  /**
   * Replaces all readings: after `{ power: 200 }`, a report of `{ cadence: 90 }` leaves the power
   * undefined. A report also ends the loss of the sensor.
   */
  report(readings: Readings): void {
    this.readings = readings;
    this.isLost = false;
    const characteristic = { serviceUuid: 'service', uuid: 'measurement', value: readings, raw: null };
    // The count rises with each report, from 1 for the first, so a repeat of the same values still
    // differs from the notification before it.
    this.characteristicNotification = { count: (this.characteristicNotification?.count ?? 0) + 1, characteristic };
  }

  /**
   * Unlike `report`, this keeps the fields that are not mentioned.
   */
  reportCalibration(changes: CalibrationState): void {
    this.calibration = { ...this.calibration, ...changes };
  }

  setLost(isLost: boolean): void {
    this.isLost = isLost;
  }

  /**
   * Counts each attempt, including those that do not succeed. A slow sensor stays at Connecting,
   * even if it is lost too; otherwise the connection is there as soon as the call returns.
   */
  connectAndObserve(): void {
    this.connections++;
    if (this.isSlowToConnect) this.connectionState = LowLevelDeviceState.Connecting;
    else if (!this.isLost) this.connectionState = LowLevelDeviceState.Connected;
  }

  disconnect(): void {
    this.connectionState = LowLevelDeviceState.Disconnected;
  }

  async writeCharacteristicWithResponse(): Promise<void> {}
  async writeCharacteristicWithoutResponse(): Promise<void> {}

  /** Observable, so that a test may change what the device can do. */
  makeBehavior(): BLEBehavior {
    // Inside the getters below, `this` would be the behaviour. These arrow functions keep the
    // sensor, and fetch its current object at each read, so a later `report` shows through.
    const read = () => this.readings;
    const calibration = () => this.calibration;
    const behavior: BLEBehavior = {
      ...this.traits,
      get power() {
        return read().power;
      },
      get cadence() {
        return read().cadence;
      },
      get speed() {
        return read().speed;
      },
      get heartRate() {
        return read().heartRate;
      },
      get isCalibrating() {
        return calibration().isCalibrating;
      },
      get isCalibrationReady() {
        return calibration().isCalibrationReady;
      },
      get zeroCalibrationResult() {
        return calibration().zeroCalibrationResult;
      },
      get spindownCalibrationResult() {
        return calibration().spindownCalibrationResult;
      },
      // Calls of `init` add one and calls of `dispose` take one away; making a behaviour does not
      // change the number by itself.
      init: () => runInAction(() => void this.liveBehaviors++),
      dispose: () => runInAction(() => void this.liveBehaviors--),
      setTrainerMode: (command) => void this.commands.push(command),
      setTargetTilt: (percent) => void this.tilts.push(percent),
    };
    // MobX turns the getters into computed values and copies the traits, so changing one on this
    // behaviour leaves the sensor's `traits` as they were.
    return observable(behavior, {}, { deep: false });
  }
}

/** A Bluetooth connector whose devices are scripted sensors. Like a real one, it finds nothing unless it is searching. */
export class ScriptedRadio extends AbstractBluetoothConnector {
  readonly isAvailable = true;
  isSearching = true;
  private readonly inRange = new Set<ScriptedSensor>();
  /**
   * Does nothing until a listener is registered. Sensors added earlier stay in `inRange` and are
   * advertised then.
   */
  private listener: (device: BLEDevice) => void = () => {};

  /** For the `configure` option of `openTestDevice`. */
  readonly install = (container: Container): void => {
    const factory = {
      needsMoreInfo: () => false,
      create: (device: BLEDevice) => (device instanceof ScriptedSensor ? device.makeBehavior() : null),
    };
    container.rebind(AbstractBluetoothConnector).toConstant(this);
    container
      .rebind(CreateFromBLECompositeDeviceFactory)
      .toDynamic(() => new CreateFromBLECompositeDeviceFactory([factory]));
  };

  add(id: string, traits: SensorTraits, name?: string): ScriptedSensor {
    const sensor = new ScriptedSensor(id, traits, name);
    this.inRange.add(sensor);
    this.advertise();
    return sensor;
  }

  /**
   * Announces all sensors in range that are not lost, including those announced before, so the
   * listener can receive the same object repeatedly.
   */
  advertise(): void {
    if (!this.isSearching) return;
    for (const sensor of this.inRange) {
      if (!sensor.isLost) this.listener(sensor);
    }
  }

  addReceivedAdvertisingDataForDeviceListener(listener: (device: BLEDevice) => void): void {
    this.listener = listener;
    // Deferred to a microtask, so that the caller finishes its current synchronous work before the
    // first sensor arrives.
    queueMicrotask(() => this.advertise());
  }

  async start(): Promise<void> {}
  async resume(): Promise<void> {}

  async suspend(): Promise<void> {
    // The sensors stay in range, so a later search can find them again.
    for (const sensor of this.inRange) sensor.disconnect();
  }

  async startSearch(): Promise<void> {
    this.isSearching = true;
    // Announces at once what was added while the search was off.
    this.advertise();
  }

  async stopSearch(): Promise<void> {
    this.isSearching = false;
  }

  async removeDisconnectedLikeDevices(): Promise<void> {
    for (const sensor of this.inRange) {
      // Only reports the removal. The sensor stays in `inRange` and can be discovered anew.
      if (lowLevelDisconnectStates.includes(sensor.connectionState)) this.onRemovedDevice?.(sensor);
    }
  }
}
