/*
 * Exercises a ride's details panel, its deletion, its match with planned activities and its edit
 * form, with view models and services taken from the container of a calendar opened against a test
 * service. A new calendar is put in `here` before each test, and the helpers act on it: ridden
 * finishes a ride on the device, and uploaded also sends it to the service. Tests then cause
 * failures through the service's faults or by replacing the spied delay, and check the banners,
 * the objects on the device and the service's own tables. A second calendar opened at the same
 * address plays another device.
 */
import { ModalService } from '@app/components/modal/ModalService';
import { createScreenScope } from '@app/core/container/scopedContainer';
import { AsyncStatus } from '@app/core/enumerations';
import {
  ActivityType,
  RacePriority,
  StressEstimateType,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { delay } from '@app/core/tools/timing';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { NO_REPEAT } from '@app/domain/scheduling/recurrenceFields';
import { SchedulingApiService } from '@app/domain/scheduling/SchedulingApiService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { SurveyViewModel } from '@app/domain/surveys/SurveyViewModel';
import { activitiesOf } from '@service/tables/Activity';
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { classificationsOf } from '@service/tables/Survey';
import { failAt, openCalendar, type TestCalendar } from '@testing/calendars';
import { onScreen } from '@testing/onScreen';
import { robin, serviceForEachTest } from '@testing/service';
import { finishRide, untilIdle } from '@testing/synchronisation';
import { runInAction, when } from 'mobx';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AssociationViewModel } from '../association/AssociationViewModel';
import { CalendarCompletedWorkoutDetailsViewModel } from './CalendarCompletedWorkoutDetailsViewModel';
import { RideEditor } from './edit/RideEditor';
import { getInitialFormValues, type RideFormValues, validateRideForm } from './edit/rideFormValues';
import { getRideStatEntries } from './rideStats';

// One wait below may take 20 seconds by itself, which is longer than Vitest's default limits for
// tests and hooks.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });
// With spy the real delay still runs and its calls are recorded, so a pause takes real time unless
// a test replaces the implementation.
vi.mock('@app/core/tools/timing', { spy: true });

const FREE_RIDE = 20861;

const { current } = serviceForEachTest();
/**
 * Replaced before each test. The helpers read it when they are called, so they work inside a test
 * but not while the file is being loaded.
 */
let here: TestCalendar;

// Vitest takes a function returned from beforeEach for a cleanup, so void discards the assigned
// calendar.
beforeEach(async () => void (here = await openCalendar(current.service.apiAddress)));
afterEach(() => {
  // The mock belongs to the module and outlives a test. Without the reset, its recorded calls and
  // replaced pauses would leak into the next one.
  vi.mocked(delay).mockReset();
  here.device.network.setConnected(false);
});

/**
 * Reads the service's table directly, past the device, so it shows what has really arrived there.
 * It gives undefined when the member has no such row.
 */
const onService = (id: string) => activitiesOf({ data: current.service.data, memberId: robin.member.Id }).get(id);

/**
 * Finishes a ride and then fetches it by id, so that tests hold the record that the device's own
 * service hands out. Values override the stored fields. Passing the id of an existing ride records
 * that ride anew, which the test of a longer re-sync uses.
 */
async function ridden(values?: Partial<DbWorkoutRecord>, seconds?: number): Promise<WorkoutRecord> {
  const { id } = await finishRide(here.device, values, seconds);
  return (await here.device.container.get(IWorkoutRecordServiceType).get(id))!;
}

/**
 * Waiting for the re-sync ensures that the service has the ride before the test goes on. Tests
 * that read the service's row, or let a second device delete the ride, depend on this.
 */
async function uploaded(): Promise<WorkoutRecord> {
  const ride = await ridden();
  await here.device.sync.resyncRide(ride.id);
  return ride;
}

/**
 * Each call builds a view model in a screen scope of its own. It returns only when the workout is
 * set as well, so that tests can read at once what is derived from it.
 */
async function openDetails(ride: WorkoutRecord) {
  const details = createScreenScope(here.device.container).build(CalendarCompletedWorkoutDetailsViewModel);
  await details.init(ride);
  await when(() => details.workout !== null);
  return details;
}

async function openAssociation(ride: WorkoutRecord) {
  const association = here.device.container.build(AssociationViewModel);
  await association.init(ride);
  return association;
}

/**
 * The activity falls on the day on which the ride is shown. The assertion at the end rules out an
 * empty result, so a failed creation surfaces later, where the activity is used.
 */
async function plan(name: string, { renderDate: date }: WorkoutRecord) {
  const values = { name, date, activityType: ActivityType.Cycling, durationHours: 2, recurrence: NO_REPEAT };
  return (await here.scheduling.createPlannedActivityFromFormValues({ ...values, intensity: 'easy' }))!;
}

it('offers to resume a ride until its last second is ridden, but never a ramp test', async () => {
  const isResumable = async (ride: Promise<WorkoutRecord>) =>
    (await openDetails(await ride)).isResumableInWorkoutPlayer;
  // The length is taken from the last point of the workout's course, not written down as a number.
  // That pins the boundary exactly: a ride of length - 1 seconds can be resumed, and one of the
  // full length cannot.
  const length = (await openDetails(await ridden())).cyclingData!.sparseCourseData.at(-1)!.seconds;
  expect(await isResumable(ridden({}, length - 1))).toBe(true);
  expect(await isResumable(ridden({}, length))).toBe(false);
  expect(await isResumable(ridden({ workoutId: RAMP_TEST_ID }))).toBe(false);
});

it('shows the levels and the outcome that arrive while the panel is open', async () => {
  const ride = await ridden({}, 1800);
  const details = await openDetails(ride);
  // Both must be empty at first, or the wait at the end would prove nothing about values that
  // arrive later.
  expect([details.activityProgression, ride.lazyClassification]).toEqual([null, null]);
  await here.synchronised();
  await here.synchronised();
  // The time limit makes the wait reject after 20 seconds, so a missing value fails here and not
  // at the limit of the whole test.
  await when(() => details.activityProgression !== null && ride.lazyClassification !== null, { timeout: 20_000 });
});

it('shows at once what a ride has gained after another answer to its survey', async () => {
  const ride = await uploaded();
  const verdicts = classificationsOf({ data: current.service.data, memberId: robin.member.Id });
  // Fixes the verdict in the service's table, both as judged and as ridden, so that the gains
  // below start from a known outcome. The other fields are kept, which needs the upload to have
  // produced a verdict already.
  verdicts.set(ride.id, { ...verdicts.get(ride.id)!, type: Outcome.Pass, typeAsRidden: Outcome.Pass });
  await here.synchronised();
  const details = await openDetails(ride);
  const survey = here.device.container.build(SurveyViewModel);
  await survey.init(ride);
  // Options with children are left out, so the first and last entries are answers that can be
  // saved by themselves.
  const answers = survey.listedOptions.filter((option) => !survey.hasChildren(option));
  const gains: (number | undefined)[] = [];
  for (const answer of [answers[0]!, answers.at(-1)!]) {
    survey.press(answer);
    await survey.saveSurveySelection();
    // The new gain may still be on its way when the save returns, so the figure is read only when
    // the device has come to rest.
    await untilIdle(here.device);
    gains.push(details.activityProgression?.delta);
    // The client answers a read that is repeated within a second from its memory.
    here.device.client.resetCache();
  }
  // The panel stays open throughout: the first answer leaves a gain of 1.6 levels and the last one
  // replaces it with 0.8.
  expect(gains).toEqual([1.6, 0.8]);
});

it('neither judges a ride without targets nor compares it with any', async () => {
  const ride = await ridden({ workoutId: FREE_RIDE, tss: 12, kj: 40 });
  const details = await openDetails(ride);
  // The figures are read only after the workout has arrived. Before that, a missing comparison
  // could simply be a late one.
  await when(() => ride.lazyPartialWorkout !== null);
  const figures = onScreen(() => getRideStatEntries(ride, details.stats, true)).map(({ data }) => data);
  // The exact texts matter: if the workout had asked for 80 TSS, the entry would read '12 / 80'
  // and '12' would not be found.
  expect(figures).toEqual(expect.arrayContaining(['12', '40']));
  expect(onScreen(() => [details.isExcludedFromSurvey, details.canUpdateSurvey])).toEqual([true, false]);
});

it('reports a re-sync that does not answer, and starts no second one meanwhile', async () => {
  const details = await openDetails(await ridden());
  const resyncRide = vi.spyOn(here.device.sync, 'resyncRide').mockRejectedValue(new Error('timed out'));
  // Both calls start before either can settle, so the second meets a re-sync in progress. One
  // request and one banner show that it was dropped.
  await Promise.all([details.resync(), details.resync()]);
  expect(resyncRide).toHaveBeenCalledOnce();
  expect(here.banners).toEqual(['Error re-syncing ride. Please try again.']);
});

it('shows the seconds that a re-sync has brought from another device', async () => {
  const ride = await ridden({}, 60);
  const details = await openDetails(ride);
  // Stands in for a re-sync by recording the same ride again with 90 seconds in place of 60. The
  // double negation turns the record into the boolean that is expected of resyncRide.
  vi.spyOn(here.device.sync, 'resyncRide').mockImplementation(async () => !!(await ridden({ id: ride.id }, 90)));
  await details.resync();
  expect(details.cyclingData?.workoutData.at(-1)?.ticks).toBe(90);
});

describe('deleting', () => {
  it('frees the planned activity, and forgets that the ride could be resumed after a crash', async () => {
    const ride = await uploaded();
    const planned = await plan('Club ride', ride);
    await (await openAssociation(ride)).updateMatch(planned);
    await here.device.settings.addOrUpdate(MemberSettingKey.CrashedRideId, ride.id);
    await (await openDetails(ride)).deleteRide();
    expect(here.banners.at(-1)).toBe('Workout Deleted from Calendar');
    // The planned activity is checked on the same object that was matched, without loading it
    // again, so the deletion must have released it on the device.
    expect([onService(ride.id), planned.workoutRecordId]).toEqual([undefined, null]);
    expect(here.device.settings.value(MemberSettingKey.CrashedRideId)).toBeFalsy();
  });

  it('keeps a ride that cannot be unmatched', async () => {
    const ride = await uploaded();
    await (await openAssociation(ride)).updateMatch(await plan('Club ride', ride));
    const details = await openDetails(ride);
    // Set only after the panel has opened, so that the failure hits the deletion and not the
    // loading.
    current.service.faults.set('*', { status: 500 });
    await details.deleteRide();
    expect(here.banners.at(-1)).toBe('An error occurred while deleting a workout from your calendar');
    // The status must be back at None as well, or the panel would go on looking busy after the
    // error.
    expect([ride.isDeleted, details.syncStatus]).toEqual([false, AsyncStatus.None]);
  });

  it('succeeds while the web service is away, and reaches it later', async () => {
    const ride = await uploaded();
    // Unlike in the test before, the ride has no match to undo and the status is 503. The deletion
    // then counts as done on the device and is carried to the service afterwards.
    current.service.faults.set('*', { status: 503 });
    await (await openDetails(ride)).deleteRide();
    expect(here.banners.at(-1)).toBe('Workout Deleted from Calendar');
    current.service.faults.clear();
    // The device has to notice that the service is back before it synchronises, so this wait
    // belongs between clearing the fault and the next round.
    await when(() => here.device.online.isOnline);
    await here.synchronised();
    expect(onService(ride.id)).toBeUndefined();
  });

  it('succeeds for a ride that another device has deleted while its details were open', async () => {
    const ride = await uploaded();
    const details = await openDetails(ride);
    const there = await openCalendar(current.service.apiAddress);
    // The second device learns of the ride by synchronising, and must do so before it can delete
    // it.
    await there.synchronised();
    await there.device.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(ride.id);
    // The deletion reaches this device while the panel still holds the old record, and deleting
    // that record again must still be reported as a success.
    await here.synchronised();
    await details.deleteRide();
    expect(here.banners.at(-1)).toBe('Workout Deleted from Calendar');
  });

  it('does not count an unknown ride as deleted', async () => {
    expect(await here.device.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord('unknown')).toBe(false);
  });
});

describe('matching', () => {
  it('matches a ride with another planned activity, asks before another ride loses its own, and unmatches it', async () => {
    const [ride, other] = [await uploaded(), await uploaded()];
    const planned = [await plan('One', ride), await plan('Two', ride), await plan('Three', ride)] as const;
    const association = await openAssociation(ride);
    // Reads the three activities afresh at each call, in the order One, Two, Three, so every
    // expectation shows the whole state and not just the activity that was touched.
    const matches = () => planned.map(({ workoutRecordId }) => workoutRecordId);
    await (await openAssociation(other)).updateMatch(planned[2]);
    await association.updateMatch(planned[0]);
    // Moving the ride from One to Two must free One, since a ride has at most one match here.
    // Three stays with the other ride throughout.
    await association.updateMatch(planned[1]);
    expect(matches()).toEqual([null, ride.id, other.id]);

    const modals = here.device.container.get(ModalService);
    await association.updateMatch(planned[2]);
    // The call returns with the question still open, and nothing may have changed before it is
    // answered.
    expect([modals.isOpen, matches()]).toEqual([true, [null, ride.id, other.id]]);
    // The props depend on which modal is open, so the handler is looked for before it is called.
    // If there were none, the expectation below would fail.
    if ('onPrimary' in modals.props && typeof modals.props.onPrimary === 'function') modals.props.onPrimary();
    // The handler's result is not awaited, so the end of the change is seen from the view model.
    await when(() => !association.isUpdating);
    expect(matches()).toEqual([null, null, ride.id]);

    await association.markUnplanned(planned[2]);
    await here.synchronised();
    // Checked after a synchronisation, to show that the service does not bring the old match back.
    expect(matches()).toEqual([null, null, null]);
  });

  it('leaves a planned activity open when another device has deleted the ride', async () => {
    const ride = await uploaded();
    const planned = await plan('Club ride', ride);
    const association = await openAssociation(ride);
    const there = await openCalendar(current.service.apiAddress);
    await there.synchronised();
    await there.device.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(ride.id);
    // This device has not synchronised since the other one deleted the ride, so it still tries to
    // match a record that the service no longer has.
    await association.updateMatch(planned);
    await here.synchronised();
    expect(planned.workoutRecordId).toBeNull();
  });

  it('tells of a refusal, and can be tried again', async () => {
    const ride = await uploaded();
    const planned = await plan('Club ride', ride);
    const association = await openAssociation(ride);
    // The fault applies to a single request: the first update is refused and the next one goes
    // through without any clearing.
    current.service.faults.set('PUT v3/plannedactivities', { status: 400, times: 1 });
    await association.updateMatch(planned);
    expect(here.banners.at(-1)).toContain('could not be changed');
    await association.updateMatch(planned);
    // Compares identity, so the match must be the very object that was passed in and not a copy.
    expect(association.matched).toBe(planned);
  });
});

describe('editing', () => {
  // Submits the form's initial values with the given changes, and passes the unchanged values
  // along as the earlier state. Pauses resolve at once, so repeated attempts take no real time. A
  // test can still queue a single different pause, because Vitest uses a queued implementation
  // before the lasting one.
  function save(ride: WorkoutRecord, changes: Partial<RideFormValues>) {
    vi.mocked(delay).mockResolvedValue();
    const opened = onScreen(() => getInitialFormValues(ride));
    return here.device.container.get(RideEditor).submit(ride, { ...opened, ...changes }, [opened]);
  }

  it('saves at the fourth attempt, and takes the stress that the web service works out', async () => {
    const ride = await uploaded();
    const before = ride.tss!;
    // Three requests fail, so the fourth attempt is the one that succeeds. With four faults, as in
    // the next test, the save gives up.
    current.service.faults.set('v4/workoutrecords', { status: 404, times: 3 });
    await save(ride, { ftp: 100, notes: 'Windy', includeInPrs: false });
    const saved = { ftp: 100, notes: 'Windy', excludeFromPRs: true, tss: ride.tss };
    // Stress rises as FTP falls. The form submitted the old figure along with the new FTP, so a
    // value more than twice as high must be the newly calculated one.
    expect(ride.tss).toBeGreaterThan(2 * before);
    // The form's includeInPrs is stored inverted, as excludeFromPRs. Comparing both sides with
    // ride.tss also proves that the device and the service agree on the stress.
    expect([ride.toJS(), onService(ride.id)]).toMatchObject([saved, saved]);
  });

  it('leaves the ride as it was after four failures', async () => {
    const ride = await uploaded();
    current.service.faults.set('v4/workoutrecords', { status: 404, times: 4 });
    await expect(save(ride, { notes: 'Windy' })).rejects.toThrow('Failed to save.');
    expect(ride.notes).toBeFalsy();
  });

  it('tells at once that another device has deleted the ride, before and after a synchronisation', async () => {
    const ride = await uploaded();
    const there = await openCalendar(current.service.apiAddress);
    await there.synchronised();
    await there.device.container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(ride.id);
    // In the first round the device has not yet heard of the deletion. The wait at the end of the
    // round lasts until its own record is gone, so the second round saves a ride that is missing
    // locally too.
    for (let round = 0; round < 2; round++) {
      await expect(save(ride, { notes: 'Windy' })).rejects.toThrow('Workout Deleted from Calendar');
      await vi.waitFor(async () =>
        expect(await here.device.container.get(IWorkoutRecordServiceType).get(ride.id)).toBeNull(),
      );
    }
    // The message must come at once, so no pause of this length may have been requested on the
    // way.
    expect(delay).not.toHaveBeenCalledWith(5000);
  });

  it('keeps what was saved last, although an earlier save that failed is still being tried', async () => {
    const ride = await uploaded();
    let tryAgain = () => {};
    // Holds the first pause open until the test calls tryAgain, which is a function without effect
    // until delay has been called. Later pauses are not affected.
    vi.mocked(delay).mockImplementationOnce(() => new Promise((resolve) => (tryAgain = resolve)));
    current.service.faults.set('v4/workoutrecords', { status: 500, times: 1 });
    const details = here.device.container.get(WorkoutRecordDetailsService);
    const first = details.updateWorkoutRecordDetails(ride.id, { notes: 'Windy' });
    // The first save must have failed and reached its pause before the second begins. It has then
    // used up the only fault, so the second save meets a working service.
    await vi.waitFor(() => expect(delay).toHaveBeenCalled());
    await save(ride, { notes: 'Calm' });
    tryAgain();
    // Once released, the older save must notice that it has been overtaken and answer false, and
    // not write 'Windy' over 'Calm'.
    expect(await first).toBe(false);
    expect([ride.notes, onService(ride.id)?.notes]).toEqual(['Calm', 'Calm']);
  });

  it('does not try on to save what the rider has discarded with the form', async () => {
    const ride = await uploaded();
    const before = onService(ride.id);
    current.service.faults.set('v4/workoutrecords', { status: 500, times: 1 });
    const saving = save(ride, { notes: 'Windy' });
    // Queued in the same turn in which the save began, before the failed request can lead to a
    // pause. The rider therefore leaves the form between the first attempt and the second.
    vi.mocked(delay).mockImplementationOnce(async () => here.device.container.get(RideEditor).leave(ride));
    await expect(saving).rejects.toThrow();
    // Just one request was set to fail, so a second attempt would have got through and changed
    // this row.
    expect(onService(ride.id)).toEqual(before);
  });

  it('does not wait for the answer to another save, of the same ride or of another', async () => {
    const [ride, other] = [await uploaded(), await uploaded()];
    // Names the method as well as the path, and catches one request, which then gets no answer.
    current.service.faults.set('POST v4/workoutrecords', { hangs: true, times: 1 });
    const asked = vi.spyOn(current.service.faults, 'take');
    // The rejection is caught right away, as it would otherwise be unhandled while the other saves
    // are awaited. The text shows later that this save did end.
    const hanging = save(ride, { notes: 'Windy' }).catch(() => 'ended');
    // The first save has to take the hanging fault before the others start, or one of them could
    // be the one that hangs.
    await vi.waitFor(() => expect(asked).toHaveBeenCalledWith('POST', 'v4/workoutrecords'));
    await save(other, { notes: 'Calm' });
    await save(ride, { notes: 'Calm' });
    // The newer save of the same ride ends the hanging one with a rejection, so its form does not
    // wait forever.
    expect(await hanging).toBe('ended');
    expect([onService(ride.id), onService(other.id)]).toMatchObject([{ notes: 'Calm' }, { notes: 'Calm' }]);
  });

  it('leaves the race priority of a planned activity that was matched after the form had opened', async () => {
    const ride = await ridden({ isOutside: true, outsideWorkoutName: 'Commute' });
    // Taken before the match exists, so these values know nothing of priority A.
    const opened = getInitialFormValues(ride);
    const race = await plan('Race', ride);
    runInAction(() => Object.assign(race, { workoutRecordId: ride.id, racePriority: RacePriority.A }));
    await here.device.container.get(IPlannedActivityServiceType).save(race);
    // Spied on only after the race has been saved, so that the set-up is not counted as an update.
    const update = vi.spyOn(here.device.container.get(SchedulingApiService), 'updatePlannedActivity');
    const edit = (values: Partial<RideFormValues>) =>
      here.device.container
        .get(RideEditor)
        .submit(ride, { ...opened, ...values }, [opened])
        .catch(() => {});
    vi.mocked(delay).mockResolvedValue();
    // The priority submitted is the one the form opened with, so it counts as unchanged, and the A
    // that was set meanwhile must not be overwritten.
    await edit({ notes: 'Windy' });
    expect(update).not.toHaveBeenCalled();
    await edit({ racePriority: RacePriority.B });
    expect(update).toHaveBeenCalledOnce();
  });

  it('a race priority whose answer was lost can be taken back at once', async () => {
    const ride = await ridden({ isOutside: true, outsideWorkoutName: 'Commute' });
    const race = await plan('Race', ride);
    await here.device.container
      .get(IPlannedActivityServiceType)
      .save(Object.assign(race, { workoutRecordId: ride.id }));
    const opened = getInitialFormValues(ride);
    const submit = (racePriority: RacePriority, before: RideFormValues[]) =>
      here.device.container
        .get(RideEditor)
        .submit(ride, { ...opened, racePriority }, before)
        .catch(() => {});
    vi.mocked(delay).mockResolvedValue();
    // The first request is to lose its answer, so the rider sees a failure although the service
    // may already hold priority A.
    const recover = failAt(current.service, here.device, 1, 'loses its answer');
    await submit(RacePriority.A, [opened]);
    await recover();
    // Two earlier states are passed: the form as opened, and the one whose save seemed to fail.
    // Compared with the opened values alone, None could pass for unchanged, and A would remain on
    // the service.
    await submit(RacePriority.None, [opened, { ...opened, racePriority: RacePriority.A }]);
    const stored = plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id });
    expect(stored.get(race.id)?.racePriority).toBe(RacePriority.None);
  });

  // Each row changes the initial form values and names the first error expected. An empty TSS is
  // allowed, but a TSS of 0 is not when it is the chosen estimate. A name of spaces counts as
  // missing, and FTP must stay below 1000.
  it.each<[Partial<RideFormValues>, string | undefined]>([
    [{ tss: null }, undefined],
    [{ name: ' ' }, 'You must enter a name'],
    [{ ftp: null }, 'You must enter an FTP value'],
    [{ ftp: 1000 }, 'FTP must be less than 1000'],
    [{ stressEstimateType: StressEstimateType.Tss, tss: 0 }, 'TSS must be greater than 0'],
  ])('checks %j for an outside ride without power', async (changes, error) => {
    const ride = await ridden({ isOutside: true, hasPowerData: false, outsideWorkoutName: 'Commute' });
    const errors = validateRideForm({ ...getInitialFormValues(ride), ...changes }, ride);
    expect(Object.values(errors).find(Boolean)).toBe(error);
  });
});
