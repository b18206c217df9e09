/*
 * These tests play whole rides on a short workout, with time that moves only when a test says so.
 * `open` starts a device with a rider logged in, and `load` opens a ride on it, whose control
 * messages and seconds the test then supplies. Results are checked in three places: the messages
 * sent to the controller, the news on the message bus, and the ride as it was stored. Most tests
 * share the same arithmetic: at an FTP of 200 the three parts aim at 100, 200 and 80 watts, while
 * the meter reads 200 throughout.
 */
import { ClientSupportLevel } from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { PlayerStageType } from '@app/core/training/playerStage';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { RideImageService } from '@app/domain/pictures/RideImageService';
import { AspectRatio, relativeRideFilePath, relativeRideImagePath } from '@app/domain/rides/rideFilePaths';
import type { IWorkoutClassificationService } from '@app/domain/surveys/IWorkoutClassificationService';
import { IWorkoutClassificationServiceType } from '@app/domain/surveys/WorkoutClassificationService';
import { SyncState } from '@app/domain/sync/ISyncService';
import { ridersForFile } from '@testing/controlledRides';
import { ManualTime } from '@testing/ManualTime';
import { loadRide, setReadings, storedRide, TEST_WORKOUT_ID } from '@testing/rides';
import { observable, runInAction } from 'mobx';
import { describe, expect, test, vi } from 'vitest';
import { WorkoutPlayerControlMessageType as Control, WorkoutPlayerOutputMessageType as Output } from './messages';
import { PlayerFactory } from './PlayerFactory';
import { motivationSettingKey } from './recording/RideRecords';
import type { RideArgs } from './rideArguments';

vi.setConfig({ testTimeout: 30_000, hookTimeout: 60_000 });

const NEW_RIDE = { workoutId: TEST_WORKOUT_ID, basedOnFtp: 200 };
const PLAY = { type: Control.Play } as const;
const SAVE = { type: Control.Save } as const;
/**
 * A duration of 0 stands for an undo. The tick is the one at which the rider asked.
 */
const extension = (requestedAtTick: number, duration: number) =>
  ({
    type: Control.ExtendIntervalRequested,
    undo: !duration,
    duration,
    requestedAtTick,
    isWarmupExtendable: true,
  }) as const;

/**
 * Each row gives seconds and percent of FTP. The parts begin at 0, 10 and 20, and the last tick is
 * 30, so a complete ride has 31 points. The cool-down begins at 20.
 */
const riders = ridersForFile([
  [10, 50],
  [10, 100, 'Effort'],
  [10, 40],
]);

async function open() {
  const time = new ManualTime();
  const classifier = {
    queueRideForClassification: vi.fn<IWorkoutClassificationService['queueRideForClassification']>(),
    classifyQueuedRideData: vi.fn<IWorkoutClassificationService['classifyQueuedRideData']>(),
  };
  const device = await riders.start({
    configure(container) {
      // The time and the classifier are bound while the container is configured, before the login
      // and the player use them.
      time.bindTo(container);
      container.rebind(IWorkoutClassificationServiceType).toConstant(classifier);
    },
  });
  await device.login.autoLogIn();
  async function load(args: RideArgs = NEW_RIDE) {
    const ride = await loadRide(device, time, args);
    setReadings(device, { instantaneousPower: 200 });
    // The latest stage the controller was told. It is undefined as long as the ride has not been
    // started.
    const stage = () => ride.messages.findLast(({ type }) => type === Output.STAGE)?.payload;
    return { ...ride, stage, stored: () => storedRide(device, ride.id) };
  }
  return { device, time, classifier, load };
}

test('a ride tells the controller and the bus what happens, in order', async () => {
  const { device, load } = await open();
  const news: string[] = [];
  device.bus.subscribe(MessageTypes.RideIsLoaded, ({ workoutName }) => void news.push(`loaded ${workoutName}`));
  device.bus.subscribe(MessageTypes.RideStarted, () => void news.push('started'));
  device.bus.subscribe(MessageTypes.RideStageChanged, ({ stage }) => void news.push(`stage ${stage.stage}`));
  const ride = await load();
  for (const message of [PLAY, PLAY, SAVE, { type: Control.Dispose } as const, PLAY]) await ride.send(message);

  // The first five messages greet the new subscriber. The first Play brings a stage and tick 0,
  // the second Play only repeats the stage, and Save brings the third. The Play after the disposal
  // leaves no trace.
  expect(ride.messages.map(({ type }) => type).join(' ')).toBe(
    'WORKOUT_LOADED STAGE COURSE_CHANGED GUID_CREATED NEXT_TICK STAGE TICK NEXT_TICK STAGE STAGE DISPOSED',
  );
  // `started` comes once in spite of two Plays. The ride is reported as unloaded before the
  // completed stage is announced, and once more on disposal.
  expect(news).toEqual(['loaded Test Piece', 'started', 'stage 0', 'stage 0', 'loaded null', 'stage 2', 'loaded null']);
});

test('a clock that catches up plays the last tick and none after it', async () => {
  const { time, load } = await open();
  const ride = await load();
  await ride.send(PLAY);
  await ride.pass(25);
  // After 25 seconds, tick 25 has been played. The clock then owes about eleven more, but the
  // course has only five left.
  time.freeze(10_000);
  await ride.pass(1);
  const { workoutData, record } = await ride.stored();
  expect([workoutData.length, ride.stage()]).toEqual([31, PlayerStageType.WorkoutComplete]);
  // Tick 10 is the border of two parts, so its point holds both targets: 50 % of 200 before it and
  // 100 % after it.
  expect(workoutData[10]).toMatchObject({ startTargetPower: 100, targetPower: 200 });
  // 200 watts over 30 seconds are 6000 joules, hence 6 kJ.
  expect(record).toMatchObject({ isStable: true, kj: 6, hasPowerData: true, powerSource: 'Test Meter' });
  expect(await riders.disk().files.exists(relativeRideImagePath(ride.id, AspectRatio.Normal, 'svg'))).toBe(true);
});

test('after a sleep the ride is paused at its last real second', async () => {
  const { time, load } = await open();
  const ride = await load();
  await ride.send(PLAY);
  await ride.pass(3);
  // Ten seconds are caught up in the test above, twenty are taken for a sleep. Nothing is recorded
  // for them, and the ride goes on with tick 4 after tick 3.
  time.freeze(20_000);
  await ride.pass(5);
  expect(ride.stage()).toBe(PlayerStageType.Paused);
  await ride.send(PLAY);
  await ride.pass(1);
  expect((await ride.stored()).workoutData.map(({ ticks }) => ticks)).toEqual([0, 1, 2, 3, 4]);
});

test('a seek leaves a bridged gap, and a seek back replaces what was ridden', async () => {
  const ride = await (await open()).load();
  await ride.send(PLAY);
  // Tick 0 has been played on Play. The second seek to 20 drops the points from 20 on, so tick 21
  // is gone at the end.
  for (const tick of [20, 21, 20]) {
    await ride.send({ type: Control.Seek, tick });
    await ride.pass(1);
  }
  const { workoutData } = await ride.stored();
  // The gap from 1 to 19 is marked by two points without power at its edges, not by one point for
  // each second.
  expect(workoutData.map(({ ticks, power }) => `${ticks}:${power}`)).toEqual(['0:200', '1:null', '19:null', '20:200']);
});

test('an undo inside the extension ends the ride on the shortened course', async () => {
  const ride = await (await open()).load();
  await ride.send(PLAY);
  await ride.pass(25);
  await ride.send(extension(25, 60));
  await ride.pass(10);
  // The extension would have moved the end from 30 to 90. Five of its seconds have been ridden by
  // now, so the undo cuts it to those five. The new end, 35, is the tick just played, and the ride
  // is complete without another tick.
  await ride.send(extension(35, 0));
  const { record, sparseCourseData, extendIntervals, intervalData } = await ride.stored();
  expect([record?.isStable, sparseCourseData.at(-1)?.seconds, intervalData[0]?.end]).toEqual([true, 35, 35]);
  expect(extendIntervals).toMatchObject([{ start: 30, duration: 5 }]);
});

test('a picture that fails leaves the ride complete, and a later FTP keeps its motivation', async () => {
  const { device, load } = await open();
  vi.spyOn(device.container.get(RideImageService), 'generateChartImages').mockRejectedValue(new Error('no picture'));
  const ride = await load();
  await ride.send(PLAY);
  // Stored as a setting while the ride is still running. On completion it moves into the record
  // and the setting is cleared. The FTP arrives after that, and its write must leave the
  // motivation in place.
  await device.settings.addOrUpdate(motivationSettingKey(ride.id), 4);
  await ride.pass(30);
  await ride.send({ type: Control.FtpPromptResponse, accept: true, recommendedFtp: 260 });
  const { record } = await ride.stored();
  expect(record).toMatchObject({ isStable: true, motivation: 4, postRideFtp: 260, imagesLastGenerated: null });
  expect(device.settings.value(motivationSettingKey(ride.id))).toBeNull();
});

test('a discarded ride is marked as deleted, loses its file and stays discarded', async () => {
  const ride = await (await open()).load();
  await ride.send(PLAY);
  await ride.send({ type: Control.Discard });
  // A later Save must not bring the ride back. The record remains, with its mark, while the file
  // is removed.
  await ride.send(SAVE);
  expect((await ride.stored()).record).toMatchObject({ isDeleted: true });
  expect(await riders.disk().files.exists(relativeRideFilePath(ride.id))).toBe(false);
});

test('a ramp test reaches the disk with its cool-down, and cannot be resumed', async () => {
  const { load } = await open();
  const ride = await load({ ...NEW_RIDE, workoutId: RAMP_TEST_ID });
  await ride.send(PLAY);
  // Without effect, as a ramp test does not allow seeking. That is why the points counted below
  // run from tick 0 to 400 without a gap, 401 in all.
  await ride.send({ type: Control.Seek, tick: 200 });
  await ride.pass(400);
  // Until the cool-down is created, no record of a ramp test exists, however long it has been
  // ridden.
  expect((await ride.stored()).record).toBeNull();
  await ride.send({ type: Control.CreateRampTestCooldown, cooldownFtp: 150 });
  await ride.send({ type: Control.FtpPromptResponse, accept: true, recommendedFtp: 150 });
  const { record, workoutData } = await ride.stored();
  expect(record).toMatchObject({ isStable: false, postRideFtp: 150, clientSupportLevel: ClientSupportLevel.RampTest });
  expect(workoutData).toHaveLength(401);
  // Rides the cool-down to its end. Only then does the record become stable.
  await ride.pass(300);
  await expect(load({ workoutRecordId: ride.id })).rejects.toThrow("Can't resume ramp tests.");
  expect((await ride.stored()).record).toMatchObject({ isStable: true, postRideFtp: 150 });
});

// The role decides whether the simulation takes place at all. Without a suitable one the ride
// opens as an ordinary ride, not started and without points.
test.each([
  ['Admin', 16],
  ['SimulatedDevices', 16],
  ['Employee', 0],
])('a mock ride opened with the role %s has %d seconds behind it', async (role, points) => {
  const { device, load } = await open();
  runInAction(() => (device.members.current!.roles = [role]));
  const ride = await load({ ...NEW_RIDE, shouldMockRide: { multiplier: 1.1 } });
  expect(ride.stage()).toBe(points ? PlayerStageType.Running : undefined);
  // The simulated seconds are written in the background, so the test waits before it reads them.
  await ride.player.written;
  const { workoutData } = await ride.stored();
  expect(workoutData).toHaveLength(points);
  // The target of 200 watts times 1.1.
  expect(workoutData.at(-1)?.power).toBe(points ? 220 : undefined);
});

describe('classification', () => {
  // The cool-down begins at second 20, so 25 seconds reach it and 15 do not. Either way the ride
  // is queued exactly once, also when Save follows; the sixth argument tells an early end.
  test.each([
    ['is sent once when the ride reaches its cool-down', 25, undefined, 1],
    ['is only queued when the ride ends before that', 15, true, 0],
  ])('%s', async (_, seconds, beforeCooldown, sent) => {
    const { classifier, load } = await open();
    const ride = await load();
    await ride.send(PLAY);
    await ride.pass(seconds);
    await ride.send(SAVE);
    expect(classifier.queueRideForClassification.mock.calls.map((call) => call[5])).toEqual([beforeCooldown]);
    expect(classifier.classifyQueuedRideData).toHaveBeenCalledTimes(sent);
  });

  test('goes by the workout as it was written, also when the ride has broken off at other intensities', async () => {
    const { classifier, load } = await open();
    let ride = await load();
    // Each round rides seven ticks at another intensity, breaks off and resumes by the id of the
    // record. The last part therefore starts at tick 14, and 15 more seconds take it past the
    // cool-down at 20.
    for (const value of [85, 112]) {
      await ride.send(PLAY);
      await ride.send({ type: Control.IntensityChangeRequested, percentChange: 0, value });
      await ride.pass(6);
      await ride.send({ type: Control.Dispose });
      ride = await load({ workoutRecordId: ride.id });
    }
    await ride.send(PLAY);
    await ride.pass(15);
    const [, , , , { sparseCourseData }] = classifier.queueRideForClassification.mock.lastCall!;
    // The start and the end of each part, at the written percentages. Neither 85 nor 112 has left
    // a mark.
    expect(sparseCourseData.map(({ ftpPercent }) => ftpPercent)).toEqual([50, 50, 100, 100, 40, 40]);
  });
});

test('a synchronisation that will not stop is cancelled again, and the rider can give up waiting', async () => {
  const { device, time } = await open();
  const state = observable.box(SyncState.Running);
  // The state is held at Running whatever `cancel` does, so the synchronisation appears not to
  // react. The observable box lets the waiting player notice the change later.
  vi.spyOn(device.sync, 'state', 'get').mockImplementation(() => state.get());
  const cancel = vi.spyOn(device.sync, 'cancel');
  const factory = device.container.get(PlayerFactory);
  const leaving = new AbortController();
  const [patient, impatient] = [factory.waitForSyncToStop(), factory.waitForSyncToStop(leaving.signal)];
  leaving.abort();
  await expect(impatient).rejects.toThrow('ABORTED');
  time.advance(5000);
  // The waiter that was aborted sends no request of its own, so one call remains for the two
  // waiters.
  expect(cancel).toHaveBeenCalledExactlyOnceWith('starting workout - second cancel request');
  runInAction(() => state.set(SyncState.Stopped));
  await patient;
});
