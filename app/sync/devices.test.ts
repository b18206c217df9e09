/*
 * Plays whole synchronisations between test devices and a test web service, and checks that they
 * end in the same state. Most scenarios follow one pattern: devices start in step, make changes
 * offline or in the middle of a request, synchronise in a chosen order, and are then compared with
 * the service and with each other. Two helpers create the difficult moments: offline cuts a device
 * off while it works, and duringRequest slips an edit between an answer and its reading. Faults
 * set on the service stand for refusals and lost connections. The order of the rounds matters,
 * because a device learns of a change only after the other has sent it.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { CyclingRungmarkChangeReasonSimplified as Reason } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { SurveyResponseRepository } from '@app/data/repositories/plainRepositories';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import { PlannedActivityService } from '@app/domain/calendar/PlannedActivityService';
import { TEMP_SYNC_MOMENT } from '@app/domain/calendar/tempSyncMoment';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { SurveyResponseService } from '@app/domain/surveys/rideOutcomes';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import { teamTable } from '@service/workouts/teams';
import { noor, robin, sentRide, serviceForEachTest, tokenOf } from '@testing/service';
import { rowWith } from '@testing/storedRows';
import { finishRide, rowsOf, signedInDevice, syncFully, WORKOUT_ID } from '@testing/synchronisation';
import type { TestDevice } from '@testing/testDevice';
import type { AxiosResponse } from 'axios';
import { describe, expect, it, vi } from 'vitest';

// Ten minutes, given in milliseconds, because a single test signs in devices and runs many full
// synchronisations.
vi.setConfig({ testTimeout: 600_000 });

const TEXT_SIZE = MemberSettingKey.WorkoutInstructionTextSize;
const { call, current, read } = serviceForEachTest();

/**
 * The empty list means that no command has failed; syncFully names those that did. Starting from a
 * complete state makes later differences the work of the test alone.
 */
async function syncedDevice(): Promise<TestDevice> {
  const device = await signedInDevice(current.service.apiAddress);
  expect(await syncFully(device)).toEqual([]);
  return device;
}

const favorites = ({ container }: TestDevice) => container.get(WorkoutFavoriteService);
const rides = ({ container }: TestDevice) => container.get(WorkoutRecordService);
const editNotes = (device: TestDevice, id: string, notes: string) =>
  rides(device).updateWorkoutRecordProps(id, { notes }, true);
const deleteRide = ({ container }: TestDevice, id: string) =>
  container.get(WorkoutRecordRepository).markForDeletion(id);
/**
 * Sorted, so that the expectations do not depend on the order in which the service lists its
 * rides.
 */
const ridesOnService = async (token?: string): Promise<string[]> =>
  (await read('v4/workoutrecords', token)).map(({ id }: { id: string }) => id).sort();

/** The device's requests go to a port where nothing listens until the work is done. */
async function offline(device: TestDevice, work: () => Promise<unknown>): Promise<void> {
  // A device has two HTTP clients, and both must be diverted, or some requests would still reach
  // the service.
  const instances = [device.client.cachedInstance, device.client.uncachedInstance];
  device.network.setConnected(false);
  for (const { defaults } of instances) defaults.baseURL = 'http://127.0.0.1:9/';
  await work();
  // Proves that the device was really cut off: a synchronisation without failures here would make
  // the rest of the test meaningless. It has to run before the addresses are restored.
  expect(await syncFully(device)).not.toEqual([]);
  for (const { defaults } of instances) defaults.baseURL = current.service.apiAddress;
}

/** Does the work once, after the web service has answered a matching request and before the device reads the answer. */
function duringRequest({ client }: TestDevice, request: RegExp, work: () => Promise<unknown>): void {
  // Shared by both clients, so the work is done once, whichever of them sends the matching
  // request.
  let isDone = false;
  for (const { interceptors } of [client.cachedInstance, client.uncachedInstance]) {
    interceptors.response.use(async (response: AxiosResponse) => {
      // The tested text looks like "put v2/workoutfavorites", with the method in lower case, so
      // the patterns can pick out one kind of request.
      if (isDone || !request.test(`${response.config.method} ${response.config.url}`)) return response;
      // Set before the work begins, because the work may send requests of its own that match as
      // well.
      isDone = true;
      await work();
      return response;
    });
  }
}

describe('two devices', () => {
  it('agree with the web service after each was offline in turn', async () => {
    const [phone, tablet] = [await syncedDevice(), await syncedDevice()];
    // Three rides with three fates: one is edited on the tablet, one deleted on the phone, and one
    // meets both. They must be on both devices before the conflict starts, hence the two
    // synchronisations below.
    for (const id of ['edited', 'deleted', 'disputed']) await finishRide(phone, { id });
    // Begins as a favourite, so that the tablet's later false is a real change and not the initial
    // state.
    await favorites(phone).updateWorkoutFavorite(RAMP_TEST_ID, true);
    await syncFully(phone);
    await syncFully(tablet);

    await offline(phone, async () => {
      await favorites(phone).updateWorkoutFavorite(WORKOUT_ID, true);
      await phone.settings.addOrUpdate(TEXT_SIZE, 'large');
      await deleteRide(phone, 'deleted');
      await deleteRide(phone, 'disputed');
      await finishRide(phone, { id: 'cellar' });
    });
    await offline(tablet, async () => {
      // The tablet touches the same favourite only through getOrCreate. The phone's earlier true
      // has to survive that, although the tablet's row is younger.
      await favorites(tablet).getOrCreate(WORKOUT_ID);
      await favorites(tablet).updateWorkoutFavorite(RAMP_TEST_ID, false);
      await tablet.settings.addOrUpdate(MemberSettingKey.PedalToExtendWorkout, true);
      await editNotes(tablet, 'edited', 'Heavy legs');
      // Made after the phone has marked the ride for deletion. The edit is later, and the deletion
      // must win all the same.
      await editNotes(tablet, 'disputed', 'Too late');
    });
    // The phone sends, the tablet sends and receives, and the second pair of rounds brings the
    // tablet's changes back to the phone and checks that nothing is left in conflict.
    for (const device of [phone, tablet, phone, tablet]) expect(await syncFully(device)).toEqual([]);

    expect(await ridesOnService()).toEqual(['cellar', 'edited']);
    expect(await read(`v2/workoutfavorites?ids=${WORKOUT_ID},${RAMP_TEST_ID}`)).toMatchObject([
      { value: true },
      { value: false },
    ]);
    for (const device of [phone, tablet]) {
      // Activity is a copy of the rides, so a change that reached only one of the two tables would
      // show here.
      for (const table of ['WorkoutRecord', 'Activity']) {
        expect(await rowsOf(device, `SELECT id, notes, isSynchronized FROM ${table} ORDER BY id`)).toEqual([
          { id: 'cellar', notes: null, isSynchronized: 1 },
          { id: 'edited', notes: 'Heavy legs', isSynchronized: 1 },
        ]);
      }
      // Takes the word at the start of the file name, so "WorkoutRecords/edited.x" gives "edited".
      // The set below ignores that several files may belong to one ride.
      const files = (await device.disk.files.getFiles('WorkoutRecords')).map((path) => /(\w+)[^/]*$/.exec(path)![1]);
      expect(new Set(files)).toEqual(new Set(['cellar', 'edited']));
      expect(await favorites(device).isFavorite(WORKOUT_ID)).toBe(true);
      expect(await favorites(device).isFavorite(RAMP_TEST_ID)).toBe(false);
      expect(device.settings.value(TEXT_SIZE)).toBe('large');
      expect(device.settings.value(MemberSettingKey.PedalToExtendWorkout)).toBe(true);
    }
  });

  // The order of the choices is fixed and the order of arrival varies. If the last arrival simply
  // won, the case "later" would fail, since there the older choice reaches the service second.
  it.each(['earlier', 'later'] as const)('hold the later choice, also when the %s one arrives first', async (first) => {
    const [phone, tablet] = [await syncedDevice(), await syncedDevice()];
    const { id } = await finishRide(phone);
    expect(await syncFully(phone)).toEqual([]);
    // Writes three kinds of data at once, a setting, a favourite and a survey answer, each with a
    // value that tells the two moments apart: large, true and Easy for the later, small, false and
    // Hard for the earlier.
    const choose = async (device: TestDevice, isLater: boolean) => {
      await device.settings.addOrUpdate(TEXT_SIZE, isLater ? 'large' : 'small');
      await favorites(device).updateWorkoutFavorite(RAMP_TEST_ID, isLater);
      const option = { id: isLater ? 5 : 6, type: 1 };
      await device.container.get(SurveyResponseService).saveSurveyResponse(id, option, isLater ? 'Easy' : 'Hard');
    };
    // Nested on purpose: the tablet chooses while the phone is still cut off. So neither device
    // has seen the other's choice, and the phone's is certain to be the older one.
    await offline(phone, async () => {
      await choose(phone, false);
      await offline(tablet, () => choose(tablet, true));
    });
    // The device that starts also ends the row, because in its first round it cannot yet know what
    // the other is going to send.
    const order = first === 'earlier' ? [phone, tablet, phone] : [tablet, phone, tablet];
    for (const device of order) expect(await syncFully(device)).toEqual([]);

    const stored = [
      await read(`v1/membersettings?ids=${TEXT_SIZE}`),
      await read(`v2/workoutfavorites?ids=${RAMP_TEST_ID}`),
      await read(`v1/surveyresponses?ids=${id}`),
    ];
    expect(stored).toMatchObject([[{ value: 'large' }], [{ value: true }], [{ text: 'Easy' }]]);
    for (const device of [phone, tablet]) {
      expect(device.settings.value(TEXT_SIZE)).toBe('large');
      expect(await favorites(device).isFavorite(RAMP_TEST_ID)).toBe(true);
      const answers = await rowsOf(device, 'SELECT surveyOptionId, text, isSynchronized FROM SurveyResponse');
      expect(answers).toEqual([{ surveyOptionId: 5, text: 'Easy', isSynchronized: 1 }]);
    }
  });

  it('share the answer to a survey', async () => {
    const [phone, tablet] = [await syncedDevice(), await syncedDevice()];
    const { id, memberId } = await finishRide(phone);
    const answer = { id, memberId, surveyOptionId: 5, type: 1, text: 'Hot room', created: utcNow(), updated: utcNow() };
    // Saved straight through the repository and marked as unsent, so only the synchronisation can
    // carry it to the tablet.
    await phone.container.get(SurveyResponseRepository).save({ ...answer, isSynchronized: false });
    // The phone has to come first, or the tablet would find nothing to pull.
    for (const device of [phone, tablet]) {
      expect(await syncFully(device)).toEqual([]);
      expect(await rowsOf(device, 'SELECT id, text, isSynchronized FROM SurveyResponse')).toEqual([
        { id, text: 'Hot room', isSynchronized: 1 },
      ]);
    }
  });

  it('hold the same seconds, intervals and figures of a ride, also after the second has sent it back', async () => {
    const [phone, tablet] = [await syncedDevice(), await syncedDevice()];
    const { id } = await finishRide(phone, { motivation: 4 }, 1500);
    // Joins the content of the ride file with the figures in the row. Notes are left out, since
    // the test changes them later and compares again.
    const summarize = async (device: TestDevice) => {
      const data = await device.container.get(ActivityDataService).readData(id);
      const columns =
        'dateTime, duration, ftp, originalFtp, workoutId, tss, kj, averagePower, normalizedPower, distance, activeDuration';
      return { ...data, rows: await rowsOf(device, `SELECT ${columns} FROM WorkoutRecord`) };
    };
    const recorded = await summarize(phone);
    // A length of 1500 gives 1501 points, one more than the length. The check also makes sure that
    // there are several intervals, so that the comparisons below are not about empty lists.
    expect([recorded.workoutData.length, recorded.intervalData.length > 1]).toEqual([1501, true]);

    expect(await phone.sync.syncPostRide(id, false, 60_000)).toBe(true);
    await syncFully(tablet);
    expect(await summarize(tablet)).toEqual(recorded);

    // The edit makes the tablet upload the whole ride from what it has pulled. Anything lost or
    // rounded on the way would come back to the phone and differ from the recording.
    await editNotes(tablet, id, 'Edited');
    await syncFully(phone);
    expect((await rides(phone).get(id))?.notes).toBe('Edited');
    expect(await summarize(phone)).toEqual(recorded);
    // Motivation is not among the compared columns, so it is checked on the service, after the
    // upload by the second device.
    expect(await read(`v4/workoutrecords?ids=${id}`)).toMatchObject([{ motivation: 4 }]);
  });
});

it('a ride whose clock was months ahead is listed today on every device, and lowers no level', async () => {
  const [phone, tablet] = [await syncedDevice(), await syncedDevice()];
  // Puts a sound ride of yesterday directly on the service, as the neighbour against which the
  // misdated one could distort the levels.
  await call('PUT', 'v4/workoutrecords', sentRide({ WorkoutId: 20602, DateTime: utcNow().subtract(1, 'day') }));
  await finishRide(phone, { id: 'ahead', workoutId: 20601, dateTime: utcNow().add(200, 'days') });
  for (const device of [phone, phone, tablet]) expect(await syncFully(device)).toEqual([]);
  for (const device of [phone, tablet]) {
    const start = (await rides(device).get('ahead'))!.dateTime;
    // The absolute difference allows for a start shortly before or after now, but not for the 200
    // days of the wrong clock.
    expect(Math.abs(start.diff(utcNow(), 'minutes'))).toBeLessThan(10);
    // Time between rides lowers levels, so a date 200 days ahead would make yesterday's ride look
    // long past and leave rows with this reason.
    const decayed = `SELECT id FROM CyclingRungmark WHERE reason = ${Reason.TimeDecay}`;
    expect(await rowsOf(device, decayed)).toEqual([]);
  }
});

describe('an edit that is made during a request', () => {
  it('survives the answer to the push of its row', async () => {
    const phone = await syncedDevice();
    const { id } = await finishRide(phone);
    await favorites(phone).updateWorkoutFavorite(WORKOUT_ID, true);
    // With sync switched off, the setting waits for syncFully, so that its request is made under
    // the eyes of duringRequest.
    await phone.settings.addOrUpdate(TEXT_SIZE, 'large', { sync: false });
    // The edit falls between the moment when the service stores the old value and the moment when
    // the device records the success. Marking the row as synchronised then would lose the edit.
    duringRequest(phone, /^put v2\/workoutfavorites/, () => favorites(phone).updateWorkoutFavorite(WORKOUT_ID, false));
    duringRequest(phone, /^put v1\/membersettings/, () =>
      phone.settings.addOrUpdate(TEXT_SIZE, 'small', { sync: false }),
    );
    duringRequest(phone, /^put v4\/workoutrecords/, () =>
      rides(phone).updateWorkoutRecordProps(id, { notes: 'Later', isSynchronized: false }),
    );
    await syncFully(phone);
    // The first round sends the old values and triggers the edits, and the second has to find
    // these still unsent.
    await syncFully(phone);

    expect(await read(`v2/workoutfavorites?ids=${WORKOUT_ID}`)).toMatchObject([{ value: false }]);
    expect(await read(`v1/membersettings?ids=${TEXT_SIZE}`)).toMatchObject([{ value: 'small' }]);
    expect(await read(`v4/workoutrecords?ids=${id}`)).toMatchObject([{ notes: 'Later' }]);
  });

  it('survives the pull of its row', async () => {
    const [phone, tablet] = [await syncedDevice(), await syncedDevice()];
    const { id } = await finishRide(phone);
    await syncFully(phone);
    await syncFully(tablet);
    await editNotes(phone, id, 'From the phone');
    // The tablet already has an answer with the ride alive, and marks the ride as deleted before
    // reading it. Saving that answer blindly would undo the deletion.
    duringRequest(tablet, /^get v4\/workoutrecords\?ids=/, () => deleteRide(tablet, id));
    await syncFully(tablet);
    await syncFully(tablet);
    // Only a mark that survived the first round can lead to a deletion on the service in the
    // second.
    expect(await ridesOnService()).toEqual([]);
  });

  // The patterns choose the request whose answer lists what exists. The plan made right after it
  // cannot be on that list, and its absence must not count as a deletion.
  it.each<[string, RegExp, (device: TestDevice) => Promise<unknown>]>([
    ['full', /^get v3\/plannedactivities$/, syncFully],
    ['first', /^get v1\/prime/, ({ sync }) => sync.syncPrime()],
  ])('is not deleted for missing from the older list of a %s synchronisation', async (_, request, synchronise) => {
    const phone = await syncedDevice();
    const { repository } = phone.container.get(PlannedActivityService);
    const plan = (id: string, updated = utcNow()) =>
      repository.save(
        rowWith(plannedActivityTable, { id, memberId: robin.member.Id, date: toStoredDay(utcNow()), updated }),
      );
    // Known to the device but not to the service, so this one is rightly removed. It shows that
    // the clean-up did run.
    await plan('gone');
    // The special time stamp protects a plan that the service has not confirmed yet, although it
    // is missing from the list as well.
    await plan('unconfirmed', TEMP_SYNC_MOMENT);
    duringRequest(phone, request, () => plan('fresh'));
    await synchronise(phone);
    expect(await rowsOf(phone, 'SELECT id FROM PlannedActivity ORDER BY id')).toEqual([
      { id: 'fresh' },
      { id: 'unconfirmed' },
    ]);
  });
});

describe('a ride that cannot be sent', () => {
  // Each ride stands for one obstacle: a value too large, a refusal, a recording still running,
  // and a deletion, next to one sound ride that has to get through.
  it('holds up no other, and stays on the calendar', async () => {
    const phone = await syncedDevice();
    await finishRide(phone, { id: 'e-deleted' });
    await syncFully(phone);
    await deleteRide(phone, 'e-deleted');
    // 40,000 lies above 32,767, the limit in checkFtp, so this upload fails on the device and
    // sends no PUT.
    await finishRide(phone, { id: 'a-out-of-range', ftp: 40_000 });
    await finishRide(phone, { id: 'b-refused' });
    await finishRide(phone, { id: 'c-sound' });
    await finishRide(phone, { id: 'd-running', isStable: false });
    // The fault works once. As the ride with the impossible value sends no PUT, the refusal is
    // left for b-refused.
    current.service.faults.set('PUT v4/workoutrecords', { status: 400, times: 1 });

    expect(await syncFully(phone)).toEqual(['WorkoutRecordSyncCommand']);
    expect(phone.logs.join()).toContain("Client entity's ftp is out of range of Int16.");
    expect(await ridesOnService()).toEqual(['c-sound']);
    // The two failed rides, the sound one and the running one stay visible. Only the deleted ride
    // is gone.
    expect(await rowsOf(phone, 'SELECT id FROM Activity')).toHaveLength(4);
    // Repeating does not help a value out of range, whereas the refusal was temporary and is used
    // up by now.
    expect(await phone.sync.resyncRide('a-out-of-range')).toBe(false);
    expect(await phone.sync.resyncRide('b-refused')).toBe(true);
  });

  // Covers a lost answer and a misleading one: status 200 with the id of another ride must not
  // mark this ride as sent.
  it.each([
    ['ends the connection twice', { disconnects: true, times: 2 }],
    ['answers about another ride', { status: 200, body: { Id: 'other', Updated: '2025-01-01T00:00:00Z' }, times: 1 }],
  ])('stays unsent and holds up no other when the web service %s', async (_, fault) => {
    const phone = await syncedDevice();
    for (const id of ['a-refused', 'b-sound']) await finishRide(phone, { id });
    current.service.faults.set('PUT v4/workoutrecords', fault);
    const unsent: unknown[] = [];
    // Reads the unsent rides at this point of the run and not at its end, so the result shows the
    // state then, whatever the remaining steps do about the ride.
    duringRequest(phone, /^get v2\/ridegrades$/, async () =>
      unsent.push(...(await rowsOf(phone, 'SELECT id FROM WorkoutRecord WHERE NOT isSynchronized'))),
    );
    await syncFully(phone);
    expect(unsent).toEqual([{ id: 'a-refused' }]);
  });

  it('stays marked until its deletion has succeeded', async () => {
    const phone = await syncedDevice();
    await finishRide(phone, { id: 'sent' });
    await syncFully(phone);
    // Deleted before it was ever sent, so the service has no copy, and the row can go in the first
    // round.
    await finishRide(phone, { id: 'unsent', isDeleted: true });
    await deleteRide(phone, 'sent');
    current.service.faults.set('DELETE v4/workoutrecords', { status: 500, times: 1 });
    await syncFully(phone);
    // After the failed request the row must remain with its mark. Removing it at once would leave
    // the ride on the service with nothing to recall the deletion.
    expect(await rowsOf(phone, 'SELECT id, isDeleted FROM WorkoutRecord')).toEqual([{ id: 'sent', isDeleted: 1 }]);
    await syncFully(phone);
    expect([await rowsOf(phone, 'SELECT id FROM WorkoutRecord'), await ridesOnService()]).toEqual([[], []]);
  });

  it('gets its lost file back before an edit is sent', async () => {
    const phone = await syncedDevice();
    const { id } = await finishRide(phone);
    await syncFully(phone);
    // Leaves the row in place without its file, the state in which toUpload has to fetch the
    // seconds from the served copy.
    await phone.disk.files.delete(phone.container.get(ActivityDataService).toDataFilePath(id));
    await editNotes(phone, id, 'Edited');
    const [ride] = await read(`v4/workoutrecords?ids=${id}`);
    // The 121 points prove that the edit was sent along with the restored seconds and did not
    // replace them with nothing.
    expect([ride.notes, ride.data.workoutDataPoints.length]).toEqual(['Edited', 121]);
  });
});

// Robin leaves unsent work on the device, and Noor then signs in, synchronises and changes the
// same things. A snapshot of Robin's rows before and after shows any damage, and Robin's return
// shows that the waiting work is still sent.
it("keeps two riders on one device from seeing or damaging each other's rows", async () => {
  const { Id: robinId } = robin.member;
  const { Id: noorId } = noor.member;
  const setTeam = (id: number, memberIds: number[]) =>
    teamTable(current.service.data).set(id, {
      id,
      name: `Team ${id}`,
      description: null,
      isPrivate: false,
      memberIds,
      workoutIds: [WORKOUT_ID],
    });
  // Team 1 is shared and team 2 is Noor's alone, so that leaving both must have different effects
  // on the device.
  setTeam(1, [robinId, noorId]);
  setTeam(2, [noorId]);
  const device = await syncedDevice();
  const switchTo = async ({ member, password }: typeof robin) => {
    await device.login.logout();
    await device.login.login(member.Username, password);
    expect(await syncFully(device)).toEqual([]);
  };
  // Asks the database itself which tables have a memberId column, so a new table of that kind is
  // covered without a change here. ActivityMetric is added by hand and read whole.
  const robinsRows = async () => {
    const owned = await rowsOf(
      device,
      "SELECT m.name FROM sqlite_master m, pragma_table_info(m.name) c WHERE m.type = 'table' AND c.name = 'memberId'",
    );
    const queries = owned.map(({ name }) => `SELECT * FROM ${String(name)} WHERE memberId = ${robinId}`);
    return Promise.all([...queries, 'SELECT * FROM ActivityMetric'].map((sql) => rowsOf(device, sql)));
  };
  await finishRide(device, { id: 'sent' }, 1500);
  await syncFully(device);
  await device.sync.syncMember();
  // Finished after the last full synchronisation, so this ride and the favourite below are still
  // waiting when the rider changes.
  await finishRide(device, { id: 'unsent', imagesLastGenerated: utcNow() });
  await favorites(device).updateWorkoutFavorite(WORKOUT_ID, true);
  // Includes the isSynchronized marks, so a row of Robin's that is merely marked as sent would
  // also break the comparison.
  const before = await robinsRows();

  await switchTo(noor);
  await rides(device).load();
  await favorites(device).load();
  expect([rides(device).entityList, await favorites(device).isFavorite(WORKOUT_ID)]).toEqual([[], false]);
  // Succeeds without sending: Robin's rows stay as they were, and the service holds no ride for
  // Noor.
  expect(await device.sync.resyncRide('unsent')).toBe(true);
  await favorites(device).updateWorkoutFavorite(WORKOUT_ID, false);
  // Noor leaves both teams. Team 1 must stay on the device for Robin, and team 2 has no member
  // left.
  setTeam(1, [robinId]);
  setTeam(2, []);
  await syncFully(device);

  expect(await robinsRows()).toEqual(before);
  // One row comes from Team and one from TeamWorkout. UNION ALL keeps the equal ids apart, so both
  // tables are checked by a single query.
  expect(await rowsOf(device, 'SELECT id FROM Team UNION ALL SELECT teamId FROM TeamWorkout')).toEqual([
    { id: 1 },
    { id: 1 },
  ]);
  expect(await ridesOnService(tokenOf('noor', noor.password))).toEqual([]);

  await switchTo(robin);
  expect(await ridesOnService()).toEqual(['sent', 'unsent']);
  // Noor's false for the same workout must not have replaced the true that Robin had still to
  // send.
  expect(await read(`v2/workoutfavorites?ids=${WORKOUT_ID}`)).toMatchObject([{ value: true }]);
});
