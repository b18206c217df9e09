/*
 * Checks what becomes of one ride when two signed-in devices, a phone and a tablet, change it
 * through the same test web service. Before each test the phone finishes a ride of 300 seconds and
 * both devices synchronise, so both start from the same copy. A typical test then changes the ride
 * on one device, lets the other act on its old copy, and calls everywhere, which synchronises both
 * and compares the service, the phone and the tablet. The last tests follow the levels that are
 * computed from the ride.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { SurveyOptionKind, WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { SurveyResponseRepository } from '@app/data/repositories/plainRepositories';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { DaylampEndpoint } from '@app/domain/day-colors/DaylampEndpoint';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import type { RideEdits } from '@app/domain/rides/rideEndpoints';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { RideMatchingService } from '@app/domain/scheduling/RideMatchingService';
import { SyncState } from '@app/domain/sync/ISyncService';
import { PlayerFactory } from '@app/player/PlayerFactory';
import { surveyOptions } from '@service/catalogue/surveyOptions';
import { levelsOf, updateLevels } from '@service/levels/updateLevels';
import { classificationsOf } from '@service/tables/Survey';
import { robin, serviceForEachTest } from '@testing/service';
import { finishRide, rowsOf, signedInDevice, syncFully } from '@testing/synchronisation';
import type { TestDevice } from '@testing/testDevice';
import { beforeEach, describe, expect, it, vi } from 'vitest';

// Each test runs several whole synchronisations, and the hook signs in two devices besides.
vi.setConfig({ testTimeout: 120_000, hookTimeout: 60_000 });

const { current, read } = serviceForEachTest();
/**
 * Both devices use this one id, so what they finish are copies of the same ride and not two rides.
 */
const id = 'ride';
const dateTime = utcNow().subtract(1, 'day').startOf('second');

let phone: TestDevice;
let tablet: TestDevice;

/**
 * The values come last in the spread, so a test can replace the start time.
 */
const ride = (device: TestDevice, seconds: number, values: Partial<DbWorkoutRecord> = {}) =>
  finishRide(device, { id, dateTime, ...values }, seconds);
const rides = ({ container }: TestDevice) => container.get(WorkoutRecordService);

/**
 * Expects the edit to be accepted, so that a refused one fails here and not in a later comparison.
 */
async function edit({ container }: TestDevice, changes: Partial<RideEdits>): Promise<void> {
  expect(await container.get(WorkoutRecordDetailsService).updateWorkoutRecordDetails(id, changes)).toBe(true);
}

/** Matches the ride with a planned activity, as the panel of a completed ride does. */
async function match({ container, sync, members }: TestDevice): Promise<void> {
  const { id: memberId } = members.current!;
  const planned = new PlannedActivity({ date: toStoredDay(dateTime), memberId, creatorId: memberId, name: 'Planned' });
  // The planned activity has to be stored before the ride can be matched with it. The resync at
  // the end then sends the ride.
  await container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(planned);
  await container.get(RideMatchingService).updateActivityMatch(planned, id);
  expect(await sync.resyncRide(id)).toBe(true);
}

/** The ride as the web service, the phone and the tablet have it when both devices are up to date. */
async function everywhere<Found>(inRecord: (record: Partial<DbWorkoutRecord>, seconds: number) => Found) {
  // The tablet goes first to send what it did with its old copy, then the phone sends its own and
  // takes in the tablet's. The tablet's second turn brings it what the phone has sent.
  for (const device of [tablet, phone, tablet]) expect(await syncFully(device)).toEqual([]);
  const [served] = await read(`v4/workoutrecords?ids=${id}`);
  const onDevice = async (device: TestDevice) => {
    const { workoutData } = await device.container.get(ActivityDataService).readData(id);
    return inRecord((await rides(device).get(id))!, workoutData.length);
  };
  // The order is service, phone, tablet. The service's points come inside its answer, while a
  // device's are read through its ActivityDataService.
  return [inRecord(served, served.data.workoutDataPoints.length), await onDevice(phone), await onDevice(tablet)];
}

beforeEach(async () => {
  [phone, tablet] = [
    await signedInDevice(current.service.apiAddress),
    await signedInDevice(current.service.apiAddress),
  ];
  await ride(phone, 300);
  // The phone goes first: the tablet can only receive the ride once the service has it.
  for (const device of [phone, tablet]) await syncFully(device);
});

describe('a ride that the phone has finished keeps all of its seconds when a tablet with an old copy', () => {
  // The rows hold functions because the table is built while the tests are collected, before the
  // hook has assigned the phone and the tablet.
  it.each<[string, () => Promise<unknown>]>([
    ['sends it again', () => tablet.sync.resyncRide(id)],
    ['matches it', () => match(tablet)],
    ['edits it', () => edit(tablet, { notes: 'Hot' })],
    ['stores an edit before sending it', () => rides(tablet).updateWorkoutRecordProps(id, { notes: 'Hot' }, true)],
    ['resumes it', () => tablet.container.get(PlayerFactory).prepareRide({ workoutRecordId: id })],
  ])('%s', async (_action, act) => {
    // The ride grows from 300 to 1500 seconds and is sent, but the tablet has not synchronised
    // since and still holds the short copy when it acts.
    await ride(phone, 1500);
    await syncFully(phone);
    await act();
    // A ride has one data point more than its seconds, so 1500 seconds give 1501.
    expect(await everywhere((_, seconds) => seconds)).toEqual([1501, 1501, 1501]);
  });
});

describe('a ride that the phone has ridden on stays when a tablet deletes its old copy', () => {
  const rideOn = () => ride(phone, 1500);
  // Starts an hour later and is shorter than the first 300 seconds, so length alone cannot tell
  // which copy is newer. The clone leaves the shared start time as it is for the other tests.
  const rideAnew = () => ride(phone, 200, { dateTime: dateTime.clone().add(1, 'hour') });
  const deleteOn = ({ container }: TestDevice) => container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(id);

  // The number is the count of data points that must be left everywhere, and the steps run one
  // after the other in the order of the list.
  it.each([
    ['before the phone sends the ride', 1501, [() => deleteOn(tablet), rideOn]],
    ['afterwards', 1501, [rideOn, () => syncFully(phone), () => deleteOn(tablet)]],
    ['before the phone sends one that is shorter now', 201, [rideAnew, () => deleteOn(tablet)]],
    ['afterwards, and it is shorter now', 201, [rideAnew, () => syncFully(phone), () => deleteOn(tablet)]],
  ])('%s', async (_, left, steps) => {
    for (const step of steps) await step();
    expect(await everywhere((_record, seconds) => seconds)).toEqual([left, left, left]);
    // By now the tablet has the current copy, so the same deletion must take effect. Without this
    // half the test would also pass if deleting did nothing at all.
    await deleteOn(tablet);
    await syncFully(phone);
    expect(await rides(phone).get(id)).toBeNull();
  });
});

it('a ride that is deleted before its shorter, later part was sent stays deleted', async () => {
  // The service still has the first copy with 301 points, and the phone deletes the ride before it
  // has sent the 201 newer ones. The synchronisation must not bring the served copy back.
  await ride(phone, 200, { dateTime: dateTime.clone().add(1, 'hour') });
  await phone.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(id);
  await syncFully(phone);
  expect(await rides(phone).get(id)).toBeNull();
});

it('a ride whose file is damaged can be deleted', async () => {
  // Writes a line that breaks off at an opening brace in place of the ride's seconds, so the
  // deletion has to manage without readable data.
  await phone.disk.files.write(phone.container.get(ActivityDataService).toDataFilePath(id), '1\t{');
  await phone.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(id);
  await syncFully(phone);
  expect(await rides(phone).get(id)).toBeNull();
});

it('a refresh that takes too long has ended when the ride is resumed', async () => {
  const { sync, container } = tablet;
  // Bound before the spy replaces the method. Calling sync.refreshRide inside the mock would call
  // the mock again without end.
  const refresh = sync.refreshRide.bind(sync);
  // Passes 200 as the limit whatever the caller asks for, so the test need not wait for the usual
  // one.
  vi.spyOn(sync, 'refreshRide').mockImplementation((rideId) => refresh(rideId, 200));
  // The request gets no answer, so the refresh can end only by giving up.
  current.service.faults.set('GET v4/workoutrecords', { hangs: true });
  await container.get(PlayerFactory).prepareRide({ workoutRecordId: id });
  // Checked right after prepareRide resolves: no refresh may still be running behind the resumed
  // ride.
  expect(sync.state).toBe(SyncState.Stopped);
});

it('a shorter copy replaces a longer one when it was ridden later', async () => {
  const back = dateTime.clone().add(1, 'hour');
  // The tablet's 201 points meet the 301 that the phone sent before. The later start decides, not
  // the length.
  await ride(tablet, 200, { dateTime: back });
  expect(await everywhere((_, seconds) => seconds)).toEqual([201, 201, 201]);
});

describe('notes, FTP and exclusion that one device has saved stay when another with an old copy', () => {
  const saved = { notes: 'Hot', ftp: 250, useInTssScore: false };

  // The third column holds the fields that the action itself changes, which must arrive beside the
  // saved ones. In the row with Promise.all neither store waits for the other, and both flags must
  // survive.
  it.each<[string, () => Promise<unknown>, object]>([
    ['sends it again', () => tablet.sync.resyncRide(id), {}],
    ['matches it', () => match(tablet), {}],
    ['saves another field', () => edit(tablet, { excludeFromPRs: true }), { excludeFromPRs: true }],
    [
      'stores another field before sending it',
      () => rides(tablet).updateWorkoutRecordProps(id, { excludeFromPRs: true }, true),
      { excludeFromPRs: true },
    ],
    [
      'stores two other fields at the same moment',
      () =>
        Promise.all(
          [{ excludeFromPRs: true }, { excludeFromKestrel: true }].map((change) =>
            rides(tablet).updateWorkoutRecordProps(id, { ...change, isSynchronized: false }),
          ),
        ),
      { excludeFromPRs: true, excludeFromKestrel: true },
    ],
    ['has ridden on', () => ride(tablet, 600), {}],
  ])('%s', async (_, act, changes) => {
    // Only the phone makes this edit. The tablet does not synchronise before it acts, so its copy
    // lacks these three values.
    await edit(phone, saved);
    await act();
    const expected = { ...saved, ...changes };
    const found = await everywhere((record) => record);
    expect(found).toMatchObject([expected, expected, expected]);
    // No particular score is expected, only that the service and both devices agree on it.
    expect(new Set(found.map(({ tss }) => tss)).size).toBe(1);
  });
});

/** Gives the web service's verdict that the ride was passed, which only the next change of the levels heeds. */
function passRide() {
  const owner = { data: current.service.data, memberId: robin.member.Id };
  const verdicts = classificationsOf(owner);
  // Needs an entry for the ride, which exists because the hook has already sent it. The other
  // values of that entry are kept.
  verdicts.set(id, { ...verdicts.get(id)!, type: Outcome.Pass, typeAsRidden: Outcome.Pass });
  return owner;
}

it.each([
  ['deleted', () => phone.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(id)],
  ['left out of the levels', () => edit(phone, { excludeFromProgressionHistory: true })],
])(
  'levels and day colours follow at once when a ride is %s, and with the next request of another device',
  async (_, act) => {
    // The pass has to count in the levels first, or removing the ride would leave nothing to
    // change.
    updateLevels(passRide());
    for (const device of [phone, tablet]) {
      // Makes the device ask for the levels anew instead of reusing an earlier answer.
      device.client.resetCache();
      await device.sync.syncRungmarks();
    }
    const levelsOn = (device: TestDevice) => rowsOf(device, 'SELECT id, rungmark FROM CyclingRungmark ORDER BY id');
    const before = await levelsOn(phone);
    expect(await levelsOn(tablet)).toEqual(before);
    // The result is dropped: the call makes sure that the service exists before the ride changes,
    // so that it can react.
    phone.container.get(DaylampService);
    const askForColors = vi.spyOn(phone.container.get(DaylampEndpoint), 'get');
    await act();
    // The new levels may arrive after the action has resolved, hence the polling. The tablet is
    // compared further down, once the phone is known to have changed.
    await expect.poll(() => levelsOn(phone), { timeout: 20_000 }).not.toEqual(before);
    await vi.waitFor(() => expect(askForColors).toHaveBeenCalled());
    await tablet.sync.syncMember();
    await expect.poll(() => levelsOn(tablet), { timeout: 20_000 }).toEqual(await levelsOn(phone));
  },
);

it('an answer that was given offline moves the levels with the synchronisation that sends it', async () => {
  const owner = passRide();
  const { id: surveyOptionId, type } = surveyOptions.all().find(({ kind }) => kind === SurveyOptionKind.Easy)!;
  // The answer carries the id of the ride that it is about.
  const answer = { id, memberId: robin.member.Id, surveyOptionId, type, text: null, created: utcNow() };
  // Goes straight into the phone's repository and is marked as not synchronised, so the next
  // synchronisation has to send it.
  await phone.container.get(SurveyResponseRepository).save({ ...answer, updated: utcNow(), isSynchronized: false });
  const before = levelsOf(owner).all();
  await syncFully(phone);
  const levels = levelsOf(owner).all();
  expect(levels).not.toEqual(before);
  const stored = await rowsOf(phone, 'SELECT id, rungmark FROM CyclingRungmark ORDER BY id');
  // Sorted by id like the rows of the query, because toEqual compares the order too.
  expect(stored).toEqual(levels.map(({ id, rungmark }) => ({ id, rungmark })).toSorted((a, b) => a.id - b.id));
});
