// Whole rides on a simulated trainer: through the controller, the engine, the disk and the web service.

import { utcNow } from '@app/core/dates/DateTime';
import { ClientSupportLevel, FitnessThresholdSource, SensorType } from '@app/core/enumerations';
import { RAMP_TEST_ID, TWENTY_MINUTE_FTP_TEST_ID } from '@app/core/training/workoutIds';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { relativeRideFilePath } from '@app/domain/rides/rideFilePaths';
import { SyncState } from '@app/domain/sync/ISyncService';
import { repairCrashedRidesForAllMembers } from '@app/shell/launch/crashedRides';
import { openRide, pass, prepareToRide, THREE_STEPS } from '@testing/controlledRides';
import { connectSimulated } from '@testing/devices';
import { installWorkout, storedRide } from '@testing/rides';
import { robin, serviceForEachTest } from '@testing/service';
import { finishRide } from '@testing/synchronisation';
import { newTestDisk, openTestDevice, type TestDevice } from '@testing/testDevice';
import { configure, when } from 'mobx';
import { describe, expect, test, vi } from 'vitest';
import type { WorkoutPlayerController } from './controller/WorkoutPlayerController';
import { initControllerFactory } from './controllerFactory';

// Twice the limit of one PATIENTLY wait, so a first wait that gives up can report its own failed
// assertion before the test as a whole runs out of time.
vi.setConfig({ testTimeout: 120_000 });
// MobX then warns about a change to observable state outside an action, even while nothing
// observes that state.
configure({ enforceActions: 'always' });

/**
 * Options for vi.waitFor: the callback is tried again after 20 ms for as long as it throws, and
 * after 60 s its last error fails the test.
 */
const PATIENTLY = { timeout: 60_000, interval: 20 };
const { current, read } = serviceForEachTest();

/**
 * Signs in, installs the three-step workout and connects a trainer, in that order. The helper it
 * returns is bound to this device, so a ride can be checked on disk and on the web service with
 * one call.
 */
async function mount() {
  const device = await openTestDevice(current.service.apiAddress, await newTestDisk({ workouts: true }));
  await device.login.login('robin', robin.password);
  // The workout is installed only when synchronisation has come to rest, so that no run is still
  // at work on the disk while the ride is prepared.
  await when(() => device.sync.state === SyncState.Stopped);
  await installWorkout(device, THREE_STEPS);
  await prepareToRide(device);
  // At 36 km/h the trainer covers 0.01 km a second, so the distance follows directly from the
  // ridden seconds.
  const { simulated: trainer } = await connectSimulated(device.container, SensorType.Trainer, {
    cadenceToReport: 90,
    speedToReport: 36,
    supportsHeartRate: true,
    heartRateToReport: 140,
  });
  // The trainer reports halfway between two ticks, so each tick records the target that the tick before it has set.
  await pass(1.5);

  // Waits for the upload, compares the stored points with the uploaded ones pair by pair, and
  // returns both sides for further checks. A null power must arrive as null too, because the pairs
  // are compared as they are.
  async function savedAndUploaded(ride: WorkoutPlayerController) {
    const id = ride.rideGuid!;
    // While there is no record yet, the optional chaining gives undefined. The assertion then
    // throws and the wait goes on instead of ending in a TypeError.
    await vi.waitFor(async () => expect((await storedRide(device, id)).record?.isSynchronized).toBe(true), PATIENTLY);
    expect(ride).toMatchObject({ stage: 'WorkoutComplete', isProcessingComplete: true });
    const stored = await storedRide(device, id);
    const [uploaded] = await read(`v4/workoutrecords?ids=${id}`);
    const watts = stored.workoutData.map(({ ticks, power }) => [ticks, power]);
    expect(uploaded.data.workoutDataPoints.map(({ t, w }: { t: number; w: number }) => [t, w])).toEqual(watts);
    // The record can be marked as synchronised before the run has ended. Waiting for the stop
    // keeps what the caller does next apart from this run.
    await vi.waitFor(() => expect(device.sync.state).toBe(SyncState.Stopped), PATIENTLY);
    return { ...stored, record: stored.record!, uploaded, watts };
  }
  return { device, trainer, savedAndUploaded };
}

/** One pair of tick and watts for each tick from the first to the last. */
const held = (first: number, last: number, watts: number | null) =>
  Array.from({ length: last - first + 1 }, (_, index) => [first + index, watts]);

// The test itself never asks the ride to play. Three seconds after opening, the stage is still
// null while the countdown shows 3, and the ride can already be paused.
test('pedalling starts a workout, which is ridden to its last tick, saved and uploaded', async () => {
  const { device, savedAndUploaded } = await mount();
  const { ride, rideTo } = await openRide(device);
  const completed: unknown[] = [];
  // Subscribed before the first tick, so that the end of the warm-up is caught as well.
  ride.figures.intervalCompleted$.subscribe(({ endTick, averagePower }) => completed.push([endTick, averagePower]));
  await pass(3);
  expect(ride).toMatchObject({ stage: null, isInPausableState: true, text: { text: '3' } });

  await rideTo(69);
  // The workout lasts 240 s and the effort ends at 180, so second 69 leaves 240 - 69 = 171 and 180
  // - 69 = 111.
  expect(ride.display).toMatchObject({
    remainingTicks: 171,
    displayedTicksLeftInInterval: 111,
    targetPowerSameAsRedIve: { rightWatts: 200 },
    currentPreviewInterval: { name: 'Effort' },
  });
  // On the screen the interval includes tick 60, which still has the 100 W of the warm-up.
  expect(ride.currentIntervalSummary).toMatchObject({ averagePower: 190, averageTargetPower: 200, averageCadence: 90 });

  await rideTo(240);
  const { record, uploaded, watts, intervalData } = await savedAndUploaded(ride);
  // A boundary tick belongs to the interval that ends there, since a tick records the target set
  // one tick earlier. With tick 0 this makes 241 points for 240 seconds.
  const expected = [...held(0, 60, 100), ...held(61, 180, 200), ...held(181, 240, 80)];
  expect(watts).toEqual(expected);
  // The live averages count the boundary tick in both intervals: (100 + 120 × 200) / 121 = 199 for
  // the effort and (200 + 60 × 80) / 61 = 82 for the last one.
  expect(completed).toEqual([
    [60, 100],
    [180, 199],
    [240, 82],
  ]);

  // The saved figure begins with the first full window; the live one averages whatever there is from tick 0 on.
  const rolling = expected.map((_, tick) => {
    // The window covers the last 30 ticks and is shorter at the start: tick 0 averages one value,
    // tick 29 the first full thirty. The mean is raised to the fourth power, which gives hard
    // stretches more weight.
    const last30 = expected.slice(Math.max(0, tick - 29), tick + 1);
    return (last30.reduce((sum, [, power]) => sum + power!, 0) / last30.length) ** 4;
  });
  // The count is passed in separately because it need not equal the number of values.
  const rootOfMean = (values: number[], count: number) => (values.reduce((sum, each) => sum + each) / count) ** 0.25;
  // Dropping 29 windows leaves 212 values, yet the sum is divided by the 240 ridden seconds. The
  // result is rounded down.
  const savedNp = Math.floor(rootOfMean(rolling.slice(29), 240));
  // All 241 windows are summed and divided by 241, and the result is rounded to the nearest watt.
  // The two figures must therefore not be swapped in the checks below.
  const liveNp = Math.round(rootOfMean(rolling, 241));
  // 60 s × 100 W + 120 s × 200 W + 60 s × 80 W = 34.8 kJ, and four minutes at 36 km/h are 2.4 km.
  const figures = {
    averagePower: 145,
    kj: 35,
    normalizedPower: savedNp,
    tss: Math.round((240 * (savedNp / 200) ** 2) / 36),
  };
  // TSS is 100 times the hours ridden times the squared ratio of normalized power to FTP, and 100
  // × 240 / 3600 shortens to 240 / 36. The distance may be off by less than 0.05 km.
  expect(record).toMatchObject({ ...figures, ftp: 200, isStable: true, distance: expect.closeTo(2.4, 1) });
  // Nothing was skipped, so the active time equals the whole duration.
  expect([record.duration.asSeconds(), record.activeDuration?.asSeconds()]).toEqual([240, 240]);
  expect(uploaded).toMatchObject(figures);
  // The saved interval leaves out tick 60, hence exactly 200 W here against 199 W in the live
  // event, and 120 s × 200 W = 24 kJ.
  expect(intervalData[1]).toMatchObject({ name: 'Effort 1', averagePower: 200, averageHeartRate: 140, kilojoules: 24 });
  expect(ride.figures.workoutSummary.summary).toMatchObject({ avgPower: 145, totalKJ: 35, normalizedPower: liveNp });
});

// The trainer reports a fixed power that differs from part to part, so the recorded watts tell
// which pass over a tick has survived. The target has no influence on them.
test('a ride is paused, sought, extended, shortened again and made harder, and its file shows what was ridden', async () => {
  const { device, trainer, savedAndUploaded } = await mount();
  trainer.configure({ useErgFollow: false, powerToReport: 100 });
  const { ride, prompts, rideTo } = await openRide(device);
  // The second before play lets the trainer report its new power, so that the first tick after the
  // pause already records it.
  const resumeAt = async (powerToReport: number) => {
    trainer.configure({ powerToReport });
    await pass(1);
    ride.play();
  };

  await rideTo(40);
  ride.pause();
  // A minute of pause must not move the ride on from tick 40.
  await pass(60);
  expect(ride).toMatchObject({ stage: 'Paused', tickToDisplay: 40 });
  // Going back to 20 would overwrite ticks 21 to 40. Play therefore raises the question first and
  // leaves the ride paused until the rider has agreed.
  ride.requestSeek(20);
  ride.play();
  expect([ride.stage, ride.seekLogic.showPrompt]).toEqual(['Paused', true]);
  ride.respondToSeekDataLossPrompt(true);
  await resumeAt(110);

  // Two more minutes of warm-up are added at second 60, and taken back when ten seconds of them have been ridden.
  await rideTo(50);
  ride.extensions.extendCurrentInterval(120);
  // The course grows to 240 + 120 = 360 s, of which 50 are ridden.
  expect(ride.display.remainingTicks).toBe(310);
  await rideTo(70);
  expect(ride.extensions.isUndoExtendIntervalAvailable).toBe(true);
  ride.extensions.undoExtendInterval();
  // The ten extra seconds that were ridden cannot be taken back. The course is now 250 s long, so
  // 180 remain, and there is nothing left to undo.
  expect([ride.display.remainingTicks, ride.extensions.isUndoExtendIntervalAvailable]).toEqual([180, false]);

  await rideTo(80);
  ride.pause();
  // A jump forward from 80 to 150 passes over unridden ticks. Ten steps of one percent then raise
  // the intensity to 110.
  ride.requestSeek(150);
  for (let step = 0; step < 10; step++) ride.intensityChange(1);
  await resumeAt(220);
  await rideTo(200);
  // Second 200 lies in the last interval, where 80 W at 110 % make 88 W.
  expect([ride.intensity, ride.display.targetPowerSameAsRedIve.rightWatts]).toEqual([110, 88]);
  ride.ending.onEndWorkoutClick({ navigateAway: () => {} });
  prompts.press('Save & Close');

  const { record, uploaded, watts, workoutData, sparseCourseData, extendIntervals } = await savedAndUploaded(ride);
  // The second pass with 110 W has replaced ticks 21 to 40 of the first. The skipped stretch is
  // stored as two points without power, one at either end, not as seventy.
  expect(watts).toEqual([...held(0, 20, 100), ...held(21, 80, 110), [81, null], [150, null], ...held(151, 200, 220)]);
  const targetAt = (tick: number) => workoutData.find(({ ticks }) => ticks === tick)?.targetPower;
  // The effort now begins at 70, where the point still has the 100 W of the warm-up. From 151 on
  // the raised intensity shows: 200 × 1.1 = 220 and 80 × 1.1 = 88.
  expect([70, 71, 80, 151, 189, 190].map(targetAt)).toEqual([100, 200, 200, 220, 220, 88]);
  // Two points at the same second form a jump. The course has moved by the ten ridden seconds, and
  // its percentages stay free of the rider's intensity of 110.
  expect(sparseCourseData.slice(-4).map(({ seconds, ftpPercent }) => `${seconds}:${ftpPercent}`)).toEqual([
    '70:100',
    '190:100',
    '190:40',
    '250:40',
  ]);
  // The extension is kept with the length that was ridden, not with the 120 s that were asked for.
  expect(extendIntervals).toMatchObject([{ start: 60, duration: 10 }]);
  // 20 s × 100 W + 60 s × 110 W + 50 s × 220 W = 19.6 kJ in 130 s.
  const figures = { kj: 20, averagePower: 151, clientSupportLevel: ClientSupportLevel.ExtendIntervalsAdded };
  expect(record).toMatchObject(figures);
  // The duration runs up to tick 200, while the active time leaves out the 70 skipped seconds.
  expect([record.duration.asSeconds(), record.activeDuration?.asSeconds()]).toEqual([200, 130]);
  expect(uploaded).toMatchObject({ ...figures, activeDuration: 130 });
  // The value gives the minutes asked for, whatever was taken back later.
  expect(device.trackedActions).toContainEqual({ action: 'RideWarmupExtended', value: '2' });
});

test('a ramp test that is ridden to failure yields an FTP, which reaches the record and the web service', async () => {
  const { device, trainer, savedAndUploaded } = await mount();
  const { ride, prompts, rideTo } = await openRide(device, { workoutId: RAMP_TEST_ID });

  // Step 15 asks for 136 % (272 W) from second 1140, and step 16 for 284 W. The rider fails halfway through that.
  await rideTo(1230);
  // The suggestion is already there while the rider is still on step 16, from the last minute: 30
  // s at 272 W and 30 s at 284 W.
  expect(ride.figures.rollingFtpSuggestionCalculator?.suggestedFtp).toBe(209);
  trainer.configure({ useErgFollow: false, powerToReport: 0, cadenceToReport: 0 });
  await pass(5);
  // The ride has paused by itself, and the five seconds without pedalling have not moved it past
  // tick 1230.
  expect([ride.stage, ride.tickToDisplay, prompts.title]).toEqual(['Paused', 1230, 'Finished Testing?']);
  prompts.press('End Test');

  // Pedalling while the result is revealed does not resume step 16.
  trainer.configure({ useErgFollow: true, powerToReport: 60, cadenceToReport: 70 });
  await pass(8);
  // 75 % of the best minute: 0.75 × (272 + 284) / 2 = 208.5.
  expect(prompts.newFtp).toMatchObject({ currentFtp: 200, suggestedFtp: 209 });
  expect([ride.stage, ride.tickToDisplay]).toEqual(['FtpPrompt', 1230]);
  prompts.newFtp.acceptNewFtp();
  await pass(0);
  expect(prompts.title).toBe("Let's Cooldown");

  // The cool-down of 300 s starts where the rider gave up, at 1230, not at the planned end of the
  // ramp.
  await rideTo(1530);
  const { record, uploaded, watts, workoutData } = await savedAndUploaded(ride);
  // Fifteen steps of a minute, each 12 W above the one before: step 0 holds 104 W from 301 to 360,
  // and step 14 holds 272 W from 1141 to 1200.
  const steps = Array.from({ length: 15 }, (_, step) => held(301 + 60 * step, 360 + 60 * step, 104 + 12 * step)).flat();
  expect(watts.slice(1, 1231)).toEqual([...held(1, 300, 92), ...steps, ...held(1201, 1230, 284)]);
  // The cool-down falls from 40 % to 30 % of the new FTP.
  expect([workoutData[1231]?.targetPower, workoutData[1530]?.targetPower]).toEqual([84, 63]);
  // The FTP at the start stays in the record beside the new one.
  const ftps = { originalFtp: 200, postRideFtp: 209, recommendedFtp: 209 };
  expect(record).toMatchObject({ ...ftps, workoutId: RAMP_TEST_ID, isStable: true });
  expect(uploaded).toMatchObject(ftps);
  expect(prompts.title).toBeNull();
  // Accepting changes the member as well as the ride, and notes where the figure came from.
  expect(device.members.current).toMatchObject({ ftp: 209, ftpSource: FitnessThresholdSource.AcceptedRampTestResult });
  expect(await read(`v4/members`)).toMatchObject({ ftp: 209 });
});

/** Abandons the ride as a crash does, and has it repaired and uploaded as the next start does. */
async function crash(device: TestDevice, ride: WorkoutPlayerController): Promise<string> {
  // Read before the ride is disposed, as the id is needed to find the record afterwards.
  const id = ride.rideGuid!;
  // Disposing without save or discard leaves the ride unfinished on disk, and that is the state
  // the repair has to deal with.
  ride.dispose();
  await pass(1);
  await repairCrashedRidesForAllMembers(device.container);
  // The promise is not awaited. The two waits below watch its outcome in the record and in the
  // state of the service.
  void device.sync.syncFull();
  await vi.waitFor(async () => expect((await storedRide(device, id)).record?.isSynchronized).toBe(true), PATIENTLY);
  await vi.waitFor(() => expect(device.sync.state).toBe(SyncState.Stopped), PATIENTLY);
  return id;
}

test('a 20-minute test survives a crash, and its FTP reaches the web service however late it is accepted', async () => {
  const { device, trainer, savedAndUploaded } = await mount();
  trainer.configure({ useErgFollow: false, powerToReport: 260 });
  const first = await openRide(device, { workoutId: TWENTY_MINUTE_FTP_TEST_ID });
  // The bounds are taken from the loaded workout, so the test does not depend on how long its
  // warm-up is.
  const { start, end } = first.ride.intervals.find(({ isTest }) => isTest)!;
  first.ride.requestSeek(start);
  await first.rideTo(start + 60);
  // The crash comes one minute into the test interval, so the average has to be put together from
  // two sessions.
  const id = await crash(device, first.ride);

  const { ride, prompts, rideTo } = await openRide(device, { workoutRecordId: id });
  await rideTo(end);
  ride.save();
  // The ride is uploaded in full before the FTP is accepted. The acceptance must therefore set off
  // another upload of its own.
  await vi.waitFor(async () => expect((await storedRide(device, id)).record?.isSynchronized).toBe(true), PATIENTLY);
  await vi.waitFor(() => expect(device.sync.state).toBe(SyncState.Stopped), PATIENTLY);
  prompts.newFtp.acceptNewFtp();
  // 95 % of the steady 260 W is 247 W.
  await vi.waitFor(async () => expect(await read('v4/members')).toMatchObject({ ftp: 247 }), PATIENTLY);
  const { uploaded, watts } = await savedAndUploaded(ride);
  // The first two points come before the ridden part. After them the ticks must run on without a
  // gap across the crash, all at 260 W.
  expect(watts.slice(2)).toEqual(held(start + 1, end, 260));
  expect(uploaded).toMatchObject({ postRideFtp: 247 });
});

// The repair has uploaded a ride that the rider never saved. Discarding it must remove the whole
// ride, also from the service.
test('a ride that is discarded after a crash leaves the web service too', async () => {
  const { device } = await mount();
  const first = await openRide(device, { workoutId: TWENTY_MINUTE_FTP_TEST_ID });
  await first.rideTo(10);
  const id = await crash(device, first.ride);
  const { ride } = await openRide(device, { workoutRecordId: id });
  ride.discard();
  ride.dispose();
  await vi.waitFor(async () => expect(await read(`v4/workoutrecords?ids=${id}`)).toEqual([]), PATIENTLY);
});

test('a ride that broke off, and was left as it is, counts as saved from then on', async () => {
  const { device } = await mount();
  const first = await openRide(device);
  await first.rideTo(10);
  const id = await crash(device, first.ride);
  const left = await openRide(device, { workoutRecordId: id });
  // Leaving the page disposes the ride, as the callback does here.
  left.ride.ending.onEndWorkoutClick({ navigateAway: () => left.ride.dispose() });
  left.prompts.press('Save & Close');
  await vi.waitFor(async () => expect((await storedRide(device, id)).record?.isStable).toBe(true), PATIENTLY);

  const { ride } = await openRide(device, { workoutRecordId: id });
  // Saving made the ten seconds the rider's own, so discarding now must not delete them.
  ride.discard();
  ride.dispose();
  await vi.waitFor(async () => expect((await storedRide(device, id)).record?.isStable).toBe(true), PATIENTLY);
  // Ticks 0 to 10 make eleven points.
  expect((await storedRide(device, id)).workoutData).toHaveLength(11);
});

test('a part that is ridden anew replaces the old one, although a wrong clock has dated that months ahead', async () => {
  const { device } = await mount();
  const { id } = await finishRide(device, { dateTime: utcNow().add(200, 'days') });
  // The update names only the date of the record. What finishRide has stored besides keeps the
  // date it was given.
  await device.container.get(WorkoutRecordRepository).update({ id, dateTime: utcNow().subtract(1, 'day') });
  const isSent = async () => expect((await storedRide(device, id)).record?.isSynchronized).toBe(true);
  void device.sync.resyncRide(id);
  await vi.waitFor(isSent, PATIENTLY);

  // The second round ends earlier than the first. Points 16 to 20 must therefore disappear from
  // the service: if new points were merely merged into the old ones, the last would still be 20.
  for (const end of [20, 15]) {
    const { ride, rideTo } = await openRide(device, { workoutRecordId: id });
    ride.requestSeek(10);
    await rideTo(end);
    ride.save();
    await vi.waitFor(isSent, PATIENTLY);
    await vi.waitFor(() => expect(device.sync.state).toBe(SyncState.Stopped), PATIENTLY);
    const [served] = await read(`v4/workoutrecords?ids=${id}`);
    expect(served.data.workoutDataPoints.at(-1).t).toBe(end);
  }
});

describe('a saved ride that is resumed', () => {
  // The whole file is read, so that a later comparison notices any change in it.
  const files = (device: TestDevice, id: string) => device.disk.files.read(relativeRideFilePath(id));

  /** A ride of ten seconds that was saved and has reached the web service, as the rider finds it weeks later. */
  async function saved() {
    const { device, savedAndUploaded } = await mount();
    const { ride, rideTo } = await openRide(device);
    await rideTo(10);
    ride.save();
    const { record, uploaded } = await savedAndUploaded(ride);
    ride.dispose();
    const file = await files(device, record.id);
    // Resuming begins only when the synchronisation no longer counts a ride as being under way.
    await vi.waitFor(() => expect(device.sync.isRiding).toBe(false));

    /** As before on the device, and on the web service after the next synchronisation. */
    async function expectUnchanged() {
      const isSent = async () => (await storedRide(device, record.id)).record?.isSynchronized;
      // Every attempt first lets a second pass, so that work waiting for a timer can go on between
      // two looks at the record.
      await vi.waitFor(() => pass(1).then(async () => expect(await isSent()).toBe(true)), PATIENTLY);
      const now = await storedRide(device, record.id);
      // The time of the last update may change with another synchronisation, so it is left out
      // here and evened out in the comparison with the service below.
      const { updated: _, ...unchanged } = record;
      expect(now.record).toMatchObject({ ...unchanged, isDeleted: false, isStable: true });
      expect(await files(device, record.id)).toBe(file);
      const [served] = await read(`v4/workoutrecords?ids=${record.id}`);
      expect({ ...served, updated: uploaded.updated }).toEqual(uploaded);
    }
    return { device, id: record.id, expectUnchanged };
  }

  // With 0 the rider discards at once, with 5 there are new points to take back. Both must end in
  // the same state.
  test.each([0, 5])(
    'and discarded after %d more seconds is as it was, here and on the web service',
    async (seconds) => {
      const { device, id, expectUnchanged } = await saved();
      const { ride, rideTo, prompts } = await openRide(device, { workoutRecordId: id });
      if (seconds > 0) await rideTo(10 + seconds);
      ride.ending.onEndWorkoutClick({ navigateAway: () => ride.dispose() });
      prompts.press('Discard & Close');
      // The question must make clear that only the part since the resumption is lost.
      expect(prompts.modal).toMatchObject({ text: expect.stringContaining('since you resumed this ride') });
      prompts.press('Discard');
      await expectUnchanged();
    },
  );

  test('and left without riding is released, also when the rider leaves while it loads', async () => {
    const { device, id, expectUnchanged } = await saved();
    const { ride, prompts } = await openRide(device, { workoutRecordId: id });
    ride.ending.onEndWorkoutClick({ navigateAway: () => ride.dispose() });
    prompts.press('Save & Close');
    await expectUnchanged();

    // This signal is aborted from the outset, so the factory meets it however fast it loads. It
    // must reject and still release the ride it was about to take.
    const leaving = AbortSignal.abort();
    await expect(initControllerFactory(device.container)({ workoutRecordId: id }, leaving)).rejects.toThrow();
    await expectUnchanged();
  });

  test('goes on at the intensity at which it broke off', async () => {
    const { device, id } = await saved();
    const second = await openRide(device, { workoutRecordId: id });
    expect(second.ride.intensity).toBe(100);
    second.ride.intensityChange(-7);
    await second.rideTo(15);
    await crash(device, second.ride);
    const { ride } = await openRide(device, { workoutRecordId: id });
    // 100 - 7 = 93 %, and the warm-up's 100 W become 93 W.
    expect([ride.intensity, ride.display.targetPowerSameAsRedIve.rightWatts]).toEqual([93, 93]);
    ride.intensityChange(7);
    // A tenth of a second is enough: the new target shows without a whole tick having to pass.
    await pass(0.1);
    expect([ride.intensity, ride.display.targetPowerSameAsRedIve.rightWatts]).toEqual([100, 100]);
  });

  test('and breaks off is kept when the rider goes on and then discards it', async () => {
    const { device, id } = await saved();
    const second = await openRide(device, { workoutRecordId: id });
    await second.rideTo(15);
    await crash(device, second.ride);
    const { ride } = await openRide(device, { workoutRecordId: id });
    ride.discard();
    ride.dispose();
    await vi.waitFor(async () => expect((await storedRide(device, id)).record?.isStable).toBe(true), PATIENTLY);
    // Ticks 0 to 15 make sixteen points. Discarding goes back to the latest resumption, so the
    // five seconds ridden before the crash stay.
    expect((await storedRide(device, id)).workoutData).toHaveLength(16);
  });
});
