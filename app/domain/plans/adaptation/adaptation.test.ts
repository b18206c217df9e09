/*
 * Plays a rider whose plan should adapt against a test web service, with one device that shows the
 * offer and a second party, `rider`, that edits the same account directly. Each test starts from a
 * saved plan and a failed ride, lets the device synchronise, and then follows an offer through
 * checking, renewal, acceptance or dismissal. Many tests end by accepting, because the web service
 * refuses an offer that no longer fits its calendar, levels or answers. Others compare the
 * device's calendar with the web service's, or call the adaptation services without the view
 * model.
 */
import { durationOf } from '@app/core/dates/DateTime';
import {
  ActivityType,
  AnnotationTypes,
  ColorThresholdSetting,
  SurveyOptionKind as Answer,
} from '@app/core/enumerations';
import { addDays } from '@service/calendar/days';
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { calendarOf, failAt, openCalendar, type TestCalendar } from '@testing/calendars';
import { plannedRider, WATTS } from '@testing/plannedRider';
import { robin, serviceForEachTest } from '@testing/service';
import { restart } from '@testing/testDevice';
import { when } from 'mobx';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TimeOffAdaptation } from '../../annotations/TimeOffAdaptation';
import { Annotation } from '../../calendar/Annotation';
import { toModel as toAnnotationModel } from '../../calendar/annotationModel';
import { IPlannedActivityServiceType } from '../../calendar/IPlannedActivityService';
import { toModel as toActivityModel } from '../../calendar/plannedActivityModel';
import { DaylampService } from '../../day-colors/DaylampService';
import { IWorkoutRecordServiceType } from '../../rides/WorkoutRecordService';
import { CalendarSchedulingService } from '../../scheduling/CalendarSchedulingService';
import { MemberSettingKey } from '../../settings/MemberSettingKey';
import { ISurveyResponseServiceType } from '../../surveys/rideOutcomes';
import { SurveyOptionService } from '../../surveys/SurveyOptionService';
import { CustomPlanEndpoint } from '../custom/CustomPlanEndpoint';
import { weekLoads } from './adaptPairs';
import { AdaptationType, PlanAdaptationService } from './PlanAdaptationService';
import { AdaptationCheckNotification, PlanAdaptationViewModel } from './PlanAdaptationViewModel';
import { WorkoutRecordStatusService } from './WorkoutRecordStatusService';

const { Checking, AdaptationsPending, NoAdaptations, NoCheckRequired } = AdaptationCheckNotification;
const STATUS = 'v1/customplans/adapt/status';
/**
 * Timers are real here, so every check that asks really waits its 1.5 seconds, and several checks
 * in one test add up.
 */
const SLOW = { timeout: 60_000 };

const { current } = serviceForEachTest();
/**
 * Day 0 is Monday 4 January 2027, so day(7) opens the next ISO week.
 */
const day = (days: number) => addDays('2027-01-04T00:00:00.000Z', days);
/**
 * Counts hours from midnight UTC on day 0: goTo(26) is 02:00 on 5 January.
 */
const goTo = (hour: number) => vi.setSystemTime(Date.parse(day(0)) + hour * 3_600_000);

let rider: ReturnType<typeof plannedRider>;
let here: TestCalendar;
let adaptation: PlanAdaptationViewModel;

// The member is in Berlin and has just failed a ride.
beforeEach(async () => {
  // Only the date is faked, and it moves on with real time. Were the timers faked too, the delay
  // before a check would not end by itself.
  vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
  goTo(1);
  rider = plannedRider(current.service);
  await rider.savePlan();
  goTo(2);
  await rider.ride(WATTS.fails, Answer.Intensity);
  goTo(4);
  // At 04:00 UTC it is already 4 January in Berlin but still the evening of 3 January in Los
  // Angeles. A "today" taken from the wrong zone would shift the days that the tests expect.
  here = await openCalendar(current.service.apiAddress, { timezone: 'America/Los_Angeles' });
  // A check returns at once when no activity lies within the next 14 days, so the plan has to be
  // on the device first.
  await here.synchronised();
  adaptation = here.device.container.get(PlanAdaptationViewModel);
}, SLOW.timeout);
afterEach(() => void vi.useRealTimers());

const marked = () => here.all().filter(({ needsAdaptation }) => needsAdaptation);
/**
 * Maps each activity's id to its workout, so that two calendars can be compared whatever their
 * order and their other fields.
 */
const workoutsOf = (activities: readonly { id: string; workoutId: number | null }[]) =>
  new Map(activities.map(({ id, workoutId }) => [id, workoutId]));

it('previews every day, marks what would change, and stores it when accepted', SLOW, async () => {
  const timeOff = {
    id: 'away',
    created: day(0),
    date: day(7),
    duration: '7.00:00:00',
    typeId: AnnotationTypes.TimeOff,
  };
  await rider.send('PUT', 'v4/annotations', timeOff);
  await adaptation.checkForAdaptations();
  expect(adaptation.status).toBe(AdaptationsPending);
  const days = adaptation.activityPairsGroupedData;
  // The preview starts on day 1, because the ride has completed the activity of day 0, and it runs
  // on without gaps, rest days included.
  expect(days.map(({ date }) => date.toISOString())).toEqual(days.map((_, index) => day(index + 1)));
  const changed = days.flatMap(({ items }) => items).filter((pair) => pair.toActivity ?? pair.isFromDeleted);
  expect(marked()).toEqual(changed.map(({ fromActivity }) => fromActivity));

  // 12 January lies in the time off from 11 to 17 January, so the adaptation would remove this
  // activity.
  const kept = here.on('01-12');
  adaptation.toggleWorkoutToKeep(kept.id);
  // The offer is not decided yet, so a renewed one must preserve the choice to keep this workout,
  // as long as the workout is still among those to be removed.
  await adaptation.checkForAdaptations(true);
  // The time off fills this ISO week. Without the kept workout nothing of it would remain, so the
  // load afterwards is exactly that workout's, while the load before also counts the removed ones.
  const { before, after } = weekLoads(days, kept.date, adaptation.deletedWorkoutsToKeep);
  expect([before.tss > kept.tss, after.tss]).toEqual([true, kept.tss]);

  expect(await adaptation.acceptAdaptation()).toBe(true);
  expect([adaptation.status, marked(), here.on('01-12')]).toEqual([NoCheckRequired, [], kept]);
  expect(workoutsOf(here.all())).toEqual(workoutsOf(rider.calendar()));
  // `days` still holds the first preview, so this compares what the rider was shown with what was
  // stored.
  expect(here.on('01-05').workoutId).toBe(days[0]!.items[0]!.toActivity!.workoutId);
});

it("after a restart, today's ride is not listed as still to do", SLOW, async () => {
  goTo(26);
  await rider.ride(WATTS.fails, Answer.Intensity, { WorkoutId: rider.calendar()[0]!.workoutId });
  goTo(28);
  await here.synchronised();
  const { device } = await calendarOf(await restart(here.device));
  const restarted = device.container.get(PlanAdaptationViewModel);
  // The launch has not loaded the rides yet.
  const rides = device.container.get(IWorkoutRecordServiceType);
  vi.spyOn(rides, 'reload').mockResolvedValue();
  // With the cache emptied and its reload disabled, the check itself has to fetch the ride
  // records. Otherwise today's activity would count as open and the preview would begin on day 1
  // instead of day 3.
  rides.unloadService();
  await restarted.checkForAdaptations(true);
  expect(restarted.activityPairsGroupedData[0]?.date.toISOString()).toBe(day(3));
});

it('a skipped adaptation changes nothing, and is not offered again', SLOW, async () => {
  const before = workoutsOf(here.all());
  await adaptation.checkForAdaptations();
  await adaptation.dismissAdaptation();
  expect([adaptation.status, marked()]).toEqual([NoCheckRequired, []]);
  await here.synchronised();
  // The dismissal has noted the check as done, so without force this call would stop before it
  // asks. The result must come from the web service, which has learnt of the dismissal.
  await adaptation.checkForAdaptations(true);
  expect([adaptation.status, workoutsOf(here.all())]).toEqual([NoAdaptations, before]);

  here.device.network.setConnected(false);
  // "No adaptations" may be outdated after a while offline, so the loss of the connection alone
  // withdraws it, without another check.
  await when(() => adaptation.status === NoCheckRequired);
});

it(
  'time off that the plan is fitted to meanwhile renews the offer, so that it can still be accepted',
  SLOW,
  async () => {
    await adaptation.checkForAdaptations();
    const away = { id: 'away', created: day(0), date: day(7), duration: '7.00:00:00', typeId: AnnotationTypes.TimeOff };
    await rider.send('PUT', 'v4/annotations', away);
    // Saved activities and annotations both renew the offer. Each renewal drops the check before
    // it, so an answer to an earlier question cannot replace a later one.
    await here.device.container.get(TimeOffAdaptation).followEdit(new Annotation({ id: away.id }), 'adapt');
    await when(() => adaptation.status === AdaptationsPending);
    expect(await adaptation.acceptAdaptation()).toBe(true);
  },
);

it('time off during which the rider wants to train on is not offered for adaptation again', SLOW, async () => {
  const away = { id: 'away', created: day(0), date: day(7), duration: '7.00:00:00', typeId: AnnotationTypes.TimeOff };
  await rider.send('PUT', 'v4/annotations', away);
  const { container } = here.device;
  // Asks the web service anew at each call, and bypasses the view model with its delay and its
  // stored offer.
  const removed = async () =>
    (await container.get(PlanAdaptationService).adaptStatus()).deletedPlannedActivitiesRampTestDays;
  expect(await removed()).not.toEqual([]);
  await container.get(TimeOffAdaptation).decline(new Annotation({ id: away.id }));
  expect(await removed()).toEqual([]);
});

it('an adaptation can be looked at, made without an offer, and looked up', SLOW, async () => {
  const service = here.device.container.get(PlanAdaptationService);
  const customPlanId = here.all().find((activity) => activity.customPlanId)!.customPlanId!;
  const status = await service.adaptStatus();
  expect(status).toMatchObject({ adaptationType: AdaptationType.RebuildPlan, annotations: [], skippedWorkoutCount: 0 });
  expect(status.energySystems.length).toBeGreaterThan(0);
  const { activities } = await service.adaptOverview(customPlanId);
  expect(activities.length).toBeGreaterThan(0);
  // Looking at the status and the overview must not store anything, so the history is still empty
  // here.
  expect(await service.getHistory()).toEqual([]);

  await service.adaptMissedWorkoutsAndVacation(customPlanId, 'all');
  const [accepted, ...others] = await service.getCustomPlanAdaptations(customPlanId);
  // One acceptance makes one entry, with as many changes as the overview announced. A second entry
  // would mean that the plan was adapted twice.
  expect([accepted?.Changes.length, others]).toEqual([activities.length, []]);
  const { id, workoutId } = activities[0]!;
  const [change] = (await service.getPlannedActivityAdaptations(customPlanId, id))[0]!.Changes;
  expect([change!.PlannedActivityId, change!.To?.WorkoutId]).toEqual([id, workoutId]);
  expect(change!.From?.WorkoutId).not.toBe(workoutId);
});

it('a workout that is deleted meanwhile renews the offer too', SLOW, async () => {
  await adaptation.checkForAdaptations();
  const { id } = marked()[0]!;
  // The row is also taken out of the web service's own table, so that both sides hold the same
  // calendar when the new offer is made.
  plannedActivitiesOf({ data: current.service.data, memberId: robin.member.Id }).delete(id);
  await here.device.container.get(IPlannedActivityServiceType).deleteByIdBatch([id]);
  await when(() => adaptation.status === AdaptationsPending);
  expect(await adaptation.acceptAdaptation()).toBe(true);
});

it('an offer that is skipped on another device is withdrawn', SLOW, async () => {
  await adaptation.checkForAdaptations();
  await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(0) });
  await here.synchronised();
  // The synchronised setting makes the view model ask again instead of just clearing the offer.
  // That is why it ends with "no adaptations" and not with "no check required".
  await when(() => adaptation.status === NoAdaptations);
});

it(
  'an offer goes when adaptations are switched off, also while it is on its way, and comes back with them',
  SLOW,
  async () => {
    const { settings } = here.device;
    const adapt = (isOn: boolean) => settings.addOrUpdate(MemberSettingKey.ShowAdaptPlan, isOn);
    await adaptation.checkForAdaptations();
    await adapt(false);
    // The reaction to the setting clears the offer and its marks at once, and leaves a check owed.
    expect([adaptation.status, marked()]).toEqual([NoCheckRequired, []]);
    await adapt(true);
    // Nobody calls for a check here. The owed one starts by itself when the synchronisation has
    // stopped, so that the web service knows the setting before it is asked.
    await when(() => adaptation.status === AdaptationsPending);

    const check = adaptation.checkForAdaptations(true);
    await adapt(false);
    // The check is still in its delay when the setting changes. Clearing the status drops it, so
    // it must finish without bringing back an offer or marks.
    await check;
    expect([adaptation.status, marked()]).toEqual([NoCheckRequired, []]);
  },
);

it.each(['day colours are switched off', 'the training approach changes'])(
  'a rest day that is offered is replaced once, so that the offer can be accepted, when %s',
  async (change) => {
    const { container, settings, client } = here.device;
    const colors = container.get(DaylampService);
    // A heavy ride outside the plan tires the rider enough that the offer turns the next activity
    // into a rest day.
    await rider.ride(WATTS.passes, undefined, { Tss: 400, WorkoutId: null });
    await here.synchronised();
    // The colours must be known before the offer is made, because a colour that was unknown and
    // then arrives does not count as changed.
    await colors.refresh();
    await adaptation.checkForAdaptations(true);
    // Reads the preview at each call, since a renewed offer replaces the whole array.
    const offered = () => adaptation.activityPairsGroupedData[0]!.items[0]!.toActivity?.type;
    expect(offered()).toBe(ActivityType.Rest);

    const asked: unknown[] = [];
    // Counts the status requests from here on. A check that is dropped during its delay sends
    // none, so several changes in quick succession still lead to one request.
    client.addRequestSniffer(({ url }) => url === STATUS && asked.push(url));
    if (change.includes('off')) await settings.addOrUpdate(MemberSettingKey.isDlEnabled, false);
    else await colors.updateMemberConfig(ColorThresholdSetting.VeryHigh);
    await colors.refresh();
    await when(() => adaptation.status === AdaptationsPending);
    // `asked` is compared after the acceptance. A refused acceptance would start another check, so
    // a single request also shows that the first renewed offer was good enough.
    expect([offered(), await adaptation.acceptAdaptation(), asked]).toEqual([ActivityType.Cycling, true, [STATUS]]);
  },
  SLOW.timeout,
);

it('an FTP that is changed meanwhile renews the offer too', SLOW, async () => {
  await adaptation.checkForAdaptations();
  await rider.send('PUT', 'v4/members', { Ftp: 300, FtpUpdated: new Date().toISOString() });
  await here.synchronised();
  await when(() => adaptation.status === AdaptationsPending);
  // An outdated offer has the same status as a new one, so it is the acceptance that proves the
  // renewal.
  expect(await adaptation.acceptAdaptation()).toBe(true);
});

it('"Sick" renews the offer, so that what the rider sees and accepts spares the coming days', SLOW, async () => {
  await adaptation.checkForAdaptations();
  const id = crypto.randomUUID();
  await rider.ride(WATTS.fails, undefined, { Id: id });
  await here.synchronised();
  await when(() => adaptation.status === AdaptationsPending);
  // Every offer builds a new array. Holding on to this one lets the wait below tell the renewed
  // offer from the present one, as both have the same status.
  const offered = adaptation.activityPairsGroupedData;

  const [sick] = (await here.device.container.get(SurveyOptionService).fetchSurveyOptions(id)).filter(
    ({ kind }) => kind === Answer.Sick,
  );
  // The ride alone has already renewed the offer once. Saving the answer about it must do so
  // again, because the answer changes what the coming days should hold.
  await here.device.container.get(ISurveyResponseServiceType).saveSurveyResponse(id, sick!);
  await when(() => adaptation.status === AdaptationsPending && adaptation.activityPairsGroupedData !== offered);
  expect(await adaptation.acceptAdaptation()).toBe(true);
});

it('an offer that has waited overnight can be accepted', SLOW, async () => {
  await adaptation.checkForAdaptations();
  // Hour 54 is 06:00 UTC on 6 January. The day of the offer is no longer today, so even a check
  // without force asks again. On the same day it would return at once and leave the old offer.
  goTo(24 + 30);
  await adaptation.checkForAdaptations();
  expect(await adaptation.acceptAdaptation()).toBe(true);
});

it('an activity that is both changed and deleted stays, and time off covers whole days', SLOW, async () => {
  const { container } = here.device;
  const changed = here.all()[0]!;
  const away = new Annotation({ memberId: robin.member.Id, duration: durationOf(36 * 3_600_000) });
  vi.spyOn(container.get(CustomPlanEndpoint), 'adaptVacation').mockResolvedValue({
    Activities: { AddedOrModified: [{ ...toActivityModel(changed), Name: 'Changed' }], Deleted: [changed.id] },
    Annotations: { AddedOrModified: [toAnnotationModel(away)], Deleted: [] },
  });
  await container.get(PlanAdaptationService).adaptVacation(away.id);
  expect(here.all()[0]).toMatchObject({ id: changed.id, name: 'Changed' });
  // 36 hours contain one whole day, so 24 hours are stored.
  expect(here.annotations.entities.get(away.id)?.duration.asHours()).toBe(24);
});

it.each(['is offline', 'waits for a ride'])('shows nothing while it %s, and asks afterwards', SLOW, async (reason) => {
  const { settings, network, container } = here.device;
  const rideStatus = container.get(WorkoutRecordStatusService);
  // Marks a check as due without uploading the setting, so the call below needs no force.
  await settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, true, { sync: false });
  if (reason === 'is offline') network.setConnected(false);
  else void rideStatus.getWorkoutRecordStatus('not-uploaded', true);
  await adaptation.checkForAdaptations();
  // The setting must stay true, because it is cleared only after the web service has really been
  // asked.
  expect([adaptation.status, settings.value(MemberSettingKey.NeedsAdaptation)]).toEqual([NoCheckRequired, true]);

  // Both obstacles are removed whichever one the case has set up; for the other one the call
  // changes nothing. The owed check then starts without being called.
  network.setConnected(true);
  rideStatus.cancelPolling();
  await when(() => adaptation.status === AdaptationsPending);
});

it('recovers from a failed check and from a failed acceptance', SLOW, async () => {
  const { faults } = current.service;
  faults.set(STATUS, { status: 500, times: 1 });
  await adaptation.checkForAdaptations();
  expect(adaptation.status).toBe(NoCheckRequired);
  // The failed check did not note itself as done, so it is still due and asks again without force.
  await adaptation.checkForAdaptations();

  // The plan's id is read from a marked activity now, because the acceptance takes the marks away
  // even when it fails.
  faults.set(`v1/customplans/${marked()[0]!.customPlanId}/adapt`, { status: 500, times: 1 });
  expect(await adaptation.acceptAdaptation()).toBe(false);
  // A failed acceptance starts a new check before it resolves, so the status is already
  // "checking". The failure stays visible until that check has its answer.
  expect([adaptation.adaptationFailed, adaptation.status, marked()]).toEqual([true, Checking, []]);
  await when(() => adaptation.status === AdaptationsPending);
  expect([adaptation.adaptationFailed, await adaptation.acceptAdaptation()]).toEqual([false, true]);
});

it('an acceptance whose answer was lost shows the adapted calendar', SLOW, async () => {
  await adaptation.checkForAdaptations();
  failAt(current.service, here.device, 1, 'loses one answer');
  // The web service has carried out the adaptation and only its answer is missing, so the rider
  // must not be told that it failed.
  expect([await adaptation.acceptAdaptation(), adaptation.adaptationFailed]).toEqual([true, false]);
  expect(workoutsOf(here.all())).toEqual(workoutsOf(rider.calendar()));
});

it.each([
  ['skipped', false],
  ['accepted', true],
])(
  'an offer that another device has just %s is not accepted twice, and the rider learns what is true',
  async (decision, isAdapted) => {
    await adaptation.checkForAdaptations();
    const { customPlanId } = marked()[0]!;
    // The decision goes straight to the web service and is not synchronised, so this device still
    // holds the outdated offer when it accepts.
    if (decision === 'skipped') await rider.send('PUT', 'v1/membersettings', { id: 'DismissAdaptPlan', value: day(0) });
    else await rider.send('PUT', `v1/customplans/${customPlanId}/adapt`, {});
    // An adaptation that is already in place counts as accepted, whereas a skipped one counts as
    // failed.
    expect([await adaptation.acceptAdaptation(), adaptation.adaptationFailed]).toEqual([isAdapted, !isAdapted]);
    expect(workoutsOf(here.all())).toEqual(workoutsOf(rider.calendar()));
  },
  SLOW.timeout,
);

it(
  'time off that is deleted counts as deleted although the answer was lost, and its days are trained again',
  SLOW,
  async () => {
    const away = { id: 'away', created: day(0), date: day(7), duration: '7.00:00:00', typeId: AnnotationTypes.TimeOff };
    await rider.send('PUT', 'v4/annotations', away);
    const timeOff = new Annotation({ id: away.id });
    const timeOffAdaptation = here.device.container.get(TimeOffAdaptation);
    await timeOffAdaptation.followEdit(timeOff, 'adapt');
    const before = workoutsOf(here.all());
    failAt(current.service, here.device, 1, 'loses one answer');
    expect(await timeOffAdaptation.revertDeleted(timeOff)).toBe(true);
    // The activities may arrive after `revertDeleted` has resolved, so the comparison is repeated
    // for up to 20 seconds.
    await vi.waitFor(() => expect(workoutsOf(here.all())).toEqual(workoutsOf(rider.calendar())), 20_000);
    // Guards against a pass in which neither calendar has changed at all.
    expect(workoutsOf(here.all())).not.toEqual(before);
  },
);

it(
  'a plan follows time off although the answer was lost, and the rider can try again after a refusal',
  SLOW,
  async () => {
    const away = { id: 'away', created: day(0), date: day(7), duration: '7.00:00:00', typeId: AnnotationTypes.TimeOff };
    await rider.send('PUT', 'v4/annotations', away);
    const { container, notices } = here.device;
    const timeOff = new Annotation({ id: away.id, title: 'In the Alps' });
    const follow = () => container.get(TimeOffAdaptation).followEdit(timeOff, 'adapt');
    const before = workoutsOf(here.all());
    failAt(current.service, here.device, 1, 'loses one answer');
    expect(await follow()).toBe(true);
    expect(workoutsOf(here.all())).toEqual(workoutsOf(rider.calendar()));
    expect(workoutsOf(here.all())).not.toEqual(before);

    // Two refusals are set up, one for the next attempt and one for the retry from its notice.
    current.service.faults.set('PUT v1/customplans/adapt/vacation/away', { status: 500, times: 2 });
    expect(await follow()).toBe(false);
    // Takes the notice out of the list, so that the single notice awaited below can only come from
    // the retry.
    const [notice] = notices.splice(0);
    expect(notice?.message).toContain('In the Alps');
    notice?.onRetry?.();
    await vi.waitFor(() => expect(notices).toHaveLength(1));
  },
);

it(
  'time off that two plans heed gives its days back although one of the plans was deleted meanwhile',
  SLOW,
  async () => {
    const { container } = here.device;
    const groups = new Set(here.all().map(({ plannedActivityGroupId }) => plannedActivityGroupId));
    await rider.savePlan({ useOpeners: true });
    await here.synchronised();
    // Recognises the second plan by groups that did not exist before it was saved.
    const ofLaterPlan = () => here.all().filter(({ plannedActivityGroupId: group }) => !groups.has(group));
    const before = workoutsOf(ofLaterPlan());
    const away = { id: 'away', created: day(0), date: day(7), duration: '7.00:00:00', typeId: AnnotationTypes.TimeOff };
    await rider.send('PUT', 'v4/annotations', away);
    // Reads the annotation afresh at each call, because following the time off can change the
    // group that is stored with it.
    const timeOff = () => here.annotations.entities.get(away.id)!;
    // Within this test the name stands for the time-off service and hides the view model of the
    // same name.
    const adaptation = container.get(TimeOffAdaptation);
    await adaptation.followEdit(new Annotation({ id: away.id }), 'adapt');

    await container.get(CalendarSchedulingService).deletePlannedGroupActivity(timeOff().plannedActivityGroupId);
    expect(adaptation.isWorthAsking(timeOff(), 'revert')).toBe(true);
    await adaptation.revertDeleted(timeOff());
    // The deleted plan must not keep the surviving one from getting back the workouts it had
    // before the time off.
    expect(workoutsOf(ofLaterPlan())).toEqual(before);
  },
);
