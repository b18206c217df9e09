/*
 * Drives the view model of the wizard against a service and a device that are started afresh for
 * each test, then reads back the stored plans, the calendar and the banners. Most tests go the
 * same way: openOnEvents fills the form, goToOverview fetches the previews, save sends the plan
 * and storedPlans reads it again. The helpers share service and here, which beforeEach sets, so
 * they work only inside a test. Changes from another device are played by a second wizard or by
 * direct calls to the service.
 */
import { BannerService } from '@app/components/banners/BannerService';
import type { BasicModalProps } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { durationOf } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  AnnotationTypes,
  CustomPlanDiscipline,
  CustomPlanVolume,
  FtpEvaluationMode,
  OpenType,
  RacePriority,
  WeekDay,
} from '@app/core/enumerations';
import { TimeOffAdaptation } from '@app/domain/annotations/TimeOffAdaptation';
import { toModel } from '@app/domain/calendar/plannedActivityModel';
import { MemberSyncService } from '@app/domain/member/MemberSyncService';
import { Roles } from '@app/domain/member/Roles';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import type { BlockDates } from '@app/domain/plans/custom/planBlocks';
import { getSchedulingActivitiesCount, toTrainingDays } from '@app/domain/plans/custom/SchedulingBlock';
import { convertFetchedPlanToSchedulingBlocks } from '@app/domain/plans/custom/weeklyTemplates';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { NavigationService } from '@app/navigation/NavigationService';
import type { RouteParams } from '@app/navigation/routes';
import { browserNotes } from '@platform/notes/browserNotes';
import { levelsOf } from '@service/levels/updateLevels';
import { type RunningService, startService } from '@service/startService';
import { calendarOf, failAt, type TestCalendar } from '@testing/calendars';
import { noor, robin } from '@testing/service';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import moment from 'moment-timezone';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PlanExperienceLevel } from './BlueprintForm';
import { BlueprintViewModel } from './BlueprintViewModel';
import { EVENTS_STEP_INDEX, OVERVIEW_STEP_INDEX, SCHEDULE_STEP_INDEX, START_DATE_STEP_INDEX } from './WizardSteps';

// Each test starts a service and a device, and many save several plans, so tests and hooks get 60
// seconds each.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });

let service: RunningService;
let here: TestCalendar;

beforeEach(async () => {
  service = await startService();
  // The order matters: the device needs the address of the running service, and the calendar is
  // made for a device that is already logged in.
  const device = await openTestDevice(service.apiAddress, await newTestDisk({ workouts: true }));
  await device.login.login(noor.member.Username, noor.password);
  here = await calendarOf(device);
  // The texts of banners are collected in place of being shown, so a test can compare the whole
  // list in order.
  vi.spyOn(device.container.get(BannerService).calendar, 'show').mockImplementation(
    (text) => void here.banners.push(text),
  );
});

afterEach(async () => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  // The device goes offline before the service stops, so it sends nothing to a service that is
  // gone.
  here.device.network.setConnected(false);
  await service.stop();
});

/**
 * The Monday of the week after next, 8 to 14 days ahead, so a plan that begins a week sooner still
 * lies in the future. Offsets count from here: 0 is a Monday, and 41, 48, 83 and 139 are Sundays,
 * as 139 = 19 * 7 + 6.
 */
const MONDAY = toStoredDay(moment.utc()).add(2, 'weeks').startOf('isoWeek');
/**
 * The clone is needed because add changes a moment in place, and each call would otherwise shift
 * MONDAY for the next one.
 */
const dayId = (offset: number) => dayIdOf(MONDAY.clone().add(offset, 'days'));
/** Midnight on the device, as a date picker gives it. */
const picked = (offset: number) => moment(dayId(offset));

/**
 * Each call draws a new id, so a test that edits or deletes a race later has to hold on to the
 * object. Without stages it counts as a single activity and not as a group.
 */
function race(name: string, priority: RacePriority, offset: number): PlanEvent {
  const type = CustomPlanDiscipline.Criterium;
  const effort = { duration: durationOf(3_600_000), intensity: 'hard' } as const;
  return {
    id: crypto.randomUUID(),
    name,
    type,
    targetDiscipline: type,
    race: priority,
    date: picked(offset),
    stages: [],
    ...effort,
  };
}

/**
 * Has the fields of an A race, but with three stages, so it stands in the calendar as three
 * activities on one day.
 */
function triathlon(offset: number): PlanEvent {
  const legs = [ActivityType.Swimming, ActivityType.Cycling, ActivityType.Running];
  const stages = legs.map((type) => ({ id: crypto.randomUUID(), type, name: '', tss: 50, description: '' }));
  return { ...race('Lake', RacePriority.A, offset), type: CustomPlanDiscipline.OlympicTriathlon, stages };
}

/** What the browser would keep through a reload. */
function keepNotes(): Map<string, string> {
  // The map stands in for the storage of the browser. It outlives each wizard of the test, and a
  // test can alter the stored text between two openings.
  const notes = new Map<string, string>();
  vi.spyOn(browserNotes, 'get').mockImplementation((key) => notes.get(key));
  vi.spyOn(browserNotes, 'set').mockImplementation((key, text) => void notes.set(key, text));
  vi.spyOn(browserNotes, 'delete').mockImplementation((key) => void notes.delete(key));
  return notes;
}

async function open(params: RouteParams['blueprint'] = {}): Promise<BlueprintViewModel> {
  // Each call builds a view model of its own, so two calls act like two devices, or like the same
  // page before and after a reload.
  const wizard = here.device.container.build(BlueprintViewModel);
  await wizard.init(params);
  return wizard;
}

async function openOnEvents(...events: PlanEvent[]): Promise<BlueprintViewModel> {
  const wizard = await open();
  wizard.form.updateValues({ name: 'Summer', volume: CustomPlanVolume.Low, experience: PlanExperienceLevel.Mid });
  wizard.form.setStartDate(picked(0));
  for (const event of events) wizard.form.setEvent(event);
  // This jumps over the earlier steps without submitting them. A test that needs the submit of the
  // start date has to go back for it.
  wizard.steps.startAt(EVENTS_STEP_INDEX);
  return wizard;
}

async function goToOverview(wizard: BlueprintViewModel): Promise<void> {
  // On the events step the plan has to be fetched first. From any other step wizard.plan must be
  // set already, or reading its Input throws.
  if (wizard.steps.currentStepIndex === EVENTS_STEP_INDEX) await wizard.submitGoal();
  await wizard.review(wizard.plan!.Input);
  expect(wizard.steps.currentStepIndex).toBe(OVERVIEW_STEP_INDEX);
}

async function storedPlans() {
  const plans = here.device.container.get(CustomPlansService);
  await plans.refresh();
  // The list holds just the current plans, so the details are fetched for each id. Promise.all
  // keeps the order of the list.
  const fetching = plans.getCurrent().map(async ({ id }) => ({
    id,
    ...(await here.device.container.get(BlueprintService).fetchCustomPlan(id)),
  }));
  return Promise.all(fetching);
}

function moveTuesdayToMonday(wizard: BlueprintViewModel): void {
  // Needs a week that has been laid out, with a workout on its Tuesday. On an empty Tuesday the
  // lookup throws.
  const schedulingActivityId = wizard.defaultSchedulingBlock.weekdays.tuesday[0]!.id;
  wizard.changeDefaultWeek({ type: 'move-scheduling-activity', schedulingActivityId, to: 'monday' });
}

/** The input that the editor of single blocks holds after the first block was set to high volume. */
async function withHighFirstBlock({ customPlanId, plan }: BlueprintViewModel) {
  const blocks = convertFetchedPlanToSchedulingBlocks(plan!);
  const blockStart = blocks[0]!.dates.from;
  const edit = { customPlanId, plan: plan!, blocks, changes: { volume: CustomPlanVolume.High }, blockStart };
  // This is a preview: nothing is stored and the wizard itself stays as it is. The caller decides
  // whether the input goes to review, to holdEdits or straight to the service.
  return (await here.device.container.get(BlueprintService).previewCustomPlanAndBlockWithChanges(edit)).plan.Input;
}

// The two zones lie on either side of UTC. Midnight in Auckland still belongs to the previous day
// in UTC, so a day taken from the UTC time would be one too early there.
it.each(['Pacific/Auckland', 'America/Los_Angeles'])('saves the days that were picked in %s, once', async (zone) => {
  // The zone has to be set before picked runs, as picked takes midnight in the zone of that
  // moment.
  vi.stubEnv('TZ', zone);
  const navigate = vi.spyOn(here.device.container.get(NavigationService), 'navigateToRootRoute');
  const wizard = await openOnEvents(race('Crit', RacePriority.B, 41), triathlon(83));
  await goToOverview(wizard);
  // The second save starts while the first is under way. One plan, one banner and one navigation
  // must come of the two.
  await Promise.all([wizard.save(), wizard.save()]);

  expect((await storedPlans()).map(({ Input }) => dayIdOf(Input.startDate))).toEqual([dayId(0)]);
  const races = here.all().filter(({ name }) => name === 'Crit' || name === 'Lake');
  // Day 83 appears three times because each stage of the triathlon is an entry of its own.
  expect(races.map(({ date }) => dayIdOf(date))).toEqual([41, 83, 83, 83].map(dayId));
  expect(here.banners).toEqual(['Plan added successfully.']);
  expect(navigate).toHaveBeenCalledExactlyOnceWith('calendar', { initialFocusDate: wizard.form.values.startDate });
});

// The first save ends in an error for the rider. The second goes through the same wizard, hence
// with the same plan id, and must change that plan and not add another, even under a new name.
it.each(['Summer', 'Renamed'])('makes one plan when an answer is lost and it is saved again as %s', async (name) => {
  const wizard = await openOnEvents(race('Crit', RacePriority.A, 83));
  await goToOverview(wizard);
  const recover = failAt(service, here.device, 1, 'loses its answer');
  await wizard.save();
  await recover();
  wizard.form.updateValues({ name });
  await wizard.save();

  expect(here.banners).toEqual(['An error occurred while adding your plan.', 'Plan added successfully.']);
  // One row with one event shows that neither the plan nor its race was doubled, and that the name
  // of the last attempt holds.
  expect((await storedPlans()).map(({ Input, Events }) => [Input.name, Events.length])).toEqual([[name, 1]]);
});

// The flag chooses between editing the first plan and making another beside it. In each case the
// weeks last previewed must be among the weeks that are stored.
it.each([
  ['a second plan of the same name and start', false, { volume: CustomPlanVolume.Mid }],
  ['the same plan once more', false, {}],
  ['an edit of both name and start', true, { name: 'Winter', startDate: MONDAY.clone().add(1, 'week') }],
])('the overview shows the workouts that %s brings', async (_, isEdit, changes) => {
  const first = await openOnEvents();
  await goToOverview(first);
  await first.save();
  const [stored] = await storedPlans();
  const levels = levelsOf({ data: service.data, memberId: noor.member.Id });
  // The levels change between the two plans, so the second preview is made under other conditions
  // than the first.
  for (const level of levels.all()) levels.set(level.id, { ...level, rungmark: 6 });

  const wizard = isEdit ? await open({ customPlanId: stored!.id }) : await openOnEvents();
  wizard.form.updateValues(changes);
  await goToOverview(wizard);
  await wizard.save();
  // The cases without an edit leave two plans, so the check asks whether one of them has these
  // weeks, whatever their order.
  expect((await storedPlans()).map(({ Weeks }) => Weeks)).toContainEqual(wizard.plan!.Weeks);
});

// The plan is first filled with choices that an edit could lose: openers, FTP testing, masters,
// one block of high volume and a moved workout. Then a C race is added by an edit, and nothing
// else in the input may differ.
it('adds a race to a stored plan and keeps all its other choices', async () => {
  const wizard = await openOnEvents(race('Crit', RacePriority.A, 139));
  wizard.form.updateValues({ addOpeners: false, ftpEvaluationMode: FtpEvaluationMode.Testing });
  await wizard.submitGoal();
  await wizard.setMasters(true, wizard.plan!.Input);
  wizard.form.updateValues({ customizeBlocks: true });
  await wizard.review(await withHighFirstBlock(wizard));
  wizard.goBack();
  wizard.form.updateValues({ customizeBlocks: false });
  moveTuesdayToMonday(wizard);
  await goToOverview(wizard);
  await wizard.save();
  const [before] = await storedPlans();
  // The choices must really be stored before the edit, or the comparison at the end would prove
  // little.
  expect(before!.Input).toMatchObject({ useMastersPlan: true, volumeChanges: [{ change: CustomPlanVolume.High }] });
  // Index 0 is Monday, which holds the one workout that was moved there from Tuesday.
  expect(before!.Input.defaultTrainingDays?.[0]).toHaveLength(1);

  const added = race('Kermesse', RacePriority.C, 48);
  // The race is put in the calendar first, since the editor is given nothing but its id.
  await here.scheduling.createEvent(added);
  const editor = await open({ customPlanId: before!.id, addedEventId: added.id });
  await goToOverview(editor);
  await editor.save();
  const [after, ...others] = await storedPlans();
  expect(others).toEqual([]);
  expect(after!.Input.cEvents.map(({ id }) => id)).toEqual([added.id]);
  // As JSON the dates become plain text and the order of the keys counts too. The C races are
  // emptied because they are the one intended difference.
  expect(JSON.stringify({ ...after!.Input, cEvents: [] })).toBe(JSON.stringify(before!.Input));
});

// In the first row there is no race to delete, so deletedEventId stays undefined. In the second
// the same opening removes the A race and brings in the tour.
it.each([
  ['without an A race', []],
  ['whose A race was deleted', [race('Crit', RacePriority.A, 139)]],
])('a stored plan %s takes in a C race, and keeps its end', async (_, goals) => {
  const wizard = await openOnEvents(...goals);
  await goToOverview(wizard);
  await wizard.save();
  const [before] = await storedPlans();
  const type = CustomPlanDiscipline.StageRace;
  const stage = { id: crypto.randomUUID(), type: ActivityType.Cycling, name: 'Hills', tss: 50, description: '' };
  const tour = { ...race('Tour', RacePriority.C, 48), type, stages: [{ ...stage, date: picked(48) }] };
  await here.scheduling.createEvent(tour);
  const [deleted] = goals;
  const editor = await open({ customPlanId: before!.id, addedStageEventId: tour.id, deletedEventId: deleted?.id });
  // A stored plan may go on without an A race, so the form must not ask for one.
  expect(editor.form.eventsError).toBeUndefined();
  await goToOverview(editor);
  await editor.save();
  const [after] = await storedPlans();
  const { discipline } = before!.Input;
  // The input names the stage by its own id and points to the tour through stageEventId. The
  // discipline stays, although the plan now has no A race.
  expect(after!.Input).toMatchObject({ discipline, aEvents: [], cEvents: [{ id: stage.id, stageEventId: tour.id }] });
  expect(after!.Weeks).toHaveLength(before!.Weeks.length);
});

// No save is needed here, as the preview that submitGoal fetches already shows whether the
// discipline has outlived its goal.
it('a plan whose triathlon is cancelled stays one for triathletes when its rider names no other goal', async () => {
  const goal = triathlon(139);
  const wizard = await openOnEvents(goal);
  await goToOverview(wizard);
  await wizard.save();
  const editor = await open({ customPlanId: (await storedPlans())[0]!.id, deletedStageEventId: goal.id });
  await editor.submitGoal();
  expect(editor.plan!.Input).toMatchObject({ discipline: goal.type, aEvents: [] });
  expect(editor.form.isTriPlan).toBe(true);
});

// One race is deleted from a plan that is still being made, and it is a single activity. The other
// is deleted from a stored plan, and it is a group of stages. So both kinds of deletion are
// reached.
it('a race that is deleted from a new or a stored plan leaves the calendar too', async () => {
  const tourId = crypto.randomUUID();
  const stage = { id: crypto.randomUUID(), type: ActivityType.Cycling, name: 'Tour', tss: 50, description: '' };
  const tour = { ...race('Tour', RacePriority.B, 90), id: tourId, type: CustomPlanDiscipline.StageRace };
  await here.scheduling.createEvent({ ...tour, stages: [{ ...stage, date: picked(90) }] });
  const kermesse = race('Kermesse', RacePriority.C, 48);
  await here.scheduling.createEvent(kermesse);
  // Workouts have no race priority and become an empty list, which flatMap drops.
  const races = () => here.all().flatMap(({ name, racePriority }) => (racePriority ? name : []));
  const wizard = await openOnEvents(race('Crit', RacePriority.A, 139));
  await wizard.offerCalendarEvents();
  // Calls the handler of the primary button directly, which takes the two calendar races into the
  // form.
  (here.device.container.get(ModalService).props as BasicModalProps).onPrimary?.();
  wizard.form.deleteEvent(kermesse.id);
  await goToOverview(wizard);
  await wizard.save();
  expect(races()).toEqual(['Tour', 'Crit']);

  const editor = await open({ customPlanId: (await storedPlans())[0]!.id });
  editor.form.deleteEvent(tour.id);
  await goToOverview(editor);
  await editor.save();
  // The second half compares the result of a synchronisation with the entries of the device, so
  // the deletion must have reached the service as well.
  expect([races(), await here.synchronised()]).toEqual([['Crit'], here.entries()]);
});

it('an edit begins with the plan as another device has left it, and keeps what that changes meanwhile', async () => {
  const wizard = await openOnEvents();
  await goToOverview(wizard);
  await wizard.save();
  const customPlanId = (await storedPlans())[0]!.id;
  const address = `v2/blueprint/custom-plan-name?customPlanId=${customPlanId}`;
  // The rename goes straight to the service, past the wizard and the list of plans on this device.
  const renameThere = (updatedName: string) => here.device.client.post(address, { updatedName });
  await renameThere('Winter');
  const editor = await open({ customPlanId });
  expect(editor.form.values.name).toBe('Winter');

  editor.form.updateValues({ volume: CustomPlanVolume.Mid });
  await goToOverview(editor);
  // The second rename comes after the preview and before the save. The form never touched the
  // name, so Spring must survive, while the volume is the rider's own change.
  await renameThere('Spring');
  await editor.save();
  expect((await storedPlans())[0]!.Input).toMatchObject({ name: 'Spring', defaultVolume: CustomPlanVolume.Mid });
});

it('an edit leaves the races as another device has changed them meanwhile, unless the rider edits them', async () => {
  const wizard = await openOnEvents(race('Kermesse', RacePriority.B, 48), race('Crit', RacePriority.A, 139));
  await goToOverview(wizard);
  await wizard.save();
  const editor = await open({ customPlanId: (await storedPlans())[0]!.id });
  const races = () => here.all().filter(({ racePriority }) => racePriority);
  // Both races get new names after the editor was opened, so its form still holds the old ones.
  for (const each of races())
    await here.device.client.put('v3/plannedactivities', toModel({ ...each.toJS(), name: `New ${each.name}` }));
  const [kermesse] = editor.form.values.events;
  editor.form.setEvent({ ...kermesse!, name: 'Grand Prix' });
  await goToOverview(editor);
  await editor.save();
  await here.synchronised();
  // Kermesse was edited in the form, so the rider's name beats New Kermesse. Crit was left alone
  // there, so the name given meanwhile stays.
  expect(races().map(({ name }) => name)).toEqual(['Grand Prix', 'New Crit']);
});

// Both wizards open before either saves. One deletes Lost, moves Kermesse from day 48 to 62 and
// adds a race on day 97. The other, which still knows the old list, adds a race on day 83 and must
// undo none of that.
it('two devices that change different races of a plan keep both changes', async () => {
  const [kermesse, lost] = [race('Kermesse', RacePriority.B, 48), race('Lost', RacePriority.B, 69)];
  const wizard = await openOnEvents(kermesse, lost, race('Crit', RacePriority.A, 139));
  await goToOverview(wizard);
  await wizard.save();
  const customPlanId = (await storedPlans())[0]!.id;
  const [editor, there] = [await open({ customPlanId }), await open({ customPlanId })];
  there.form.deleteEvent(lost.id);
  there.form.setEvent({ ...kermesse, date: picked(62) });
  there.form.setEvent(race('Grand Prix', RacePriority.B, 97));
  await goToOverview(there);
  await there.save();
  editor.form.setEvent(race('Tour', RacePriority.B, 83));
  await goToOverview(editor);
  await editor.save();
  await here.synchronised();
  const races = here.all().filter(({ racePriority }) => racePriority === RacePriority.B);
  expect(races.map(({ name, date }) => [name, dayIdOf(date)])).toEqual([
    ['Kermesse', dayId(62)],
    ['Tour', dayId(83)],
    ['Grand Prix', dayId(97)],
  ]);
  // The input of the plan has to agree with the calendar. The days are sorted because the order of
  // the races in the input does not matter here.
  const { bEvents } = (await storedPlans())[0]!.Input;
  expect(bEvents.map(({ date }) => dayIdOf(date)).toSorted()).toEqual([62, 83, 97].map(dayId));
});

it('two devices that change different blocks of a plan keep both changes', async () => {
  const wizard = await openOnEvents();
  await goToOverview(wizard);
  await wizard.save();
  const [plan] = await storedPlans();
  const customPlanId = plan!.id;
  const editor = await open({ customPlanId });
  await editor.submitGoal();
  editor.form.updateValues({ customizeBlocks: true });
  const { from: start, to: end } = convertFetchedPlanToSchedulingBlocks(plan!)[2]!.dates;
  // The other device changes the third block and the editor changes the first, so the two ranges
  // of dates do not meet.
  const there = { Input: { ...plan!.Input, volumeChanges: [{ start, end, change: CustomPlanVolume.Mid }] } };
  await here.device.container
    .get(BlueprintService)
    .updateCustomPlan({ customPlanId, plan: there, editPhaseDate: start });
  // This input comes from the plan as the editor opened it, without the change of the third block.
  // The save must still leave both, in the order of their dates.
  await editor.review(await withHighFirstBlock(editor));
  await editor.save();
  const { volumeChanges } = (await storedPlans())[0]!.Input;
  expect(volumeChanges.map(({ change }) => change)).toEqual([CustomPlanVolume.High, CustomPlanVolume.Mid]);
});

// The first save is stored but reported as failed, so the service holds Winter with Kermesse. The
// second puts back the values with which the editor opened. If these were taken for unchanged and
// not sent, Winter would stay.
it('an edit that is taken back after its answer was lost leaves the plan as it was', async () => {
  const wizard = await openOnEvents(race('Crit', RacePriority.A, 139));
  await goToOverview(wizard);
  await wizard.save();
  const editor = await open({ customPlanId: (await storedPlans())[0]!.id });
  await goToOverview(editor);
  const [found] = editor.form.values.events;
  const blueprint = here.device.container.get(BlueprintService);
  const { updateCustomPlan } = blueprint;
  vi.spyOn(blueprint, 'updateCustomPlan').mockImplementationOnce(async (update) => {
    await updateCustomPlan.call(blueprint, update);
    throw new Error('Network Error');
  });
  for (const [name, raceName] of [
    ['Winter', 'Kermesse'],
    ['Summer', 'Crit'],
  ] as const) {
    editor.form.updateValues({ name });
    editor.form.setEvent({ ...found!, name: raceName });
    await editor.save();
  }
  expect(await storedPlans()).toMatchObject([{ Input: { name: 'Summer' }, Events: [{ Name: 'Crit' }] }]);
});

// The time off covers days 42 to 48. An edit that changes nothing must leave each entry as it was,
// and an edit of the first block must leave what follows that block.
it.each([true, false])('edits keep the races and the time off of a plan, with adaptations on: %s', async (isOn) => {
  const { container } = here.device;
  const days = { date: MONDAY.clone().add(6, 'weeks'), duration: moment.duration(7, 'days') };
  const timeOff = { ...days, memberId: noor.member.Id, title: 'Away', typeId: AnnotationTypes.TimeOff };
  await container.get(CalendarSchedulingService).addOrUpdateAnnotation(here.annotations.createDomainEntity(timeOff));
  const wizard = await openOnEvents(race('Kermesse', RacePriority.B, 20), race('Crit', RacePriority.A, 139));
  // Going back lets the start date step be submitted, which openOnEvents skips.
  wizard.goBack();
  await wizard.submitStartDate();
  await goToOverview(wizard);
  await wizard.save();
  const [before] = await storedPlans();
  const customPlanId = before!.id;
  // Each entry begins with its day, so comparing it as text with dayId(offset) keeps that day and
  // the later ones. The ids are part of the text, so a workout that was removed and planned anew
  // would show.
  const entriesFrom = (offset: number) =>
    here
      .all()
      .map(({ date, id, workoutId, name }) => `${dayIdOf(date)} ${id} ${workoutId} ${name}`)
      .filter((entry) => entry >= dayId(offset))
      .toSorted();
  const [whole, afterFirstBlock] = [entriesFrom(0), entriesFrom(28)];
  // What is left from day 42 equals what is left from day 49, so the week of time off is empty.
  expect(entriesFrom(42)).toEqual(entriesFrom(49));

  await container.get(IMemberSettingServiceType).addOrUpdate(MemberSettingKey.ShowAdaptPlan, isOn);
  const editor = await open({ customPlanId });
  await goToOverview(editor);
  await editor.save();
  expect(entriesFrom(0)).toEqual(whole);

  const plan = { Input: await withHighFirstBlock(editor) };
  // Higher volume in the first block has to bring more entries, while those from day 28 on keep
  // even their ids.
  await container.get(BlueprintService).updateCustomPlan({ customPlanId, plan, editPhaseDate: MONDAY });
  expect(entriesFrom(0).length).toBeGreaterThan(whole.length);
  expect(entriesFrom(28)).toEqual(afterFirstBlock);
  expect((await storedPlans()).map(({ Events }) => Events)).toEqual([before!.Events]);
});

it('an edit keeps the workouts during time off, and during more of it, to which the rider did not want to adapt', async () => {
  const { container } = here.device;
  const [scheduling, adaptation] = [container.get(CalendarSchedulingService), container.get(TimeOffAdaptation)];
  const wizard = await openOnEvents();
  await goToOverview(wizard);
  await wizard.save();
  const takeOff = (id: string, weeks: number) => {
    const days = { date: MONDAY.clone().add(1, 'week'), duration: moment.duration(weeks, 'weeks') };
    const timeOff = { ...days, id, memberId: noor.member.Id, title: 'Away', typeId: AnnotationTypes.TimeOff };
    // The group id of the time off that is already there is carried over, so a second call with
    // the same id edits that entry. On the first call there is none.
    const plannedActivityGroupId = here.annotations.entities.get(id)?.plannedActivityGroupId;
    return scheduling.addOrUpdateAnnotation(
      here.annotations.createDomainEntity({ ...timeOff, plannedActivityGroupId }),
    );
  };
  // Opens an edit, changes nothing and saves. The entries before and after must be equal, whatever
  // was decided about the time off.
  const editKeepsAll = async () => {
    const before = here.entries();
    const editor = await open({ customPlanId: (await storedPlans())[0]!.id });
    await goToOverview(editor);
    await editor.save();
    expect(here.entries()).toEqual(before);
  };
  await adaptation.decline(await takeOff('away', 1));
  await editKeepsAll();
  // The rider now adapts to the first week. Then the time off grows to two weeks and the rider
  // declines, so the second check meets a plan that is adapted in part.
  await adaptation.followEdit(await takeOff('away', 1), 'adapt');
  await adaptation.decline(await takeOff('away', 2));
  await editKeepsAll();
});

it('saves what was previewed when the editing of single blocks was switched off again', async () => {
  const wizard = await openOnEvents();
  await wizard.submitGoal();
  // The test never switches customizeBlocks on, yet the input holds a high block. The review must
  // drop it, so that one plan without volume changes is stored.
  await wizard.review(await withHighFirstBlock(wizard));
  await wizard.save();
  expect((await storedPlans()).map(({ Input }) => Input.volumeChanges)).toEqual([[]]);
});

// The changes of a block are stored with dates, and a new start moves those dates. They have to
// follow the first block and must neither stay behind on the old days nor slip into the second
// block.
it.each([
  ['a week sooner', -1, []],
  ['a week later', 1, []],
  ['five weeks later', 5, []],
  ['a week sooner, before a race', -1, [race('Crit', RacePriority.A, 139)]],
  ['a week later, before a race', 1, [race('Crit', RacePriority.A, 139)]],
])('keeps the changes of a block when the plan starts %s', async (_, weeks, events) => {
  const wizard = await openOnEvents(...events);
  await wizard.submitGoal();
  wizard.form.updateValues({ customizeBlocks: true });
  const high = await withHighFirstBlock(wizard);
  const [{ from, to }] = convertFetchedPlanToSchedulingBlocks(wizard.plan!).map(({ dates }) => dates) as [BlockDates];
  const days = toTrainingDays(wizard.defaultSchedulingBlock);
  // Monday takes the workouts of Tuesday, Tuesday becomes empty and the days from Wednesday on
  // stay as they are.
  const change = [days[1]!, [], ...days.slice(2)];
  await wizard.review({ ...high, trainingDayChanges: [{ start: from, end: to, change }] });
  // Goes back step by step, as a rider would, so that what happens on leaving each step is tested
  // too.
  while (wizard.steps.currentStepIndex > START_DATE_STEP_INDEX) wizard.goBack();

  // With -1 the plan starts on day -7, and with 5 on day 35.
  wizard.form.setStartDate(picked(7 * weeks));
  await wizard.submitStartDate();
  await wizard.submitGoal();
  const { plan } = wizard;
  const [first, second] = convertFetchedPlanToSchedulingBlocks(plan!);
  // High then Low shows that the change covers the first block alone. The Monday of that block
  // must hold the workout from Tuesday, and the Monday of the second must be empty.
  expect([first!.volume, second!.volume]).toEqual([CustomPlanVolume.High, CustomPlanVolume.Low]);
  expect(plan!.Weeks[0]!.PlanName).toMatch('High Volume');
  expect(first!.weekdays.monday.map(({ originalWeekday }) => originalWeekday)).toEqual([WeekDay.Tuesday]);
  expect(second!.weekdays.monday).toEqual([]);
});

it.each([
  [true, [CustomPlanVolume.High]],
  [false, []],
])('going back keeps the changes of single blocks while their editing is switched on: %s', async (isOn, volumes) => {
  const wizard = await openOnEvents();
  await wizard.submitGoal();
  wizard.form.updateValues({ customizeBlocks: isOn });
  // holdEdits keeps the input without moving on to the overview, as when the rider turns back in
  // the middle of editing blocks. The next submitGoal fetches a new plan, and the switch decides
  // whether the held changes go into it.
  wizard.holdEdits(await withHighFirstBlock(wizard));
  wizard.goBack();
  await wizard.submitGoal();
  expect(wizard.plan!.Input.volumeChanges.map(({ change }) => change)).toEqual(volumes);
});

it('keeps the rearranged week when the rider goes back and chooses another volume', async () => {
  const wizard = await openOnEvents();
  await wizard.submitGoal();
  moveTuesdayToMonday(wizard);
  // Gives the weekdays from which the workouts came. A workout moved from Tuesday to Monday is
  // thus listed under Monday as Tuesday.
  const ridesOn = (weekday: 'monday' | 'tuesday') =>
    wizard.defaultSchedulingBlock.weekdays[weekday].map(({ originalWeekday }) => originalWeekday);
  wizard.goBack();
  wizard.form.updateValues({ volume: CustomPlanVolume.High });
  await wizard.submitGoal();
  expect([ridesOn('monday'), ridesOn('tuesday')]).toEqual([[WeekDay.Tuesday], []]);
  // The new volume brings a new week, on which the old arrangement is laid. The training days that
  // are sent must hold as many workouts as that week, so none is lost or doubled.
  const count = getSchedulingActivitiesCount(wizard.defaultSchedulingBlock);
  await wizard.review(wizard.plan!.Input);
  expect(wizard.plan!.Input.defaultTrainingDays!.flat()).toHaveLength(count);
});

it('shows a week to a member who chooses open rides, also when a triathlon stands beside a race', async () => {
  const wizard = await openOnEvents(race('Crit', RacePriority.B, 41), triathlon(83));
  wizard.enterSchedule();
  // A race beside a triathlon switches the editing of blocks on by itself. The second half shows
  // that the role for open rides outweighs this.
  expect(wizard.form.values.customizeBlocks).toBe(true);

  // The role is given on the service, so the device learns of it only through the sync. The spread
  // leaves the shared member unchanged for the other tests.
  service.accounts.members.set(noor.member.Id, { ...noor.member, Roles: [Roles.BPOpenRide] });
  await here.device.container.get(MemberSyncService).sync();
  wizard.enterSchedule();
  expect([wizard.canEditBlocks, wizard.form.values.customizeBlocks]).toEqual([false, false]);
});

it('offers the events of the calendar until they are included', async () => {
  await here.scheduling.createEvent(race('Crit', RacePriority.A, 83));
  const modals = here.device.container.get(ModalService);
  const wizard = await openOnEvents();
  await wizard.offerCalendarEvents();
  const question: BasicModalProps = modals.props;
  question.onPrimary?.();
  await wizard.offerCalendarEvents();
  // Nothing is open, which shows two things: the first question was closed by its answer, and the
  // second offer asked nothing because Crit is already in the form.
  expect(modals.isOpen).toBe(false);
  expect(wizard.form.values.events.map(({ name }) => name)).toEqual(['Crit']);
});

it('stays where it is when a preview fails, lies in the past, or arrives after the rider has gone back', async () => {
  const wizard = await openOnEvents();
  // The fault holds for one request, so the next preview succeeds again.
  service.faults.set('POST v2/blueprint/preview', { status: 500, times: 1 });
  await wizard.submitGoal();
  expect([wizard.steps.currentStepIndex, wizard.isBusy, here.banners.length]).toEqual([EVENTS_STEP_INDEX, false, 1]);

  // Not awaited on purpose: the rider goes back while the preview is on its way. Its answer must
  // neither move the wizard on nor set the plan.
  const late = wizard.submitGoal();
  wizard.goBack();
  await late;
  expect([wizard.steps.currentStepIndex, wizard.plan]).toEqual([START_DATE_STEP_INDEX, null]);

  const modals = here.device.container.get(ModalService);
  // The whole plan would lie in the past, which is answered with a modal. With a start on day 0
  // the same wizard then goes on to the schedule.
  wizard.form.setStartDate(picked(-300));
  await wizard.submitStartDate();
  await wizard.submitGoal();
  expect(modals.props).toMatchObject({ title: 'Plan Scheduling' });

  wizard.form.setStartDate(picked(0));
  await wizard.submitGoal();
  expect(wizard.steps.currentStepIndex).toBe(SCHEDULE_STEP_INDEX);
});

it('can change a plan until the last day of its last week', async () => {
  // MONDAY lies two weeks after the Monday of this week, so the Sunday of this week is -14 + 6 =
  // -8. The start on -92 is 84 days before it, and the plan reaches into the current week and no
  // further.
  const sundayOfThisWeek = -8;
  const wizard = await openOnEvents(race('Crit', RacePriority.A, sundayOfThisWeek));
  wizard.form.setStartDate(picked(-92));
  await wizard.submitGoal();
  expect(wizard.steps.currentStepIndex).toBe(SCHEDULE_STEP_INDEX);
});

it('puts a plan back on the list when it cannot be deleted', async () => {
  const first = await openOnEvents();
  await goToOverview(first);
  await first.save();
  // Called for its refresh, so that the new wizard finds the first plan in the list. The result is
  // not needed.
  await storedPlans();

  const wizard = await open({ startDate: picked(7) });
  service.faults.set('DELETE v2/plannedactivitygroups', { status: 500, times: 1 });
  // Not awaited yet, because the plan has to vanish from the list at once, before the service has
  // answered. After the failure it has to come back.
  const deletion = wizard.deleteExistingPlan(wizard.form.values.existingPlans[0]!);
  expect(wizard.form.values.existingPlans).toEqual([]);
  await deletion;
  expect(wizard.form.values.existingPlans.map(({ name }) => name)).toEqual(['Summer']);
  expect(here.banners.at(-1)).toBe('An error occurred deleting your plan');
});

// One wizard is left unsaved, and its notes are what a reload would find. Meanwhile the other
// saves a new name for the plan and for its race.
it('an edit that goes on after a reload keeps the start, and what another device has changed meanwhile', async () => {
  keepNotes();
  const wizard = await openOnEvents(race('Crit', RacePriority.A, 139));
  await goToOverview(wizard);
  await wizard.save();
  const customPlanId = (await storedPlans())[0]!.id;
  const [lost, there] = [await open({ customPlanId }), await open({ customPlanId })];
  there.form.updateValues({ name: 'Winter' });
  there.form.setEvent({ ...there.form.values.events[0]!, name: 'Kermesse' });
  await goToOverview(there);
  await there.save();
  lost.form.updateValues({ volume: CustomPlanVolume.Mid });

  // Date alone is faked, and it keeps running, so timers and requests work as usual. The clock is
  // then set a week after the start of the plan.
  vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
  vi.setSystemTime(MONDAY.clone().add(1, 'week').valueOf());
  const editor = await open({ customPlanId });
  (here.device.container.get(ModalService).props as BasicModalProps).onPrimary?.();
  await goToOverview(editor);
  await editor.save();
  const [plan] = await storedPlans();
  // The name and the race come from the other device and the volume from the draft. The start
  // stays on day 0, although it has passed by now.
  expect(plan).toMatchObject({
    Input: { name: 'Winter', defaultVolume: CustomPlanVolume.Mid },
    Events: [{ Name: 'Kermesse' }],
  });
  expect(dayIdOf(plan!.Input.startDate)).toBe(dayId(0));
});

it('offers the answers again after a reload, but not after the rider has left, nor those of another version', async () => {
  const notes = keepNotes();
  const modals = here.device.container.get(ModalService);
  const lost = await openOnEvents(race('Crit', RacePriority.A, 83));
  await lost.submitGoal();
  moveTuesdayToMonday(lost);
  // The workout is looked up again on Monday, since it has been moved there, and is then given a
  // length and a type that the draft must keep too.
  const { id: schedulingActivityId } = lost.defaultSchedulingBlock.weekdays.monday[0]!;
  const props = { preferredDuration: 90, openType: OpenType.GroupRide };
  lost.changeDefaultWeek({ type: 'update-scheduling-activity', schedulingActivityId, weekday: 'monday', props });
  const week = toTrainingDays(lost.defaultSchedulingBlock);
  expect(modals.props).not.toMatchObject({ title: 'Continue Your Plan?' });

  const wizard = await open();
  expect(modals.props).toMatchObject({ title: 'Continue Your Plan?' });
  (modals.props as BasicModalProps).onPrimary?.();
  // The draft was left on the schedule but goes on from the events. The week belongs to a preview,
  // so submitGoal has to fetch one before the two weeks can be compared.
  expect(wizard.steps.currentStepIndex).toBe(EVENTS_STEP_INDEX);
  expect(JSON.stringify(wizard.form.values.events)).toBe(JSON.stringify(lost.form.values.events));
  await wizard.submitGoal();
  expect(toTrainingDays(wizard.defaultSchedulingBlock)).toEqual(week);
  expect([wizard.form.values.name, dayIdOf(wizard.plan!.Input.startDate)]).toEqual(['Summer', dayId(0)]);

  modals.close();
  const [draft, text] = [...notes].find(([key]) => key.startsWith('plan '))!;
  // The same draft with another version number must not be offered.
  notes.set(draft, JSON.stringify({ ...JSON.parse(text), version: 0 }));
  await open();
  expect(modals.isOpen).toBe(false);
  // Disposing while logged in counts as leaving the wizard, after which no draft is offered.
  wizard.dispose();
  await open();
  expect(modals.isOpen).toBe(false);
});

// The draft is continued 20 days later. A start on day 0 or 7 has passed by then and moves to the
// new today, and one on day 30 is still ahead. One on day -30 was already past when it was chosen,
// so it was meant and stays.
it.each([
  ['today, which is then another day', 0, true],
  ['today, as an older draft tells it', 0, true],
  ['on a day that has passed meanwhile, and begins today', 7, true],
  ['on a later day, which stays', 30, false],
  ['on the past day on which the season began, which stays', -30, false],
])('a plan that is continued after weeks was to begin %s', async (name, chosen, isMoved) => {
  const notes = keepNotes();
  vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
  const lost = await open();
  const after = (days: number) => lost.today.add(days, 'days');
  const [start, end] = [after(chosen), after(150)];
  // In the cases for today the start is not set, so the form keeps the one with which it opened.
  if (chosen !== 0) lost.form.setStartDate(start);
  lost.form.updateValues({ name: 'Summer', endDate: end });
  lost.steps.startAt(EVENTS_STEP_INDEX);
  // Takes openedOn out of the stored text, so the draft has to be understood without the day on
  // which it was begun.
  if (name.includes('older')) for (const [key, text] of notes) notes.set(key, text.replace(/"openedOn":"[^"]*",/, ''));

  vi.setSystemTime(Date.now() + 20 * 86_400_000);
  const wizard = await open();
  (here.device.container.get(ModalService).props as BasicModalProps).onPrimary?.();
  const { startDate, endDate } = wizard.form.values;
  // The end stays on day 150 in each case. A start that was moved brings the rider back to its
  // step to see it, and otherwise the wizard goes on from the events.
  expect([startDate, endDate].map(dayIdOf)).toEqual([isMoved ? wizard.today : start, end].map(dayIdOf));
  expect(wizard.steps.currentStepIndex).toBe(isMoved ? START_DATE_STEP_INDEX : EVENTS_STEP_INDEX);
});

it('a plan that is being made waits while its rider is logged out, and no other rider sees it', async () => {
  keepNotes();
  const { login, container } = here.device;
  const modals = container.get(ModalService);
  const wizard = await openOnEvents();
  // The logout comes before the dispose. Leaving while logged in ends a draft, but here it has to
  // wait for its rider.
  await login.logout();
  wizard.dispose();

  await login.login(robin.member.Username, robin.password);
  const other = await open();
  expect([modals.isOpen, other.form.values.name]).toEqual([false, '']);
  // The second rider leaves while logged in, which must not touch the draft of the first. That one
  // is offered again after the next login.
  other.dispose();
  await login.logout();
  await login.login(noor.member.Username, noor.password);
  const continued = await open();
  (modals.props as BasicModalProps).onPrimary?.();
  expect(continued.form.values.name).toBe('Summer');
});
