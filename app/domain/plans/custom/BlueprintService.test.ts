/*
 * Exercises custom plans end to end: a service is started for each test, `signIn` opens a device
 * against it and logs the rider in, and the expectations read what that device's calendar and plan
 * list then hold. `service` and `device` are shared, and a second `signIn` replaces `device` while
 * the objects returned by the first stay usable. Full synchronisation is stubbed at sign-in, so a
 * test that needs it restores it first. An edit's changes are on the calendar once its promise
 * resolves, but the plan list reloads in the background and is waited for with `eventually`.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { dayIdOf, todayOf } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  CustomPlanDiscipline,
  CustomPlanVolume,
  RacePriority,
  RecurType,
  StressEstimateType,
} from '@app/core/enumerations';
import { sampleRiders } from '@service/sample/sampleRiders';
import { type RunningService, startService } from '@service/startService';
import { calendarOf } from '@testing/calendars';
import { planInput } from '@testing/planPreviews';
import { syncFully } from '@testing/synchronisation';
import { openTestDevice, type TestDevice } from '@testing/testDevice';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PlannedActivity } from '../../calendar/PlannedActivity';
import { CalendarSchedulingService } from '../../scheduling/CalendarSchedulingService';
import { EndCriteria } from '../../scheduling/recurrenceFields';
import { UpdateSelection } from '../../scheduling/UpdateSelection';
import { MemberSettingKey } from '../../settings/MemberSettingKey';
import { BlueprintEndpoint } from './BlueprintEndpoint';
import { BlueprintService } from './BlueprintService';
import { CustomPlansService } from './CustomPlansService';
import { convertFetchedPlanToSchedulingBlocks } from './weeklyTemplates';

// Longer than the 30 seconds of `eventually`, so a wait that runs out reports its own failed
// expectation before the test times out.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });

/** The second sample rider follows no plan. */
const rider = sampleRiders[1]!;
/**
 * Lies 8 to 14 days ahead: on a Sunday, two weeks on is a Sunday again, whose week began six days
 * earlier. So even `day(-7)` is still to come.
 */
const monday = todayOf().add(2, 'weeks').startOf('isoWeek');
/**
 * Offset 0 is the plan's first Monday, and 83, which is 11 × 7 + 6, the Sunday of its twelfth
 * week. The clone keeps `monday` itself from moving.
 */
const day = (offset: number) => monday.clone().add(offset, 'days');
const eventually = (check: () => void) => vi.waitFor(check, { timeout: 30_000 });

let service: RunningService;
let device: TestDevice;

beforeEach(async () => void (service = await startService()));
afterEach(async () => {
  vi.unstubAllEnvs();
  device.network.setConnected(false);
  await service.stop();
});

/**
 * The account gets the member's zone and the process the device's, both before the device opens
 * and logs in. With one argument the two zones are the same.
 */
async function signIn(memberZone = 'Europe/Oslo', timezone = memberZone) {
  vi.stubEnv('TZ', timezone);
  service.accounts.update(rider.member.Id, { TzdbIdentifier: memberZone });
  device = await openTestDevice(service.apiAddress, undefined, { timezone });
  await device.login.login(rider.member.Username, rider.password);
  const { container } = device;
  const calendar = await calendarOf(device);
  // The stubbed `syncFull` answers true without synchronising, so what a test finds after an edit
  // has not come from a full synchronisation.
  return {
    ...calendar,
    blueprint: container.get(BlueprintService),
    plans: container.get(CustomPlansService),
    syncFull: vi.spyOn(device.sync, 'syncFull').mockResolvedValue(true),
    // An entry outside any plan gives an empty array, which `flatMap` drops. A day with two plan
    // entries appears twice.
    planDays: () => calendar.all().flatMap(({ customPlanId, date }) => (customPlanId ? dayIdOf(date) : [])),
  };
}

/**
 * The race is for the calendar and the goal for the plan's input. Both carry the same id and date,
 * which ties the goal to the event saved with it.
 */
function raceOn(offset: number, racePriority: RacePriority) {
  const discipline = CustomPlanDiscipline.GranFondo;
  const fields = { type: ActivityType.Cycling, name: 'Lakes', duration: durationOf(3_600_000), discipline };
  const race = new PlannedActivity({ ...fields, memberId: rider.member.Id, date: day(offset), racePriority });
  return { race, goal: { id: race.id, date: race.date, discipline } };
}

/** Twelve weeks that end with a race on Sunday. */
async function savePlan({ blueprint, plans }: Awaited<ReturnType<typeof signIn>>) {
  const { race, goal } = raceOn(83, RacePriority.A);
  const input = planInput({ startDate: monday, aEvents: [goal], discipline: goal.discipline, noGoalEvents: null });
  await blueprint.savePlan({ input, events: [race] });
  // Saving does not wait for the list to reload, so the id can be read only after this.
  await eventually(() => expect(plans.getCurrent()).toHaveLength(1));
  return plans.getCurrent()[0]!.id;
}

// The two zones are 19 to 21 hours apart, so a day converted from one to the other would easily
// become its neighbour. Both directions are tried because the shift would go the other way.
it.each([
  ['Pacific/Auckland', 'America/Los_Angeles'],
  ['America/Los_Angeles', 'Pacific/Auckland'],
])('a member in %s keeps every day of a plan through its edits on a device in %s', async (member, zone) => {
  const here = await signIn(member, zone);
  const { blueprint, plans, planDays } = here;
  const customPlanId = await savePlan(here);
  const span = () => plans.getCurrent().flatMap(({ start, end }) => [start, end].map(dayIdOf));
  expect(span()).toEqual([day(0), day(83)].map(dayIdOf));
  const days = planDays();
  expect([days[0], days.at(-1)]).toEqual([day(1), day(83)].map(dayIdOf));

  // Sending the input back unedited must change nothing. The update clears the remembered fetches,
  // so the second fetch asks the service again, and comparing as text also covers how the dates
  // serialise.
  const plan = await blueprint.fetchCustomPlan(customPlanId);
  await blueprint.updateCustomPlan({ customPlanId, plan });
  expect(planDays()).toEqual(days);
  expect(JSON.stringify(await blueprint.fetchCustomPlan(customPlanId))).toBe(JSON.stringify(plan));

  const blocks = convertFetchedPlanToSchedulingBlocks(plan);
  const blockStart = blocks[0]!.dates.from;
  expect([blockStart, blocks.at(-1)!.dates.displayedToDate].map(dayIdOf)).toEqual(span());
  // Only the block that contains `blockStart` gets the new volume. The later blocks must keep the
  // volumes they had before the edit.
  const changes = { volume: CustomPlanVolume.High };
  const edit = { customPlanId, plan, blocks, changes, blockStart };
  const edited = await blueprint.previewCustomPlanAndBlockWithChanges(edit);
  await blueprint.updateCustomPlan({ customPlanId, plan: edited.plan, editPhaseDate: blockStart });
  const volumes = convertFetchedPlanToSchedulingBlocks(await blueprint.fetchCustomPlan(customPlanId));
  expect(volumes.map(({ volume }) => volume)).toEqual([changes.volume, ...blocks.slice(1).map(({ volume }) => volume)]);

  // The start moves by a week while the race holds the end at day 83. The first plan entry moves
  // along, from day 1 to day 8.
  expect(await blueprint.updateCustomPlanStartDate([{ customPlanId, start: day(7) }])).toBe(true);
  await eventually(() => expect(span()).toEqual([day(7), day(83)].map(dayIdOf)));
  expect(planDays()[0]).toBe(dayIdOf(day(8)));
});

it('a plan follows a race that is added to the calendar, moved and deleted', async () => {
  const here = await signIn();
  const customPlanId = await savePlan(here);
  const calendar = device.container.get(CalendarSchedulingService);
  const fetch = () => here.blueprint.fetchCustomPlan(customPlanId);
  // Sends the input back just as it was fetched, so a difference in the races can only stem from
  // the calendar.
  const adapt = async () => here.blueprint.updateCustomPlan({ customPlanId, plan: await fetch() });
  const races = async () => (await fetch()).Input.bEvents.map(({ date }) => dayIdOf(date));
  const days = here.planDays();

  const { race } = raceOn(33, RacePriority.B);
  // The race must be stored first, because `addRaceToCustomPlan` is given nothing but its id.
  await calendar.addOrUpdatePlannedActivity(race);
  expect(await here.blueprint.addRaceToCustomPlan(race.id)).toBe(customPlanId);
  expect(await races()).toEqual([dayIdOf(day(33))]);

  // The move starts from the activity as the calendar holds it now, since joining the plan may
  // have changed it after `race` was built.
  const stored = here.all().find(({ id }) => id === race.id)!;
  await calendar.addOrUpdatePlannedActivity({ ...stored.toJS(), date: day(40) });
  await adapt();
  expect(await races()).toEqual([dayIdOf(day(40))]);

  await calendar.deletePlannedActivity(race);
  await adapt();
  expect(await races()).toEqual([]);
  // Once the race is gone, the plan is back on the days it had before.
  expect(here.planDays()).toEqual(days);
});

it('a saved plan is a success even when its annotations cannot be read, and a synchronisation is queued', async () => {
  const here = await signIn();
  const customPlanId = await savePlan(here);
  // Saving the plan has already called `syncFull`. Without clearing the spy, the expectation below
  // would hold even if the rename queued nothing.
  here.syncFull.mockClear();
  service.faults.set('v4/annotations', { status: 500 });
  await here.blueprint.updateCustomPlanName({ customPlanId, name: 'Summer' });
  expect(here.syncFull).toHaveBeenCalled();
  expect((await here.blueprint.fetchCustomPlan(customPlanId)).Input.name).toBe('Summer');
});

it('an edit also brings what another device has changed in the plan and around it before', async () => {
  const there = await signIn();
  const customPlanId = await savePlan(there);
  // Two weekly runs, on `day(-7)` and `day(0)`: one before the plan begins and one on its first
  // day.
  const runs = { recurType: RecurType.Weekly, recurEndCriteria: EndCriteria.AfterOccurrences, recurOccurrences: 2 };
  const run = { name: 'Run', activityType: ActivityType.Running, durationHours: 1, intensity: 'hard' } as const;
  const stress = { stressEstimateType: StressEstimateType.Uir };
  await there.scheduling.createPlannedActivityFromFormValues({ ...run, ...stress, date: day(-7), recurrence: runs });
  const here = await signIn();
  // The second device starts empty and needs a real synchronisation to catch up with the first.
  here.syncFull.mockRestore();
  await syncFully(device);
  expect(here.entries()).toEqual(there.entries());

  // The first device now changes the plan's volume and a single run outside the plan. The second
  // is told of neither, and its rename has to bring both.
  const { Input } = await there.blueprint.fetchCustomPlan(customPlanId);
  const plan = { Input: { ...Input, defaultVolume: CustomPlanVolume.High } };
  await there.blueprint.updateCustomPlan({ customPlanId, plan });
  const [first] = there.all();
  await there.scheduling.updateActivity(
    first!,
    { name: 'Jog', date: day(-7), recurrence: runs },
    UpdateSelection.ThisOnly,
  );
  await here.blueprint.updateCustomPlanName({ customPlanId, name: 'Summer' });
  await eventually(() => expect(here.entries()).toEqual(there.entries()));
});

it('a fetched plan comes from the cache until the calendar changes', async () => {
  const here = await signIn();
  const customPlanId = await savePlan(here);
  // Saving has cleared the remembered fetches, so this one asks the service and fills the cache.
  // The next succeeds despite the fault because it is answered from there.
  await here.blueprint.fetchCustomPlan(customPlanId);
  service.faults.set('v2/blueprint/custom-plan', { status: 500 });
  await here.blueprint.fetchCustomPlan(customPlanId);
  // Storing any planned activity fires the listener that forgets the fetched plans, so the
  // following fetch goes to the service and meets the fault.
  await device.container.get(CalendarSchedulingService).addOrUpdatePlannedActivity(raceOn(33, RacePriority.C).race);
  await expect(here.blueprint.fetchCustomPlan(customPlanId)).rejects.toThrow('500');
});

it('the plans are those of whoever is signed in, as of the last synchronisation', async () => {
  const { plans, syncFull } = await signIn();
  syncFull.mockRestore();
  await device.settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, true);
  plans.init();
  await eventually(() => expect(device.settings.value(MemberSettingKey.NeedsAdaptation)).toBe(false));

  const input = planInput({ startDate: monday, noGoalEvents: { end: day(77) } });
  // Posted past `BlueprintService`, so nothing is applied on the device and the plan arrives only
  // with the synchronisation.
  await device.client.post('v2/blueprint/custom-plan/', { input });
  await device.sync.syncFull();
  await eventually(() => expect(plans.getCurrent()).toMatchObject([{ name: 'Spring' }]));
  expect(plans.currentPlan).toBeNull();
  // Today is still before the plan, hence no current one. Only `Date` is faked, so real timers go
  // on serving requests and waits.
  vi.useFakeTimers({ now: day(1).toDate(), toFake: ['Date'] });
  plans.refreshTodaysDate();
  expect(plans.currentPlan?.name).toBe('Spring');
  vi.useRealTimers();

  const endpoint = device.container.get(BlueprintEndpoint);
  expect(await endpoint.getCustomPlanVolume()).toEqual({ Volume: CustomPlanVolume.Low, HoursPerWeek: 0 });
  // The plan ends on day 77. The week from day 70 still touches it, the week from day 100 does
  // not.
  const disables = (offset: number) => endpoint.checkCustomPlanModification(day(offset), day(offset + 7));
  expect([await disables(70), await disables(100)]).toEqual([true, false]);

  await device.login.logout();
  expect(plans.getCurrent()).toEqual([]);
  await device.login.login(rider.member.Username, rider.password);
  await eventually(() => expect(plans.getCurrent()).toMatchObject([{ name: 'Spring' }]));
});
