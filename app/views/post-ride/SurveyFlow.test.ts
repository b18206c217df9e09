/*
 * Plays whole rides on a test device against a test service and checks what the survey afterwards
 * shows, stores and sends, and where it leads. A test calls ride, which logs in, synchronises,
 * opens the player and builds a SurveyFlow on it; then it rides to the end, picks answers and
 * submits. The clock moves through pass, so waits go through soon, where it hardly advances, or
 * through afterPatience, which moves it half a second per attempt until hanging requests expire.
 */
import { ProgressionId, SurveyOptionKind as Kind, SurveyWorkoutType } from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { SurveyOptionRepository, SurveyResponseRepository } from '@app/data/repositories/plainRepositories';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { ISurveyOptionServiceType } from '@app/domain/surveys/SurveyOptionService';
import { SyncState } from '@app/domain/sync/ISyncService';
import type { Fault } from '@service/server/Faults';
import { pass, prepareToRide } from '@testing/controlledRides';
import { openPlayer } from '@testing/playerScreen';
import { setReadings, storedRide } from '@testing/rides';
import { robin, serviceForEachTest } from '@testing/service';
import { SHORT_WORKOUT, shortenWorkout } from '@testing/shortWorkout';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { SurveyFlow, SurveyFlowServices } from './SurveyFlow';

const { current, read } = serviceForEachTest();
beforeAll(shortenWorkout);
// Must exceed the 60 seconds that a single afterPatience may wait, or the test would end before
// its check could report.
vi.setConfig({ testTimeout: 90_000 });

/** The fake clock hardly advances, so that a request that is only slow does not time out. */
const soon = (check: () => unknown) => vi.waitFor(check, { timeout: 15_000, interval: 10 });
/** For checks that hold only after a hanging request has timed out. */
const afterPatience = (check: () => void) => vi.waitFor(() => pass(0.5).then(check), { timeout: 60_000, interval: 10 });

/** The effort asks for 220 W. The ride stops one second short of its end. */
async function ride({ watts = 220, until = SHORT_WORKOUT.seconds - 1 } = {}) {
  const device = await openTestDevice(current.service.apiAddress, await newTestDisk({ workouts: true }));
  await device.login.login('robin', robin.password);
  await device.sync.syncFull();
  // The synchronisation after a ride would outlast the test.
  onTestFinished(async () => {
    // Cutting the connection first keeps the cancelled synchronisation from reaching the service
    // again while the test waits for it to stop.
    device.network.setConnected(false);
    device.sync.cancel('The test has ended');
    await soon(() => expect(device.sync.state).toBe(SyncState.Stopped));
  });
  await prepareToRide(device);
  const player = await openPlayer(device, { id: SHORT_WORKOUT.id });
  setReadings(device, { instantaneousPower: watts, cadence: 90 });
  const { ending } = player.viewModel;
  const survey = ending.surveyViewModel;
  const flow = new SurveyFlow(ending, survey, device.container.build(SurveyFlowServices));
  onTestFinished(() => flow.dispose());
  // The list is read anew for each press, because one answer can open further options, as
  // DidNotPass does before Sleep. The kind must be listed at that moment.
  const pick = (kind: Kind) => survey.press(survey.listedOptions.find((option) => option.kind === kind)!);
  const rideToSurvey = async () => {
    await player.rideTo(until);
    // A ride that stops early has to be quit and saved through the prompt. Otherwise the ride
    // stands one second before its end, and two more seconds carry it over.
    if (until < SHORT_WORKOUT.seconds - 1) {
      ending.quitWorkout();
      player.prompts.press('Save & Close');
    } else await pass(2);
    await soon(() => expect(survey.surveySection).toBe('survey'));
  };
  return { ...player, device, survey, flow, pick, rideToSurvey };
}

const levelOnService = async () => (await read(`v1/cyclingrungmarks?ids=${ProgressionId.VO2Max}`))[0].rungmark;
const answersOnService = (id: string | null) => read(`v1/surveyresponses?ids=${id}`);

// Each row holds a name, the effort, the options to press, the expected survey type and the level
// afterwards. The rider starts at level 1, so a pass rated Hard ends at 3 with an increase of 2,
// while a denied or failed one stays at 1 with an increase of 0.
test.each([
  ['passes', {}, [Kind.Hard], SurveyWorkoutType.ThresholdPass, 3],
  ['passes all out', {}, [Kind.AllOut], SurveyWorkoutType.ThresholdPass, 2],
  ['denies a pass', {}, [Kind.DidNotPass, Kind.Sleep], SurveyWorkoutType.ThresholdPass, 1],
  ['fails', { watts: 170 }, [Kind.Intensity], SurveyWorkoutType.ThresholdTooIntense, 1],
  ['stops early', { until: 40 }, [Kind.Time], SurveyWorkoutType.ThresholdCutShort, 1],
])('a rider who %s is shown the level that the service then keeps', async (_, effort, answers, type, level) => {
  const { device, survey, flow, pick, rideToSurvey, wentTo } = await ride(effort);
  const eliciting: boolean[] = [];
  // Subscribed before the survey opens, so that the list catches both messages: true when the
  // questions appear and false once they are answered.
  device.bus.subscribe(MessageTypes.ElicitingUserInput, ({ value }) => void eliciting.push(value));
  await rideToSurvey();
  expect(survey.surveyWorkoutType).toBe(type);
  expect(device.logs.join()).toContain(`Preparing Survey modal data: surveyWorkoutType: ${type}, calculated from`);

  answers.forEach(pick);
  await flow.submit();
  expect(flow.info?.celebrationData).toMatchObject({ mainProgressionFinal: level, mainProgressionIncrease: level - 1 });
  // The level shown was projected on the device. Reading it back from the service proves that both
  // sides agree.
  expect(await levelOnService()).toBe(level);
  expect(eliciting).toEqual([true, false]);
  // Far longer than the eight seconds after which a survey without a result closes. A known result
  // must have stopped that timer, so that the rider leaves only by closing.
  await pass(20);
  expect(wentTo).not.toHaveBeenCalled();
  flow.close();
  expect(wentTo).toHaveBeenCalledWith('calendar', { hasInvalidBiometrics: false });
});

test('the gain is shown although the synchronisation has already brought it', async () => {
  const { device, flow, pick, rideToSurvey } = await ride();
  await rideToSurvey();
  const levels = device.container.get(CyclingRungmarkService);
  void device.sync.syncRungmarks();
  await levels.load();
  // Makes sure that the device already holds the raised level before the answer is given; without
  // this the test could pass without meeting its case.
  await afterPatience(() => expect(levels.levelIn(ProgressionId.VO2Max)).toBe(3));
  pick(Kind.Hard);
  await flow.submit();
  // Still counted from level 1, where the rider stood before the ride. Measured from the
  // synchronised level 3, the gain would be 0.
  expect(flow.info?.celebrationData.mainProgressionIncrease).toBe(2);
});

test('a classification that comes only at the last attempt still chooses the survey', async () => {
  const { survey, rideToSurvey } = await ride({ watts: 170, until: 90 });
  const { faults } = current.service;
  // The cool-down and the first question after the ride send it once each.
  faults.set('POST v1/classifications', { status: 400, times: 2 });
  await rideToSurvey();
  // The same type as for a full ride at 170 W, which shows that the third attempt delivered the
  // classification.
  expect(survey.surveyWorkoutType).toBe(SurveyWorkoutType.ThresholdTooIntense);
});

const FAULTS: [string, Fault][] = [
  ['fails', { status: 500 }],
  ['hangs', { hangs: true }],
];

// Three paths with two faults each make six tests. The path * covers every request.
test.each(
  ['*', 'POST v1/classifications', 'v1/surveyoptions'].flatMap((path) =>
    FAULTS.map(([name, fault]) => ({ path, name, fault })),
  ),
)('when $path $name, the ride is stored and leads to the calendar without a survey', async ({ path, fault }) => {
  const { device, survey, rideTo, wentTo, ride: controller } = await ride();
  const options = await device.container.get(SurveyOptionRepository).all();
  // The first synchronisation has stored the survey options on the device. With them deleted, the
  // survey depends on the service that is about to fail.
  await device.container.get(ISurveyOptionServiceType).deleteByIdBatch(options.map(({ id }) => id));
  current.service.faults.set(path, fault);
  await rideTo(SHORT_WORKOUT.seconds - 1);
  // The second argument is undefined because the player leaves by itself here; closing a
  // SurveyFlow would pass an object with hasInvalidBiometrics.
  await afterPatience(() => expect(wentTo).toHaveBeenCalledWith('calendar', undefined));
  expect(survey.surveySection).toBeNull();
  expect((await storedRide(device, controller.rideGuid!)).record?.isStable).toBe(true);
});

test.each(
  ['PUT v4/workoutrecords', 'v1/kestrel/post-workout-detection', 'v1/cyclingrungmarks'].flatMap((path) =>
    FAULTS.map(([name, fault]) => ({ path, name, fault })),
  ),
)('when $path $name, the rider still answers, sees the gain and reaches the calendar', async ({ path, fault }) => {
  const { device, survey, flow, pick, rideTo, wentTo, ride: controller } = await ride();
  // Records the requests that the service receives, for the last check of this test.
  const requests = vi.spyOn(current.service.faults, 'take');
  current.service.faults.set(path, fault);
  await rideTo(SHORT_WORKOUT.seconds - 1);
  await afterPatience(() => expect(survey.surveySection).toBe('survey'));
  pick(Kind.Hard);
  // Not awaited: a hanging request ends only when the clock moves, and it moves inside the
  // afterPatience below.
  void flow.submit();
  await afterPatience(() => expect(flow.info?.celebrationData.mainProgressionFinal).toBe(3));
  flow.close();
  expect(wentTo).toHaveBeenCalledExactlyOnceWith('calendar', { hasInvalidBiometrics: false });
  expect((await storedRide(device, controller.rideGuid!)).record?.isStable).toBe(true);
  // Proves that the faulty path was really requested. Without this the test would also pass if the
  // app never called it.
  await afterPatience(() => expect(requests.mock.calls.map((call) => call.join(' ')).join()).toContain(path));
});

// Three cases: the service answers with an error, it hangs, or, with null as the fault, the device
// is offline.
test.each([...FAULTS, ['is out of reach', null] as const])(
  'when the service %s at the answer, the rider sees the result and the answer is sent later, once',
  async (_, fault) => {
    const { device, survey, flow, pick, rideToSurvey, ride: controller } = await ride();
    await rideToSurvey();
    if (fault) current.service.faults.set('*', fault);
    else device.network.setConnected(false);
    pick(Kind.DidNotPass);
    pick(Kind.Other);
    survey.setTempOtherText('The fan broke');
    void flow.submit();
    await afterPatience(() => expect(flow.info).not.toBeNull());
    // The answer is kept on the device and marked as unsent, which is what lets a later
    // synchronisation pick it up.
    expect(await device.container.get(SurveyResponseRepository).all()).toMatchObject([{ isSynchronized: false }]);

    current.service.faults.clear();
    // Nothing has arrived so far, so the answer found further down can only come from the
    // synchronisations below.
    expect(await answersOnService(controller.rideGuid)).toEqual([]);
    const requests = vi.spyOn(current.service.faults, 'take');
    device.network.setConnected(true);
    const synchronise = async () => {
      let hasRun = false;
      await afterPatience(() => expect(device.online.isOnline).toBe(true));
      // Left running, since the wait below has to move the clock for it. The promise tells whether
      // the synchronisation was really executed, and one that was not would fail the test.
      void device.sync.syncSurveyResponses().then((executed) => (hasRun = executed));
      await afterPatience(() => expect(hasRun).toBe(true));
    };
    await synchronise();
    // The second run has nothing left to send, so the count of PUT requests below must stay at
    // one.
    await synchronise();
    expect(await answersOnService(controller.rideGuid)).toMatchObject([{ text: 'The fan broke' }]);
    expect(requests.mock.calls.filter((call) => call.join(' ') === 'PUT v1/surveyresponses')).toHaveLength(1);
    // The rider denied the pass, so the late answer must leave the level where it was.
    expect(await levelOnService()).toBe(1);
  },
);

test('an answer that the disk refuses can be given again, without the words typed under another option', async () => {
  const { device, survey, flow, pick, rideToSurvey, ride: controller } = await ride({ watts: 170 });
  await rideToSurvey();
  // Only the first save fails; the second attempt below reaches the real repository.
  vi.spyOn(device.container.get(SurveyResponseRepository), 'save').mockRejectedValueOnce(new Error('disk full'));
  pick(Kind.Other);
  survey.setTempOtherText('Too hot');
  await flow.submit();
  // The rider is back at the questions and the failure is flagged, instead of being led on with a
  // lost answer.
  expect([survey.surveySection, flow.hasSaveFailed]).toEqual(['survey', true]);

  survey.handleBackPress();
  pick(Kind.Sleep);
  await flow.submit();
  // The words "Too hot" belonged to Other and must not travel with Sleep.
  expect(await answersOnService(controller.rideGuid)).toMatchObject([{ text: null }]);
});

test('an answer without a result leads on after eight seconds', async () => {
  const { device, flow, pick, rideToSurvey, wentTo } = await ride();
  await rideToSurvey();
  // The levels are loaded before a result can be worked out, so this failure leaves info null. The
  // submit still resolves, and only the timer can lead the rider on.
  vi.spyOn(device.container.get(CyclingRungmarkService), 'load').mockRejectedValue(new Error('unreadable'));
  pick(Kind.Hard);
  await flow.submit();
  // Seven seconds are too few and the eighth completes the 8000 ms, which pins the limit from both
  // sides.
  await pass(7);
  expect(wentTo).not.toHaveBeenCalled();
  await pass(1);
  expect(wentTo).toHaveBeenCalledOnce();
});

test('a skipped survey is not reported as missed', async () => {
  const { device, flow, rideToSurvey, ride: controller } = await ride();
  await rideToSurvey();
  const missed = async () => (await read('v1/surveyresponses/check'))?.id;
  // The service has to list the ride as missed first, or its absence at the end would prove
  // nothing.
  await soon(async () => expect(await missed()).toBe(controller.rideGuid));
  // The report would wait behind the synchronisations that follow the upload. Between two of them, nothing is cancelled.
  await soon(() => {
    device.sync.cancel('The test goes on');
    expect(device.sync.state).toBe(SyncState.Stopped);
  });
  await flow.skip();
  expect(device.settings.value(MemberSettingKey.DismissSurvey)).toBe(controller.rideGuid);
  await soon(async () => expect(await missed()).toBeUndefined());
});
