/*
 * Drives the view model through whole workflows against a test service and a device with a
 * calendar, without mounting a page. The tests therefore make the calls that the pages would make,
 * such as going from "detecting" to "reveal". A request comes from the orchestrator, either for a
 * planned test or after a ride, and is handed to the view model. The results are then read in
 * three places: the current step, the device's calendar and member, and the service's own record,
 * which is polled because it may lag behind.
 */
import { FitnessThresholdSource as Source } from '@app/core/enumerations';
import { PostWorkoutFtpDetectionAvailableReason as Reason } from '@app/core/training/ftpDetection';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { failAt, openCalendar } from '@testing/calendars';
import { planRampTest, trainForDetection } from '@testing/detections';
import { plannedRider } from '@testing/plannedRider';
import { robin, serviceForEachTest } from '@testing/service';
import { when } from 'mobx';
import { expect, it, vi } from 'vitest';
import { KestrelWorkflowViewModel, type Step } from './KestrelWorkflowViewModel';

vi.setConfig({ testTimeout: 60_000 });

const { current } = serviceForEachTest();
/**
 * The limit for polling is well above the library's default but below the 60 seconds of a test, so
 * a value that does not arrive fails here with the last one seen.
 */
const eventually = <Value>(read: () => Value) => expect.poll(read, { timeout: 30_000 });
const DETECTION = { ftp: 260, projectedLevels: [] };
/**
 * Reads the service's record and not the device's, so a match proves that the FTP was sent.
 */
const onService = () => current.service.accounts.members.get(robin.member.Id);

/**
 * The ramp tests are planned on the service before the device opens its calendar, and the wait for
 * synchronisation ensures that the device knows both when the workflow starts.
 */
async function setUp() {
  await trainForDetection(current.service);
  planRampTest(current.service, 'first', 2);
  planRampTest(current.service, 'later', 30, { plannedActivityGroupId: 'plan' });
  const calendar = await openCalendar(current.service.apiAddress);
  await calendar.synchronised();
  const { container } = calendar.device;
  const orchestrator = container.get(KestrelWorkflowOrchestrator);
  const workflow = container.build(KestrelWorkflowViewModel);
  const onQuit = vi.fn();
  return {
    ...calendar,
    orchestrator,
    workflow,
    onQuit,
    // Selects by name, so a test that has been replaced drops out of the list.
    tests: () =>
      calendar
        .all()
        .filter(({ name }) => name === 'Ramp Test')
        .map(({ id }) => id),
    // Does by hand what the modal does in the app: it takes the request that the orchestrator has
    // just set and gives it to the view model.
    startFromTest(): void {
      orchestrator.initKestrelWorkflow(
        'calendar-card',
        { workoutId: RAMP_TEST_ID, name: 'Ramp Test', activityId: 'first' },
        onQuit,
      );
      workflow.init(orchestrator.request!);
    },
    // Resolves at once if the step is already there. It must be awaited before the workflow moves
    // on, since a step that has passed is not seen. The cast gives the caller that step's own
    // fields.
    async reach<Name extends Step['name']>(name: Name) {
      await when(() => workflow.step.name === name);
      return workflow.step as Step & { readonly name: Name };
    },
  };
}

it('detects an FTP, saves it with its source, and replaces the tests', async () => {
  const { workflow, startFromTest, reach, tests, all, onQuit, synchronised } = await setUp();
  startFromTest();
  const { detection } = await reach('detecting');
  workflow.reveal(detection);
  await workflow.accept(detection);
  const accepted = await reach('accepted');
  // Accepting replaces just the test that the workflow started from; the later one waits for the
  // rider's consent in the next step.
  expect(tests()).toEqual(['later']);
  expect(all()[0]!.name).toBe(accepted.workoutName);
  await eventually(onService).toMatchObject({ Ftp: 260, FtpSource: Source.AcceptedAiDetection });

  workflow.goOn(accepted);
  await workflow.replaceTests((await reach('furtherTests')).tests);
  workflow.close();
  expect(onQuit).toHaveBeenCalledOnce();
  await synchronised();
  expect(tests()).toEqual([]);
});

it('changes nothing when the rider keeps the FTP, and does not ask again at once', async () => {
  const { workflow, startFromTest, reach, tests, onQuit, device } = await setUp();
  startFromTest();
  // Unlike accepting, keeping is not tied to the "reveal" step, so it can be called straight from
  // here.
  workflow.keep((await reach('detecting')).detection);
  expect(onQuit).toHaveBeenCalledOnce();
  // The refusal is sent without being awaited, so a first check may overtake it. The check is
  // repeated until the service turns the rider down.
  await eventually(async () => (await workflow.check(), workflow.step)).toMatchObject({ details: { reason: 4 } });
  expect([device.members.current?.ftp, tests()]).toEqual([245, ['first', 'later']]);
});

// The two forced reasons skip the "detecting" page and begin at "reveal".
it.each([
  [Reason.ItWasTime, 'detecting', Source.AcceptedAutoAiDetection],
  [Reason.MaxedOutRungmarks, 'detecting', Source.AcceptedEarlyAiDetection],
  [Reason.UnexpectedWorkoutFailure, 'reveal', Source.FailedWorkoutDecrease],
  [Reason.SpecialtyPhaseMaxedOutRungmarks, 'reveal', Source.SpecialtyIncrease],
])('after a ride, reason %i begins at "%s" and is saved with source %i', async (reason, first, FtpSource) => {
  const { workflow, orchestrator, onQuit } = await setUp();
  orchestrator.initPostWorkoutKestrelWorkflow({ reason, detection: DETECTION }, [], onQuit);
  workflow.init(orchestrator.request!);
  // A detection found after a ride needs no request, so the first step is set by the time init
  // returns and no wait is needed.
  expect(workflow.step.name).toBe(first);
  workflow.reveal(DETECTION);
  await workflow.accept(DETECTION);
  await eventually(onService).toMatchObject({ Ftp: 260, FtpSource });
});

it('offers a retry when the check fails', async () => {
  const { startFromTest, reach } = await setUp();
  // One failure is enough: the retry sends the request again and gets a real answer.
  current.service.faults.set('v1/kestrel/detection', { status: 500, times: 1 });
  startFromTest();
  (await reach('failed')).retry();
  expect((await reach('detecting')).detection.ftp).toBe(260);
});

// The cases cut off everything, the answer, or the replacement of the test. The outcome is the
// same, because the FTP is stored before these requests are made.
it.each(['*', 'v1/kestrel/answer', 'PUT v3/plannedactivities'])(
  'keeps the accepted FTP and the test when %s fails',
  async (path) => {
    const { workflow, startFromTest, reach, tests, device } = await setUp();
    startFromTest();
    workflow.reveal((await reach('detecting')).detection);
    // Set only once "detecting" is reached, so that the check itself still succeeds.
    current.service.faults.set(path, path === '*' ? { disconnects: true } : { status: 500 });
    await workflow.accept(DETECTION);
    expect(workflow.step).toEqual({ name: 'accepted', ftp: 260, workoutName: null, further: [] });
    expect([device.members.current?.ftp, tests()]).toEqual([260, ['first', 'later']]);

    current.service.faults.clear();
    device.online.setConnectionAvailable(true);
    // Nobody has retried here. The stored FTP must reach the service by itself, and still with its
    // source.
    await eventually(onService).toMatchObject({ Ftp: 260, FtpSource: Source.AcceptedAiDetection });
  },
);

it('shows on the calendar what switching automatic detection has changed', async () => {
  const { orchestrator, tests, device } = await setUp();
  await plannedRider(current.service).savePlan();
  await orchestrator.disableAutoKestrel();
  await eventually(() => tests().length).toBeGreaterThan(2);
  const returnToService = failAt(current.service, device, 1, 'loses its answer');
  // The call is reported as failed, yet the calendar must afterwards be back to the two tests from
  // the set-up.
  await expect(orchestrator.enableAutoKestrel()).rejects.toThrow();
  await returnToService();
  await eventually(tests).toEqual(['first', 'later']);
});
