/*
 * Rides test workouts in a running application and checks what the disk holds after an abrupt end,
 * a full disk or a locked file. Each launch works on the same disk, so a second launch finds what
 * an abandoned first one left and has to repair it. A test loads a ride, sends control messages,
 * lets seconds pass by hand and then compares the stored ticks and record with the seconds that
 * were ridden. Other tests follow the offer to resume: when it is made, what ends it, and whether
 * a later discard may still delete the ride.
 */
import type { BasicModalProps } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { utcNow } from '@app/core/dates/DateTime';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { StorageType } from '@app/core/system/platformTokens';
import { FileSystem } from '@app/data/files/FileSystem';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import { relativeRideFilePath } from '@app/domain/rides/rideFilePaths';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { NavigationService } from '@app/navigation/NavigationService';
import { offerToResumeCrashedRide, repairCrashedRidesForAllMembers } from '@app/shell/launch/crashedRides';
import { LoggingFromMessageBus } from '@app/shell/logging/LoggingFromMessageBus';
import { browserLastWords } from '@platform/last-words/browserLastWords';
import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';
import { ridersForFile } from '@testing/controlledRides';
import { FaultyDisk } from '@testing/FaultyDisk';
import { ManualTime } from '@testing/ManualTime';
import { installWorkout, loadRide, setReadings, storedRide, TEST_WORKOUT_ID } from '@testing/rides';
import { runInAction } from 'mobx';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { WorkoutPlayerControlMessageType as Control } from '../messages';
import { motivationSettingKey } from './RideRecords';

vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });

/**
 * This workout lasts 600 seconds, far more than a test rides of it, so such a ride is still under
 * way when the test abandons it. The other workout has three intervals of 4 seconds and ends by
 * itself at tick 12.
 */
const LONG_WORKOUT_ID = TEST_WORKOUT_ID + 1;
const NEW_RIDE = { workoutId: TEST_WORKOUT_ID, basedOnFtp: 200 };
const LONG_RIDE = { ...NEW_RIDE, workoutId: LONG_WORKOUT_ID };
/**
 * Each extension adds 3 seconds to the interval that contains the given tick, so a ride of 12
 * seconds that is extended once ends at tick 15.
 */
const extendAt = (requestedAtTick: number) =>
  ({
    type: Control.ExtendIntervalRequested,
    undo: false,
    duration: 3,
    requestedAtTick,
    isWarmupExtendable: true,
  }) as const;
/**
 * Tick 0 is stored as well, so a ride of n seconds has n + 1 ticks: `upTo(3)` is [0, 1, 2, 3], and
 * `upTo(-1)` is empty, which stands for a ride without a stored second.
 */
const upTo = (lastTick: number) => Array.from({ length: lastTick + 1 }, (_, tick) => tick);

const riders = ridersForFile(
  [
    [4, 50],
    [4, 100, 'Effort'],
    [4, 40],
  ],
  (device) => installWorkout(device, [[600, 75, 'Steady']], LONG_WORKOUT_ID),
);

// The tests share one disk. A record or a `crashedRideId` setting that stayed behind would be
// found by the launch of the next test, and so would a clock that `vi.setSystemTime` has moved.
afterEach(async () => {
  vi.useRealTimers();
  await riders
    .disk()
    .database.executeSql("DELETE FROM WorkoutRecord; DELETE FROM MemberSetting WHERE id = 'crashedRideId'");
});

/** Starts the application offline, in the order of a real launch. */
async function launch() {
  // Time and faults are new for each launch while the disk stays, so a full disk or a planned end
  // in one launch does not carry over to the next.
  const time = new ManualTime();
  const faults = new FaultyDisk(riders.disk());
  // The service would tell this test's time, also to the next test.
  riders.service().faults.set('*', { disconnects: true });
  const device = await riders.start({
    configure(container) {
      time.bindTo(container);
      faults.bindTo(container);
    },
  });
  await device.credentials.init();
  // The repair runs before the settings are loaded and before anyone is signed in. That is why
  // `RideRecords` loads the settings itself when it looks for a motivation.
  await repairCrashedRidesForAllMembers(device.container);
  await device.settings.load();
  await device.login.autoLogIn();
  // Read here, before a ride is loaded, because resuming the ride or beginning another one clears
  // the setting.
  const offered = device.settings.value(MemberSettingKey.CrashedRideId);
  const load = async (args: Parameters<typeof loadRide>[2]) => {
    const ride = await loadRide(device, time, args);
    setReadings(device, { instantaneousPower: 200 });
    return ride;
  };
  return { device, time, faults, offered, load };
}

const ticksOf = ({ workoutData }: Awaited<ReturnType<typeof storedRide>>) => workoutData.map(({ ticks }) => ticks);

describe('an application that ends', () => {
  test('at any write loses no finished second, and the ride can be ridden to its end', async () => {
    let crashes = 0;
    // Each turn lets the application end one write later than the turn before, so the end falls
    // once between each pair of neighbouring writes. The loop has no bound of its own: it stops at
    // the first turn in which the ride is finished before the application ends.
    for (let writes = 0; ; writes++) {
      const first = await launch();
      const ride = await first.load(NEW_RIDE);
      // Stays -1 until Play has been handled. After that it counts the seconds that have passed
      // completely: while the sixth is under way it is 5, and tick 5 must already be on the disk.
      let finished = -1;
      const rideOn = async () => {
        await ride.send({ type: Control.Play });
        for (finished = 0; finished < 15; finished++) {
          if (finished === 9) await ride.send(extendAt(9));
          await ride.pass(1);
        }
      };
      // When the application ends first, `rideOn` is left where it is, and `finished` keeps the
      // last second that the ride had completed.
      await Promise.race([first.faults.endAfter(writes), rideOn()]);
      if (!first.faults.hasEnded) break;
      crashes++;

      const second = await launch();
      const repaired = await storedRide(second.device, ride.id);
      if (!repaired.record) {
        // A ride may be absent from the disk only if the application ended before Play was done.
        // Once the rider has started, a record has to exist.
        expect(finished).toBe(-1);
        continue;
      }
      // This is -1 when the record was written but no second was. The ticks are then compared with
      // an empty list, and the active duration has to be 0 instead of -1, hence the `Math.max`
      // below.
      const lastTick = repaired.workoutData.length - 1;
      expect(ticksOf(repaired)).toEqual(upTo(lastTick));
      expect(lastTick).toBeGreaterThanOrEqual(finished);
      expect(repaired.record).toMatchObject({ isStable: true, isSynchronized: false });
      expect(repaired.record.activeDuration?.asSeconds()).toBe(Math.max(0, lastTick));
      // Tick 15 is the end of the extended ride. Nothing is left to ride, so no offer to resume is
      // expected and the turn is done.
      if (lastTick === 15) continue;

      expect(second.offered).toBe(ride.id);
      const resumed = await second.load({ workoutRecordId: ride.id });
      await resumed.send({ type: Control.Play });
      // 20 seconds are more than can be left of the ride, so it reaches its end from wherever it
      // was resumed.
      await resumed.pass(20);
      const done = await storedRide(second.device, ride.id);
      // The end depends on whether the extension reached the disk before the application ended: 12
      // + 3 * 0 = 12 without it, 12 + 3 * 1 = 15 with it.
      expect(ticksOf(done)).toEqual(upTo(12 + 3 * repaired.extendIntervals.length));
      expect(done.workoutData.every(({ power }) => power === 200)).toBe(true);
      expect(done.record).toMatchObject({ isStable: true, averagePower: 200 });
      expect(done.record?.dateTime.valueOf()).toBe(repaired.record.dateTime.valueOf());
    }
    // Guards against a loop that proves nothing: if no write were counted, the first turn would
    // already finish the ride and none of the checks above would run.
    expect(crashes).toBeGreaterThan(20);
  });

  test('twice keeps an extension from before the first end and one from after it', async () => {
    const ride = await (await launch()).load(NEW_RIDE);
    await ride.send({ type: Control.Play });
    await ride.send(extendAt(0));
    await ride.pass(11);
    const resumed = await (await launch()).load({ workoutRecordId: ride.id });
    await resumed.send({ type: Control.Play });
    await resumed.pass(1);
    // The ride gets to tick 12 with time to spare only because the extension from before the first
    // end was kept. With both, it lasts 12 + 3 + 3 = 18 seconds, so it is still under way at tick
    // 17, and the course ends at 18.
    await resumed.send(extendAt(12));
    await resumed.pass(5);

    const repaired = await storedRide((await launch()).device, ride.id);
    expect(ticksOf(repaired)).toEqual(upTo(17));
    expect(repaired.sparseCourseData.at(-1)?.seconds).toBe(18);
  });

  test('leaves a half-written line, to which a resumed ride does not append', async () => {
    const { device, load } = await launch();
    const ride = await load(LONG_RIDE);
    await ride.send({ type: Control.Play });
    await ride.pass(123);
    // The fragment has no line end. If the resumed ride simply appended to it, its first new line
    // would run together with the fragment and a tick would be lost.
    await riders.disk().files.append(relativeRideFilePath(ride.id), '2\t12');
    // The id in capitals must lead to the same ride and the same file. The first player is closed
    // only after this load, which shows that its closing does not disturb the ride that has been
    // resumed: 123 + 2 seconds end at tick 125.
    const resumed = await load({ workoutRecordId: ride.id.toUpperCase() });
    await ride.send({ type: Control.Dispose });
    await resumed.send({ type: Control.Play });
    await resumed.pass(2);
    expect(ticksOf(await storedRide(device, ride.id))).toEqual(upTo(125));
  });
});

test('a ride that broke off has the motivation that its rider told, also when it is not resumed', async () => {
  const { device, load } = await launch();
  const ride = await load(LONG_RIDE);
  await ride.send({ type: Control.Play });
  await device.settings.addOrUpdate(motivationSettingKey(ride.id), 4);
  await ride.pass(3);
  const { settings, container } = (await launch()).device;
  expect((await storedRide({ container }, ride.id)).record).toMatchObject({ isStable: true, motivation: 4 });
  // The answer moves: saving the figures copies it into the record and then deletes the setting,
  // so a 4 in the record goes with null here.
  expect(settings.value(motivationSettingKey(ride.id))).toBeNull();
});

test('what is logged of a ride that broke off is left to its rider, whoever signs in next', async () => {
  const { load } = await launch();
  const ride = await load(LONG_RIDE);
  await ride.send({ type: Control.Play });
  await ride.pass(3);

  // Started without `launch`, which would sign in the rider of the crashed ride. Here the repair
  // logs about the ride while nobody is signed in, and then member 7 signs in.
  const { container, credentials, bus, disk } = await riders.start();
  vi.spyOn(browserLastWords, 'take').mockReturnValue(null);
  vi.spyOn(browserLastWords, 'onEnd').mockReturnValue();
  container.get(LoggingFromMessageBus).init();
  await credentials.init();
  await repairCrashedRidesForAllMembers(container);
  await bus.publish({ type: MessageTypes.DidLogin, id: 7 });
  const filesThatNameIt = async () => {
    const paths = await disk.files.getFiles('log');
    const texts = await Promise.all(paths.map((path) => disk.files.read(path)));
    return paths.filter((_, index) => texts[index]!.includes(ride.id));
  };
  // Exactly one log file may name the ride, and it must be that of member 1001, not of member 7.
  // The logs are written in the background, hence the wait.
  await vi.waitFor(async () => expect(await filesThatNameIt()).toEqual([expect.stringMatching(/_1001\.log$/)]));
});

describe('the offer to resume', () => {
  // The crash consists in letting no more time pass for the ride. Its record stays unstable on the
  // disk with ticks 0 to 3, and the next launch treats it as broken off.
  async function crash() {
    const { device, load } = await launch();
    const ride = await load(LONG_RIDE);
    await ride.send({ type: Control.Play });
    await ride.pass(3);
    return { id: ride.id, records: device.container.get(WorkoutRecordRepository) };
  }

  test('leads to the player, and is made only once', async () => {
    const { id } = await crash();
    const { container } = (await launch()).device;
    const navigate = vi.spyOn(container.get(NavigationService), 'navigate').mockReturnValue();
    const modals = container.get(ModalService);
    offerToResumeCrashedRide(container);
    await vi.waitFor(() => expect(modals.props).toMatchObject({ title: 'Resume Workout?' }));
    (modals.props as BasicModalProps).onPrimary?.();
    await vi.waitFor(() => expect(navigate).toHaveBeenCalledWith('workout-player', { id }));
    expect(modals.isOpen).toBe(false);
    expect((await launch()).offered).toBeNull();
  });

  type Start = Awaited<ReturnType<typeof launch>>;
  async function startWithOffer(): Promise<Start> {
    const start = await launch();
    offerToResumeCrashedRide(start.device.container);
    return start;
  }
  async function resume({ device: { settings, container }, load }: Start) {
    const modals = container.get(ModalService);
    await vi.waitFor(() => expect(modals.isOpen).toBe(true));
    // Has to be read before the offer is accepted, since accepting it clears the setting, as the
    // wait below confirms.
    const id = settings.value(MemberSettingKey.CrashedRideId)!;
    vi.spyOn(container.get(NavigationService), 'navigate').mockReturnValue();
    (modals.props as BasicModalProps).onPrimary?.();
    await vi.waitFor(() => expect(settings.value(MemberSettingKey.CrashedRideId)).toBeNull());
    const ride = await load({ workoutRecordId: id });
    await ride.send({ type: Control.Play });
    await ride.pass(1);
    return ride;
  }
  // Moves only the date, as no fake timers are installed, so `vi.waitFor` goes on polling in real
  // time. Calls add up: two of them are 180 minutes.
  const waitLong = () => void vi.setSystemTime(Date.now() + 90 * 60_000);
  async function comeBackLater(start: Start): Promise<Start> {
    waitLong();
    await start.device.bus.publish({ type: MessageTypes.AppActivated });
    return start;
  }

  test.each<[string, (start: Start) => Promise<Start>]>([
    ['after hours on a page that stays open', comeBackLater],
    [
      'before a start that is hours later',
      () => {
        waitLong();
        return startWithOffer();
      },
    ],
    [
      'at a sign-in that is hours later',
      async (start) => {
        // `isLoggedIn` is observable state, so it is changed in an action, which lets whatever
        // observes it react to the sign-in.
        const signIn = (isLoggedIn: boolean) => runInAction(() => (start.device.login.isLoggedIn = isLoggedIn));
        signIn(false);
        await comeBackLater(start);
        signIn(true);
        return start;
      },
    ],
    ['when another ride begins', (start) => start.load(NEW_RIDE).then(() => start)],
    [
      'with Resume, after which the ride breaks off again',
      async (start) => {
        await resume(start);
        waitLong();
        return startWithOffer();
      },
    ],
  ])('ends %s, and the ride stays even if it is resumed and discarded then', async (_, goOn) => {
    const { id } = await crash();
    const start = await startWithOffer();
    const isOffered = ({ device }: Start) => device.container.get(ModalService).isOpen;
    await vi.waitFor(() => expect(isOffered(start)).toBe(true));
    // An offer that is already open outlasts the first 90 minutes. The cases that wait once more
    // come to 180 minutes, and by then it has to be gone.
    await comeBackLater(start);
    expect(isOffered(start)).toBe(true);

    const later = await goOn(start);
    const { settings } = later.device;
    const noted = () =>
      [MemberSettingKey.CrashedRideId, MemberSettingKey.UnsavedRideId].map((key) => settings.value(key));
    // Both settings must be cleared. As long as the second one names the ride, Discard would
    // delete the whole ride and not just end its resumption.
    await vi.waitFor(() => expect([isOffered(later), ...noted()]).toEqual([false, null, null]));
    const resumed = await later.load({ workoutRecordId: id });
    await resumed.send({ type: Control.Play });
    await resumed.pass(2);
    await resumed.send({ type: Control.Discard });
    const { record, workoutData } = await storedRide(later.device, id);
    expect([record?.isStable, record?.isDeleted]).toEqual([true, false]);
    // Ticks 0 to 3 from before the crash make 4 entries, and they must survive the discard.
    expect(workoutData.length).toBeGreaterThanOrEqual(4);
  });

  test('leaves the choice to discard the whole ride, even if it breaks off again when it is resumed', async () => {
    const { id } = await crash();
    await resume(await startWithOffer());
    const start = await startWithOffer();
    // Resumed for the second time, and soon enough for the ride to count as unsaved still, so
    // Discard deletes all of it, in contrast to the cases above.
    const ride = await resume(start);
    await ride.send({ type: Control.Discard });
    expect((await storedRide(start.device, id)).record?.isDeleted).toBe(true);
  });

  test('lies over no other ride, and is ended only once, although a full disk cannot forget it', async () => {
    await crash();
    const { device, faults, load } = await startWithOffer();
    const modals = device.container.get(ModalService);
    await vi.waitFor(() => expect(modals.isOpen).toBe(true));
    faults.isFull = true;
    await load(NEW_RIDE);
    const failures = () => device.logs.filter((line) => line.includes('was not forgotten'));
    // The setting names the ride, and another one tells whether it may be deleted.
    await vi.waitFor(() => expect([modals.isOpen, failures().length]).toEqual([false, 2]));
  });

  test('counts its hour from the last second that was ridden', async () => {
    const { id, records } = await crash();
    // Makes the record look three hours old although its last second was ridden just now. The
    // offer must still be made, so it cannot depend on `updated`, which every save renews.
    await records.update({ id, updated: utcNow().subtract(3, 'hours') });
    expect((await launch()).offered).toBe(id);
  });

  // In the second case the clock is set back three days, so the last second of the ride lies in
  // the future. Such a ride must not pass for a recent one.
  test.each([
    ['an old ride', () => void vi.setSystemTime(Date.now() + 62 * 60_000)],
    ['a ride under a clock that was days ahead', () => void vi.setSystemTime(Date.now() - 3 * 86_400_000)],
    [
      "another member's ride",
      () => riders.disk().database.executeSql('UPDATE WorkoutRecord SET memberId = memberId + 1'),
    ],
  ])('is not made for %s, which is repaired all the same', async (_, change) => {
    const { id } = await crash();
    await change();
    const { device, offered } = await launch();
    expect(offered).toBeNull();
    expect((await storedRide(device, id)).record).toMatchObject({ isStable: true, averagePower: 200 });
  });
});

describe('a full disk', () => {
  test.each([
    ['the first', 0],
    ['a later', 30],
  ])('during %s minute loses no second', async (_, secondsBefore) => {
    const { device, faults, load } = await launch();
    const ride = await load(LONG_RIDE);
    faults.isFull = secondsBefore === 0;
    await ride.send({ type: Control.Play });
    await ride.pass(secondsBefore);
    faults.isFull = true;
    await ride.pass(60);
    // One more second is enough to store the whole backlog, because each round of the write queue
    // begins by catching up. The last tick is therefore 0 + 60 + 1 = 61 or 30 + 60 + 1 = 91.
    faults.isFull = false;
    await ride.pass(1);
    const stored = await storedRide(device, ride.id);
    expect(ticksOf(stored)).toEqual(upTo(secondsBefore + 61));
    expect(stored.record).toMatchObject({ isStable: false });
    // The queue logs a failure only while no alarm is running, so a minute of failed writes leaves
    // a single line.
    expect(device.logs.filter((line) => line.includes('could not be written'))).toHaveLength(1);
  });

  test('is told to the rider during the ride, once and not for a short failure', async () => {
    const { device, faults, load } = await launch();
    const ride = await load(LONG_RIDE);
    await ride.send({ type: Control.Play });
    // The alarm goes off after 10 seconds of failing. A failure of 5 seconds ends before that and
    // stays silent, while one of 60 seconds leads to one notice.
    for (const seconds of [5, 60]) {
      await ride.pass(30);
      faults.isFull = true;
      await ride.pass(seconds);
      faults.isFull = false;
    }
    expect(device.notices).toMatchObject([{ message: expect.stringContaining('out of space') }]);
    await ride.pass(5);
    expect(device.notices).toEqual([]);
  });

  test('at the end is told to the rider, and the ride is saved when there is room, even after the player has closed', async () => {
    const { device, faults, load } = await launch();
    const processed = vi.fn<() => void>();
    device.bus.subscribe(MessageTypes.WorkoutRecordProcessingComplete, processed);
    const ride = await load(NEW_RIDE);
    await ride.send({ type: Control.Play });
    await ride.pass(10);
    faults.isFull = true;
    await ride.pass(2);
    await ride.send({ type: Control.Dispose });
    // A ride that is over has no ticks, so from here on only the retry every 5 seconds writes.
    // Some 24 retries fail in this time, far more than the five attempts of a step, but a full
    // disk does not count towards those.
    await ride.pass(120);
    expect(device.notices).toMatchObject([{ message: expect.stringContaining('out of space') }]);
    expect(processed).not.toHaveBeenCalled();
    const { unsaved } = device.container.get(RidesUnderWay);
    expect([...unsaved]).toEqual([ride.id]);

    faults.isFull = false;
    await ride.pass(5);
    expect(unsaved.size).toBe(0);
    expect(device.notices).toEqual([]);
    const stored = await storedRide(device, ride.id);
    expect(ticksOf(stored)).toEqual(upTo(12));
    expect(stored.record).toMatchObject({ isStable: true, averagePower: 200 });
    expect(processed).toHaveBeenCalledOnce();
  });
});

describe('saving', () => {
  test('counts the last seconds of a ride although the disk is still busy with an earlier one', async () => {
    const { device, time, load } = await launch();
    const ride = await load(NEW_RIDE);
    await ride.send({ type: Control.Play });
    await ride.pass(8);
    const files = device.container.get(FileSystem);
    const append = files.append.bind(files);
    // While the append for second 9 is still running, 3 more seconds pass and the ride ends: 8 + 1
    // + 3 = 12. The figures must include these seconds, although the write under way began without
    // them.
    vi.spyOn(files, 'append').mockImplementationOnce((...args) => {
      time.advance(3000);
      return append(...args);
    });
    await ride.pass(1);
    await ride.player.written;
    expect((await storedRide(device, ride.id)).record?.duration.asSeconds()).toBe(12);
  });

  test('is tried for as long as it fails', async () => {
    const { device, load } = await launch();
    const ride = await load(NEW_RIDE);
    await ride.send({ type: Control.Play });
    const read = vi.spyOn(device.container.get(FileSystem), 'read').mockRejectedValue(new Error('The file is locked'));
    // This error is not a full disk, so a step that may be given up would be dropped at its fifth
    // failure, after about 20 seconds of retries. The ride must still be waiting to be saved after
    // 120.
    await ride.pass(120);
    read.mockRestore();
    await ride.pass(5);
    expect((await storedRide(device, ride.id)).record).toMatchObject({ isStable: true, averagePower: 200 });
  });

  test('is not called done while there is no room to replace files that the browser has deleted', async () => {
    const { device, load } = await launch();
    const processed = vi.fn<() => void>();
    device.bus.subscribe(MessageTypes.WorkoutRecordProcessingComplete, processed);
    const ride = await load(NEW_RIDE);
    await ride.send({ type: Control.Play });
    const lookUp = vi
      .spyOn(device.container.get(StorageType), 'lookUpFiles')
      .mockRejectedValue(new SqliteError('The disk is full', DISK_FULL));
    // The ride ends after 12 seconds and the alarm follows 10 seconds later, so the notice is
    // there well within this minute.
    await ride.pass(60);
    expect(device.notices).toMatchObject([{ message: expect.stringContaining('out of space') }]);
    expect(processed).not.toHaveBeenCalled();
    lookUp.mockRestore();
    await ride.pass(5);
    expect(device.notices).toEqual([]);
    expect(processed).toHaveBeenCalledOnce();
  });

  test('works for a workout that does not name itself as an interval', async () => {
    const { device, load } = await launch();
    const workouts = device.container.get(WorkoutRepository);
    const file = await workouts.readData(TEST_WORKOUT_ID);
    vi.spyOn(workouts, 'readData').mockResolvedValue(file.replace('\tWorkout', '\tAll of it'));
    const ride = await load(NEW_RIDE);
    await ride.send({ type: Control.Play });
    await ride.pass(12);
    expect((await storedRide(device, ride.id)).record).toMatchObject({ isStable: true, averagePower: 200 });
  });
});
