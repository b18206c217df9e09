import { EndpointService } from '@app/api/environment/EndpointService';
import { Container } from '@app/core/container/Container';
import { SensorType } from '@app/core/enumerations';
import { FileSystem } from '@app/data/files/FileSystem';
import { Devices } from '@app/devices/Devices';
import { DeviceConnector } from '@app/devices/discovery/DeviceConnector';
import { newConfig } from '@app/devices/simulated/simulatedConfigs';
import { WorkoutRecordsDir } from '@app/domain/rides/rideFilePaths';
import { LoginService } from '@app/domain/session/LoginService';
import { initControllerFactory } from '@app/player/controllerFactory';
import { LoggingFromMessageBus } from '@app/shell/logging/LoggingFromMessageBus';
import { bindStorage } from '@app/shell/registrations/bindStorage';
import { configureContainer } from '@app/shell/registrations/configureContainer';
import { loadPackagedFile } from '@platform/packaged-files/loadPackagedFile';
import { openStorage } from '@platform/storage/openStorage';
import { ManualTime } from '@testing/ManualTime';
import { installWorkout, setReadings, type Stretch, TEST_WORKOUT_ID } from '@testing/rides';
import { recordPrompts } from '@testing/scriptedPrompts';
import { autorun, when } from 'mobx';

/** In milliseconds. */
export interface TickTime {
  /** Until the page is free again: course, trainer, figures, and the line handed to the storage worker. */
  readonly work: number;
  readonly untilOnDisk: number;
}

declare global {
  interface Window {
    startRide(username: string, password: string, withScreen: boolean): Promise<void>;
    /** Rides on, one second at a time. */
    timeTicks(count: number): Promise<TickTime[]>;
    /** Rides on, one second a frame. Gives the milliseconds from each tick until its frame is laid out and painted. */
    timeFrames(count: number): Promise<number[]>;
    /** Rides on, and waits for the disk only once a minute. */
    skipMinutes(count: number): Promise<void>;
  }
}

/** Three hours and a little more, so that the end of the ride falls outside the measurement. */
const WORKOUT: Stretch[] = [
  ...Array.from({ length: 60 }, (_, index): Stretch[] => [
    [120, 105, `Effort ${index + 1}`],
    [60, 50],
  ]).flat(),
  [60, 40],
];

const time = new ManualTime();
const container = configureContainer(new Container());
let onAppended = () => {};
let second = 0;

window.startRide = async (username, password, withScreen) => {
  const storage = await openStorage();
  const seed = () => loadPackagedFile('www/container.sqlite');
  bindStorage(container, storage, await storage.openDatabase('/databases/bench.sqlite', seed));
  time.bindTo(container);
  recordPrompts(container);
  noticeAppends(container.get(FileSystem));
  container.get(LoggingFromMessageBus).init();
  await container.get(EndpointService).init();
  await container.get(LoginService).login(username, password);
  await installWorkout({ container }, WORKOUT);
  await connectTrainer();

  const controller = await initControllerFactory(container)({ workoutId: TEST_WORKOUT_ID, basedOnFtp: 250 });
  // Figures are computed only while something observes them, as the player's screen does.
  autorun(() => {
    const { display, figures, currentIntervalSummary, text } = controller;
    void [display.targetPowerSameAsRedIve, display.currentPreviewInterval, display.displayedTicksLeftInInterval];
    void [display.remainingTicks, figures.workoutSummary.summary, currentIntervalSummary, text];
  });
  if (withScreen) await (await import('./showPlayer')).showPlayer(container, controller);
  controller.countdown.skipCountdown();
  controller.play(true);
  await nextTask();
  await written(() => time.advance(0));
};

window.timeTicks = async (count) => {
  const times: TickTime[] = [];
  while (times.length < count) {
    const start = performance.now();
    const onDisk = written(rideOneSecond).then(() => performance.now() - start);
    await nextTask();
    times.push({ work: performance.now() - start, untilOnDisk: await onDisk });
  }
  return times;
};

window.timeFrames = async (count) => {
  const times: number[] = [];
  while (times.length < count) {
    // The browser lays the page out and paints it between this callback and the next task.
    await new Promise(requestAnimationFrame);
    const start = performance.now();
    const onDisk = written(rideOneSecond);
    await nextTask();
    times.push(performance.now() - start);
    await onDisk;
  }
  return times;
};

window.skipMinutes = async (count) => {
  for (let minute = 0; minute < count; minute++) await written(() => Array.from({ length: 60 }, rideOneSecond));
};

function rideOneSecond(): void {
  second++;
  setReadings({ container }, { instantaneousPower: 200 + (second % 40), cadence: 85 + (second % 9), heartRate: 150 });
  time.advance(1000);
}

async function connectTrainer(): Promise<void> {
  const { model, service } = container.get(Devices);
  const { id } = service.simulatedDeviceManager.createDeviceFromConfig(newConfig(SensorType.Trainer));
  await service.simulatedDeviceManager.turnOnDevice(id);
  await when(() => model.isDeviceDiscovered(id));
  const trainer = model.getDevice(id)!;
  container.get(DeviceConnector).userWantsDeviceConnected(trainer);
  await when(() => trainer.isConnected);
}

function noticeAppends(files: FileSystem): void {
  const append = files.append.bind(files);
  files.append = async (path, ...rest) => {
    await append(path, ...rest);
    if (path.startsWith(WorkoutRecordsDir)) onAppended();
  };
}

function written(ride: () => void): Promise<void> {
  return new Promise((resolve) => {
    onAppended = resolve;
    ride();
  });
}

const channel = new MessageChannel();

/** A timeout would wait a few milliseconds longer than the page is busy. */
function nextTask(): Promise<unknown> {
  return new Promise((resolve) => {
    channel.port1.onmessage = resolve;
    channel.port2.postMessage(null);
  });
}
