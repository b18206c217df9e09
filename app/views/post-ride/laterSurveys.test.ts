/*
 * Runs the survey, the prompt for a missed one and the request for a review on a test device that
 * talks to a test service. Each test first uploads rides to the service and then synchronises a
 * device, so the rides arrive as if they had been recorded elsewhere. Answers go through the same
 * view model that the screens use, and results are read from the device, the service or both.
 * Changes that arrive in the background are awaited with vi.waitFor, since saving returns before
 * they are visible.
 */
import type { BasicModalProps } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { utcNow } from '@app/core/dates/DateTime';
import { ProgressionId, SurveyOptionKind as Kind } from '@app/core/enumerations';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { InAppReviewService } from '@app/domain/reviews/InAppReviewService';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { SurveyViewModel } from '@app/domain/surveys/SurveyViewModel';
import { PendingSurveysType } from '@app/slots/afterRide';
import { robin, sentRide, serviceForEachTest } from '@testing/service';
import { SHORT_WORKOUT } from '@testing/shortWorkout';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { describe, expect, test, vi } from 'vitest';

const { current, call, read } = serviceForEachTest();
// Single waits below may take up to 30 seconds, so the limit for a whole test has to lie well
// above that.
vi.setConfig({ testTimeout: 60_000 });

/**
 * The age of a ride doubles as its id, so a test can name a ride by its hours: 2 gives an id that
 * ends in 000000000002. Two rides of the same age would share an id.
 */
const idOf = (hoursAgo: number) => `00000000-0000-4000-8000-${String(hoursAgo).padStart(12, '0')}`;

/** A device that has synchronised rides that were passed elsewhere, these many hours ago. */
async function withRides(latest: number, ...earlier: number[]) {
  for (const hours of [latest, ...earlier]) {
    // Counted back from now, because the checks under test depend on how recent a ride is.
    const DateTime = utcNow().subtract(hours, 'hours').toISOString();
    await call('PUT', 'v4/workoutrecords', sentRide({ Id: idOf(hours), DateTime, WorkoutId: SHORT_WORKOUT.id }));
  }
  // The device is opened and synchronised only after the uploads; the lookup of the latest ride
  // below relies on that.
  const device = await openTestDevice(current.service.apiAddress, await newTestDisk({ workouts: true }));
  await device.login.login('robin', robin.password);
  await device.sync.syncFull();
  const { container } = device;
  const workoutRecord = (await container.get(IWorkoutRecordServiceType).get(idOf(latest)))!;

  // Each call builds a view model and initialises it from the ride, so a second call shows what
  // was stored and not what the first still holds.
  async function openSurvey() {
    const survey = container.build(SurveyViewModel);
    await survey.init(workoutRecord);
    // The option is looked up at the moment of the press, because the list changes: Other is
    // pressed after DidNotPass has opened the follow-up question.
    const pick = (kind: Kind) => survey.press(survey.listedOptions.find((option) => option.kind === kind)!);
    return { survey, pick };
  }
  /** The prompt that the calendar's check leads to, if any. */
  async function check(): Promise<BasicModalProps | null> {
    const modals = container.get(ModalService);
    // Closes a prompt left by an earlier check, so that isOpen speaks only for this one.
    modals.close();
    await container.get(PendingSurveysType).pendingSurveyCheck();
    return modals.isOpen ? modals.props : null;
  }
  return { device, container, workoutRecord, openSurvey, check };
}

describe("the survey in a ride's details", () => {
  test('changes an answer, which moves the level on the device, and opens with that answer selected', async () => {
    const { container, openSurvey } = await withRides(2);
    const levels = container.get(CyclingRungmarkService);
    await levels.load();
    // The starting point: the uploaded pass has brought the level to 3, and the changed answer
    // below has to take it back to 1.
    expect(levels.levelIn(ProgressionId.VO2Max)).toBe(3);

    const { survey, pick } = await openSurvey();
    pick(Kind.Hard);
    await survey.saveSurveySelection();
    // Once saved, the answer becomes the one that later edits are compared with.
    expect(survey.didSurveyOptionsChange).toBe(false);
    pick(Kind.DidNotPass);
    pick(Kind.Other);
    survey.setTempOtherText('Flat battery');
    await survey.saveSurveySelection();
    await vi.waitFor(() => expect(levels.levelIn(ProgressionId.VO2Max)).toBe(1), { timeout: 30_000 });

    const { survey: again } = await openSurvey();
    expect(again).toMatchObject({ showChildSurvey: true, otherSelected: true, tempOtherText: 'Flat battery' });
    // The response reaches its ride through a lazily loaded link, so this is awaited before the
    // text is edited.
    await vi.waitFor(() => expect(again.surveyResponse?.lazyWorkoutrecord?.id).toBe(again.workoutRecordId));
    again.setTempOtherText('Flat tyre');
    expect(again.didSurveyOptionsChange).toBe(true);
    // Going back leaves the text field but stays in the follow-up question.
    again.handleBackPress();
    expect(again).toMatchObject({ showChildSurvey: true, otherSelected: false });
  });

  test('works offline, and a cancelled edit leaves no words behind', async () => {
    const { device, openSurvey } = await withRides(2);
    device.network.setConnected(false);
    // The device notices the lost connection with a delay; going on earlier could still save
    // online.
    await vi.waitFor(() => expect(device.online.isOnline).toBe(false), { timeout: 30_000 });
    const { survey, pick } = await openSurvey();
    // These words are typed and then cancelled, so the answer saved afterwards must have null as
    // its text.
    survey.setTempOtherText('Never mind');
    survey.cancelSurveySelection();
    pick(Kind.DidNotPass);
    pick(Kind.Other);
    await survey.saveSurveySelection();
    expect(survey.surveyResponse).toMatchObject({ text: null, isSynchronized: false });
  });

  test('offers the same answers offline to a member with early access to the newer surveys', async () => {
    // Set before the device logs in, so that the role is already there when the member's data is
    // fetched.
    current.service.accounts.update(robin.member.Id, { Roles: ['RidegradesV2EarlyAccess'] });
    const { device, openSurvey } = await withRides(2);
    const answersNow = async () => (await openSurvey()).survey.listedOptions.map(({ id }) => id);
    const answers = await answersNow();
    device.network.setConnected(false);
    await vi.waitFor(() => expect(device.online.isOnline).toBe(false), { timeout: 30_000 });
    // Guards the comparison below, which would also hold for two empty lists.
    expect(answers).toHaveLength(5);
    expect(await answersNow()).toEqual(answers);
  });
});

describe('a missed survey', () => {
  test('leads to the details of the ride, and is not offered once it is answered', async () => {
    const { container, workoutRecord, check, openSurvey } = await withRides(2, 30);
    const prompt = await check();
    expect(prompt?.title).toBe('Missed Survey');
    prompt?.onPrimary?.();
    // The ride is still unanswered at this point; it is the open details that hold the prompt
    // back.
    expect(await check(), 'while the details are open').toBeNull();
    // Phones and tablets keep their panels in different places. Joining both lists lets the test
    // find the first open panel in either layout.
    const { mobilePanels, tabletPanels } = container.get(SidePanelService);
    expect([...mobilePanels, ...tabletPanels.primary.stack][0]?.props).toMatchObject({
      missedSurvey: { id: workoutRecord.id, name: SHORT_WORKOUT.name },
    });

    const { survey, pick } = await openSurvey();
    pick(Kind.Easy);
    await survey.saveSurveySelection();
    // Asked of the service itself. The ride from 30 hours ago has no answer either, yet it does
    // not take the place of the answered one.
    expect(await read('v1/surveyresponses/check')).toBeFalsy();
  });

  test('is not offered when the check fails, nor after a skip that the service has not heard of', async () => {
    const { device, workoutRecord, check } = await withRides(2);
    // Fails once only, so the next check gets through and can show the prompt that is then
    // skipped.
    current.service.faults.set('v1/surveyresponses/check', { status: 400, times: 1 });
    expect(await check()).toBeNull();
    // Saving the setting fails on the service, so the skip is known only to the device, and the
    // last check has to respect it from there.
    current.service.faults.set('PUT v1/membersettings', { status: 400 });
    (await check())?.onClose?.();
    await vi.waitFor(() => expect(device.settings.value(MemberSettingKey.DismissSurvey)).toBe(workoutRecord.id));
    expect(await check()).toBeNull();
  });
});

test('a review is requested after five recent rides or a higher FTP, and at most once in 30 days', async () => {
  // Five rides, but the oldest lies 31 days back, so only four count as recent at first.
  const { device, container, workoutRecord } = await withRides(2, 24, 48, 72, 31 * 24);
  const reviews = container.get(InAppReviewService);
  const listener = vi.fn();
  reviews.addReviewListener(listener);
  const rideEnds = () => reviews.report({ type: 'ride-completed', payload: { workoutRecord } });
  // Overwrites the date of the last request, to move the device to either side of the 30-day limit
  // without waiting.
  const lastAsked = (days: number) =>
    device.settings.addOrUpdate(MemberSettingKey.InAppReviewLastRequestDate, utcNow().subtract(days, 'days').toJSON());

  await rideEnds();
  expect(reviews.shouldRequestReview()).toBe(false);
  // Moves the oldest ride to 29 days ago, which makes it the fifth recent one.
  await container.get(IWorkoutRecordServiceType).updateWorkoutRecordProps(idOf(31 * 24), {
    dateTime: utcNow().subtract(29, 'days'),
  });
  await rideEnds();
  await reviews.requestReview();
  expect(listener).toHaveBeenCalledOnce();

  // Thirty days are enough for a new request, but the five rides have already led to one, so a
  // fresh reason is needed. The successful ramp test supplies it.
  await lastAsked(30);
  expect(reviews.shouldRequestReview()).toBe(false);
  await reviews.report({ type: 'ramp-test-successful' });
  expect(reviews.shouldRequestReview()).toBe(true);
  // The reason still stands, but 29 days are too few.
  await lastAsked(29);
  expect(reviews.shouldRequestReview()).toBe(false);
});
