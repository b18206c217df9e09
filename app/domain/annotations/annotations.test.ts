/*
 * Runs annotation edits, time off, cycle tracking and stage races against a web service started
 * for each test, and compares what the calendar lists afterwards. The calendar `here` is opened
 * anew for each test, and some tests open `there` on the same service as a second device. A
 * synchronisation after a change shows whether the service holds the same as the device.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { dayIdOf, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType, AnnotationTypes, CustomPlanDiscipline, RacePriority } from '@app/core/enumerations';
import { type RunningService, startService } from '@service/startService';
import { failAt, FAILURES, openCalendar, type TestCalendar } from '@testing/calendars';
import moment from 'moment-timezone';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import { MenstrualCycleTrackingEditingService } from '../cycle/MenstrualCycleTrackingEditingService';
import { FlowTypes } from '../cycle/symptoms';
import { ISymptomTrackingServiceType } from '../cycle/SymptomTrackingService';
import { CalendarSchedulingService } from '../scheduling/CalendarSchedulingService';
import { AnnotationApiService } from './AnnotationApiService';
import { AnnotationEditingService, type AnnotationFormValues } from './AnnotationEditingService';
import { TimeOffAdaptation } from './TimeOffAdaptation';

const { Note, Sickness, TimeOff } = AnnotationTypes;

let service: RunningService;
let here: TestCalendar;

beforeEach(async () => {
  service = await startService();
  here = await openCalendar(service.apiAddress);
});

afterEach(async () => {
  vi.unstubAllEnvs();
  here.device.network.setConnected(false);
  await service.stop();
});

const day = (text: string) => moment(`2024-${text}`);
/**
 * Looked up at each call, because `here` is another calendar in every test.
 */
const editing = () => here.device.container.get(AnnotationEditingService);
const trackingOn = ({ device }: TestCalendar) => device.container.get(MenstrualCycleTrackingEditingService);
const UNTRACKED = { flow: FlowTypes.none, symptoms: [] };
const first = () => here.annotations.entityList[0]!;
/**
 * Lists annotations with their first and last day, both covered, and then the other calendar
 * entries. A duplicate or a leftover row therefore fails the comparison.
 */
const shown = () => [
  ...here.annotations.entityList.map(({ title, date, endDate }) => `${title} ${dayIdOf(date)} ${dayIdOf(endDate)}`),
  ...here.entries(),
];
/**
 * The id is fixed, so adding the holiday twice means the same annotation. The default covers three
 * days, 1 to 3 March.
 */
const holiday = (values?: Partial<AnnotationFormValues>): AnnotationFormValues => ({
  id: '7c1f6d0e-5b0a-4c58-9a57-0d5a0c1e2f31',
  name: 'Coast',
  typeId: TimeOff,
  date: day('03-01'),
  endDate: day('03-03'),
  description: '',
  ...values,
});

// Each range holds the night on which the device's zone moves its clocks forward. From 9 to 11
// March, midnight to midnight is 47 hours in Los Angeles, and a duration measured in local time
// would come out an hour short of three days.
it.each([
  ['Pacific/Auckland', 'America/Los_Angeles', '03-09', '03-11'],
  ['America/Los_Angeles', 'Pacific/Auckland', '09-28', '09-30'],
])('a member in %s keeps the days on a device in %s, across summer time', async (member, device, from, to) => {
  vi.stubEnv('TZ', device);
  // In the second case this moment is already the 29th in Auckland and by UTC, so the 28th can
  // only come from the day that the date shows in its own zone.
  const date = moment.tz(`2024-${from}T23:30`, member);
  await editing().addAnnotation(holiday({ date, endDate: day(to) }));
  await here.synchronised();
  expect(shown()).toEqual([`Coast 2024-${from} 2024-${to}`]);
  await editing().updateAnnotation(holiday({ date: first().date, endDate: undefined }), first());
  expect(shown()).toEqual([`Coast 2024-${from} 2024-${from}`]);
});

it('a change of time off tells how the custom plan should follow', async () => {
  const inDays = (days: number) => todayOf().add(days, 'days');
  const activities = here.device.container.get(IPlannedActivityServiceType);
  await activities.save(activities.createDomainEntity({ memberId: 1001, customPlanId: 'plan', date: inDays(20) }));
  const base = { date: inDays(10), endDate: inDays(12) };
  // The base covers days 10 to 12 from today, and the plan's activity is on day 20. An earlier end
  // or another start frees days, so it reverts even when the length stays three days. An end on
  // day 19 misses the activity, while one on day 20 reaches it, as the last day counts. Turning
  // time off into a note frees all its days, but a note made of sickness gives null, because the
  // previous entry was not time off.
  const cases: [AnnotationTypes, Partial<AnnotationFormValues>, string | null][] = [
    [TimeOff, { endDate: inDays(11) }, 'revert'],
    [TimeOff, { date: inDays(11), endDate: inDays(13) }, 'revert'],
    [TimeOff, { endDate: inDays(19) }, null],
    [TimeOff, { endDate: inDays(20) }, 'adapt'],
    [TimeOff, { typeId: Note }, 'revert'],
    [Sickness, { typeId: Note }, null],
  ];
  for (const [typeId, change, expected] of cases) {
    await editing().addAnnotation(holiday({ ...base, typeId }));
    const result = await editing().updateAnnotation(holiday({ ...base, typeId, ...change }), first());
    expect(result?.adaptationType, JSON.stringify(change)).toBe(expected);
  }
});

it('time off counts as saved although the plan around it cannot be looked up', async () => {
  service.faults.set('v1/customplans/overlapping-plan', { status: 500 });
  expect(await editing().addAnnotation(holiday())).toMatchObject({ customPlanId: null });
  expect(here.banners).toEqual(['Annotation Added Successfully']);
});

it('time off that is moved on one device and lengthened on another has the days that were chosen last', async () => {
  await editing().addAnnotation(holiday());
  const there = await openCalendar(service.apiAddress);
  await there.synchronised();
  // The move keeps the duration of three days. The other device still holds 1 to 3 March and picks
  // eight days from the 1st. If it sent the new duration alone, the service would join it to the
  // moved start and end up with 10 to 17 March.
  await editing().updateAnnotation(holiday({ date: day('03-10'), endDate: day('03-12') }), first());
  await there.device.container
    .get(AnnotationEditingService)
    .updateAnnotation(holiday({ endDate: day('03-08') }), there.annotations.entityList[0]!);
  await here.synchronised();
  expect(shown()).toEqual(['Coast 2024-03-01 2024-03-08']);
});

it('time off that another device has deleted counts as deleted', async () => {
  await editing().addAnnotation(holiday());
  // The row is deleted past the calendar, so this device still lists it when it reverts the time
  // off.
  await here.device.client.delete(`v4/annotations?ids=${holiday().id}`);
  expect(await here.device.container.get(TimeOffAdaptation).revertDeleted(first())).toBe(true);
  expect(shown()).toEqual([]);
});

it('offline, nothing counts as saved or deleted', async () => {
  await editing().addAnnotation(holiday());
  here.device.network.setConnected(false);
  expect(await editing().updateAnnotation(holiday({ name: 'Alps' }), first())).toBeNull();
  expect(await editing().deleteAnnotation(first())).toBe(false);
  expect(here.banners.at(-1)).toBe('Internet connection required for submission');
  expect(shown()).toEqual(['Coast 2024-03-01 2024-03-03']);
});

// Each choice silences one kind of banner, so a case that mutes the other kind still shows its one
// banner.
it.each([
  ['succeeds', { showSuccess: false }, 0],
  ['succeeds', { showError: false }, 1],
  ['is refused', { showError: false }, 0],
  ['is refused', { showSuccess: false }, 1],
  ['is tried offline', { showError: false }, 0],
])('a deletion that %s, with %j, shows %i banners', async (outcome, choice, banners) => {
  await editing().addAnnotation(holiday(), { showSuccess: false });
  if (outcome === 'is refused') service.faults.set('DELETE v4/annotations', { status: 400 });
  if (outcome === 'is tried offline') here.device.network.setConnected(false);
  expect(await editing().deleteAnnotation(first(), choice)).toBe(outcome === 'succeeds');
  expect(here.banners).toHaveLength(banners);
});

it('a device that has not synchronised adds to what another has tracked on the day', async () => {
  const there = await openCalendar(service.apiAddress);
  await Promise.all([here.synchronised(), there.synchronised()]);
  const legs = trackingOn(here).symptomOptions.get('on the bike')!.get('legs felt')!;
  const trackingDate = day('03-01');
  const morning = { trackingDate, flow: FlowTypes.heavy, symptoms: legs.slice(0, 1) };
  await trackingOn(here).addSymptom(morning, UNTRACKED);

  // The second device has not heard of the first one's entry and passes an empty day as the
  // previous state. Flow goes from none to none, which is no change, so the heavy flow must
  // survive and the symptom be added.
  await trackingOn(there).addSymptom({ ...UNTRACKED, trackingDate, symptoms: legs.slice(1, 2) }, UNTRACKED);
  there.device.network.setConnected(false);
  expect(await trackingOn(there).fieldsOf(trackingDate)).toMatchObject({
    flow: FlowTypes.heavy,
    symptoms: legs.slice(0, 2),
  });

  // Clearing a form that showed the first symptom takes away that symptom and the flow. The second
  // one was not in the form, so it stays.
  await trackingOn(here).addSymptom({ ...UNTRACKED, trackingDate }, morning);
  expect(await trackingOn(here).fieldsOf(trackingDate)).toMatchObject({
    flow: FlowTypes.none,
    symptoms: legs.slice(1, 2),
  });
});

it("deleting a plan's tips leaves its start, and the tips of another plan", async () => {
  const { PlanStart, PlanWeek } = AnnotationTypes;
  const scheduling = here.device.container.get(CalendarSchedulingService);
  const add = (title: string, typeId: AnnotationTypes, plannedActivityGroupId: string) =>
    scheduling.addOrUpdateAnnotation(
      here.annotations.createDomainEntity({ memberId: 1001, title, typeId, plannedActivityGroupId }),
    );
  const [base, build] = [crypto.randomUUID(), crypto.randomUUID()];
  // The first result is one tip of the base plan. Deleting through it must take the other tip of
  // the same group along, but not the start, which has another type.
  const [tips] = await Promise.all([
    add('Base 1', PlanWeek, base),
    add('Base 2', PlanWeek, base),
    add('Base', PlanStart, base),
    add('Build 1', PlanWeek, build),
  ]);
  const titles = () => here.annotations.entityList.map(({ title }) => title).toSorted();
  expect(await here.device.container.get(AnnotationApiService).deleteGroupedAnnotations(tips)).toBe(true);
  expect(titles()).toEqual(['Base', 'Build 1']);
  // Tips that were deleted on the device alone would come back here.
  await here.synchronised();
  expect(titles()).toEqual(['Base', 'Build 1']);
});

it('every change counts as made although its first answer was lost', async () => {
  // The changes are functions because each starts from the row that the one before left, and
  // first() has to find it at that time.
  const changes: [change: () => Promise<unknown>, after: string[]][] = [
    [() => editing().addAnnotation(holiday()), ['Coast 2024-03-01 2024-03-03']],
    [() => editing().updateAnnotation(holiday({ date: day('03-02') }), first()), ['Coast 2024-03-02 2024-03-03']],
    [() => editing().deleteAnnotation(first()), []],
  ];
  for (const [change, after] of changes) {
    failAt(service, here.device, 1, 'loses one answer');
    expect(await change()).toBeTruthy();
    expect(shown()).toEqual(after);
  }
});

it('an edit whose answer was lost can be taken back before a synchronisation has brought it', async () => {
  await editing().addAnnotation(holiday());
  const recover = failAt(service, here.device, 1, 'loses its answer');
  await expect(editing().updateAnnotation(holiday({ name: 'Alps' }), first())).rejects.toThrow();
  await recover();
  // To the device these values are what it already has, as the failed edit left its row alone.
  // They must be sent all the same, or the synchronisation would bring the name Alps.
  await editing().updateAnnotation(holiday(), first());
  await here.synchronised();
  expect(shown()).toEqual(['Coast 2024-03-01 2024-03-03']);
});

describe.each(FAILURES)('when the web service %s', (failure) => {
  // Otherwise a request that follows the sign-in would get the simulated failure.
  beforeEach(() => here.synchronised());

  /** The change fails and leaves the calendar as it was. The second attempt makes it once. */
  async function expectToSurvive(change: () => Promise<unknown>, after: readonly string[]): Promise<void> {
    const before = shown();
    const recover = failAt(service, here.device, 1, failure);
    // Adding and editing reject, while a deletion resolves with false; the catch makes both look
    // alike.
    expect(await change().catch(() => false)).toBe(false);
    expect(shown()).toEqual(before);
    await recover();
    // The same ids are sent again, so a first attempt that did reach the service must not lead to
    // a second row. The synchronisation below would bring such a row to light.
    expect(await change()).toBeTruthy();
    expect(shown()).toEqual(after);
    await here.synchronised();
    expect(shown()).toEqual(after);
  }

  it('time off is added, edited and deleted once', async () => {
    await expectToSurvive(() => editing().addAnnotation(holiday()), ['Coast 2024-03-01 2024-03-03']);
    const alps = holiday({ name: 'Alps', date: day('03-02') });
    await expectToSurvive(() => editing().updateAnnotation(alps, first()), ['Alps 2024-03-02 2024-03-03']);
    await expectToSurvive(() => editing().deleteAnnotation(first()), []);
  });

  it('a stage race is added, edited and deleted once', async () => {
    // The ids are made outside the attempts, so that both attempts speak of the same race and
    // stages.
    const stages = ['06-10', '06-11'].map((on, index) => ({
      id: crypto.randomUUID(),
      type: ActivityType.Cycling,
      name: `S${index + 1}`,
      date: day(on),
      duration: durationOf(3_600_000),
      tss: 0,
      description: '',
    }));
    const { StageRace: type, Gravel: targetDiscipline } = CustomPlanDiscipline;
    const race = { id: crypto.randomUUID(), name: 'Tour', race: RacePriority.A, type, targetDiscipline, stages };
    const named = (name: string) => [`${name} 2024-06-10 2024-06-11`, '06-10 S1', '06-11 S2'];
    const api = here.device.container.get(AnnotationApiService);
    await expectToSurvive(() => here.scheduling.createEvent(race), named('Tour'));
    await expectToSurvive(
      () => here.scheduling.updateStageEvent(race.id, () => ({ ...race, eventId: race.id, name: 'Giro' })),
      named('Giro'),
    );
    await expectToSurvive(() => api.deletePlannedGroupActivity(first(), 'stageRace'), []);
  });

  it('a tracked day is kept once, and reaches a second device', async () => {
    const symptoms = trackingOn(here).symptomOptions.get('on the bike')!.get('legs felt')!.slice(0, 2);
    // Half past midnight on 1 March in Auckland is still 29 February by UTC. The day shown counts,
    // as the second device finds it under 03-01.
    const fields = { trackingDate: moment.tz('2024-03-01T00:30', 'Pacific/Auckland'), flow: FlowTypes.heavy, symptoms };
    // Tracked symptoms are neither annotations nor entries in this list, so it is empty before and
    // after.
    await expectToSurvive(() => trackingOn(here).addSymptom(fields, UNTRACKED), []);

    const there = await openCalendar(service.apiAddress);
    await there.synchronised();
    expect(await trackingOn(there).fieldsOf(day('03-01'))).toMatchObject({ flow: FlowTypes.heavy, symptoms });
    await trackingOn(there).addSymptom({ ...fields, flow: FlowTypes.light }, fields);
    there.device.network.setConnected(false);
    await here.synchronised();
    // The array matches only if it has one row, so the second device's edit must have changed the
    // day and added none.
    expect(await here.device.container.get(ISymptomTrackingServiceType).fetch()).toMatchObject([{ periodFlowId: 1 }]);
  });
});
