/*
 * Plays rides on a mounted device with simulated readings and passing time, and checks the stage,
 * the texts, the prompts and the stored records. The groups follow a ride from its start through
 * riding to its end, and then the ramp test with its own questions. Each test opens a ride
 * together with the helpers that feed it: one sets power and cadence, others move time on. The
 * steps of a test depend on their order, since each begins in the state that the one before it
 * left.
 */
import { ProgressionId } from '@app/core/enumerations';
import { PlayerMode } from '@app/core/training/playerStage';
import { RAMP_TEST_ID, TWENTY_MINUTE_FTP_TEST_ID } from '@app/core/training/workoutIds';
import { MemberRepository } from '@app/data/repositories/plainRepositories';
import { ridegradeTable } from '@app/data/tables/levelTables';
import { memberTable } from '@app/data/tables/memberTables';
import { DeviceDiscoveryModel } from '@app/devices/discovery/DeviceDiscoveryModel';
import type { Device } from '@app/devices/model/Device';
import { Roles } from '@app/domain/member/Roles';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { setReadings, storedRide, TEST_WORKOUT_ID } from '@testing/rides';
import { storeOn } from '@testing/storedRows';
import { configure, runInAction } from 'mobx';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { RideArgs } from '../rideArguments';
import { IReviewServiceType } from './ControllerServices';

vi.setConfig({ testTimeout: 60_000 });
// MobX then warns about changes to observables outside an action, so a test that alters a model
// directly has to use runInAction.
configure({ enforceActions: 'always' });

const { mount } = ridersForFile();

async function open(args?: Partial<RideArgs>) {
  const report = vi.fn(async () => {});
  const device = await mount({
    // The spy is bound before the ride is opened, so that the reports of this ride reach it.
    configure: (container) => void container.rebind(IReviewServiceType).toConstant({ report }),
  });
  // Zero power also gives zero cadence, because 0 && 90 is 0. Any other power comes with a cadence
  // of 90.
  const pedal = (instantaneousPower: number) =>
    setReadings(device, { instantaneousPower, cadence: instantaneousPower && 90 });
  return { device, report, pedal, navigateAway: vi.fn(), ...(await openRide(device, args)) };
}

describe('starting', () => {
  test("an early-access rider's ride knows its zone at once, also after a restart", async () => {
    const device = await mount();
    const store = storeOn(device);
    const ratings = { id: 1, workoutId: TEST_WORKOUT_ID, progressionId: ProgressionId.Threshold, isPrimary: true };
    await store(ridegradeTable, ratings);
    // The roles are split off so that the same member can be stored once with the extra role and
    // once without it.
    const { roles, ...member } = device.members.loggedInMember.toJS();
    await store(memberTable, { ...member, roles: [...roles, Roles.RidegradesV2EarlyAccess] });
    // Stored rows are seen by later mounts, as the next line relies on, so the original roles are
    // put back even if the test fails.
    onTestFinished(() => store(memberTable, { ...member, roles }));
    const { ride } = await openRide(await mount());
    expect(ride.progressionId).toBe(ProgressionId.Threshold);
  });

  test('a pause cancels the countdown, and only the first start has one', async () => {
    const { ride, pedal, rideTo } = await open();
    pedal(200);
    await pass(2);
    // The countdown begins at 6, so 4 are left after two seconds.
    expect(ride.text?.text).toBe('4');
    ride.pause();
    await pass(10);
    // The pause sets the countdown back to 6 instead of holding it at 4, and it stays there while
    // ten more seconds pass.
    expect([ride.stage, ride.text, ride.countdown.seconds]).toEqual([null, null, 6]);

    ride.play();
    await pass(6);
    expect([ride.stage, ride.text?.text]).toEqual(['Running', 'Workout Started']);
    await rideTo(5);
    expect(ride.text).toBeNull();
    // From here no time passes between the steps: after the first start, pedalling resumes the
    // ride at once, without a countdown.
    pedal(0);
    expect([ride.stage, ride.text?.type]).toEqual(['Paused', 'pause']);
    pedal(200);
    expect(ride.stage).toBe('Running');
  });

  test('without power the rider is warned, and may go to the devices or ride regardless', async () => {
    const { ride, prompts, rideTo } = await open();
    await pass(3);
    // The warning has to take the ride out of minimal mode, and the return from the devices has to
    // bring that mode back.
    ride.layout.toggleMinimalMode(PlayerMode.Minimal);
    ride.play();
    expect(ride.layout.isMinimal).toBe(false);
    prompts.noPowerWarning!.primaryAction();
    expect([ride.layout.navigationTarget, prompts.noPowerWarning]).toEqual(['devices', null]);
    ride.layout.navigateToWorkoutPlayer();
    expect(ride.layout.isMinimal).toBe(true);

    ride.play();
    prompts.noPowerWarning!.secondaryAction();
    await rideTo(10);
    // Without readings the average is null, not 0.
    expect(ride).toMatchObject({
      stage: 'Running',
      layout: { isMinimal: true },
      currentIntervalSummary: { averagePower: null },
    });
  });

  test('every page pauses the ride, and pedalling resumes it only back in the player', async () => {
    const { ride, pedal, rideTo } = await open();
    const { layout } = ride;
    pedal(200);
    await rideTo(3);
    const pages = {
      devices: () => layout.navigateToDevices(),
      devicesQuickActions: () => layout.navigateToSpindown(),
      workoutDetails: () => layout.navigateToWorkoutDetails(),
      settings: () => layout.navigateToSettings(),
      account: () => layout.navigateToAccount(),
    };
    // Each round begins with a running ride, which the last expectation of the round before
    // ensures. Stopping and pedalling again on the page must not resume it; a reading after the
    // return does.
    for (const [page, navigate] of Object.entries(pages)) {
      navigate();
      pedal(0);
      pedal(200);
      expect([layout.navigationTarget, ride.stage]).toEqual([page, 'Paused']);
      layout.navigateToWorkoutPlayer();
      pedal(200);
      expect(ride.stage).toBe('Running');
    }
  });

  test('the debug control skips to the last seconds', async () => {
    const { ride, pedal } = await open();
    ride.debugSeekToEnd();
    // The course ends at 240, so one second is left to ride.
    expect(ride.tickToDisplay).toBe(239);
    pedal(200);
    await pass(10);
    expect(ride.stage).toBe('WorkoutComplete');
  });

  test('a resumed ride has its figures before it goes on', async () => {
    const { device, ride: first, pedal, rideTo } = await open();
    pedal(150);
    await rideTo(70);
    pedal(0);
    first.dispose();
    await pass(1);

    // The second ride loads the record of the first. It has no stage until it is started, yet its
    // tick and its figures are already there.
    const { ride, prompts } = await openRide(device, { workoutRecordId: first.rideGuid! });
    expect(ride).toMatchObject({
      stage: null,
      tickToDisplay: 70,
      currentIntervalSummary: { startTick: 60, averagePower: 150 },
    });
    // Ticks 0 to 70 are 71 points. At 150 watts they make 71 × 150 = 10,650 joules, shown as 11
    // kJ.
    expect(ride.figures.workoutSummary.summary).toMatchObject({ totalKJ: 11, powerPointCount: 71 });
    const navigateAway = vi.fn();
    // The ride has not been started again, but it has recorded seconds, so leaving still asks
    // whether to save them.
    ride.ending.onEndWorkoutClick({ navigateAway });
    prompts.press('Save & Close');
    expect(navigateAway).toHaveBeenCalledOnce();
  });
});

describe('while riding', () => {
  test('ridden seconds are overwritten only after a yes', async () => {
    const { ride, pedal, rideTo } = await open();
    pedal(200);
    await rideTo(30);
    // A seek during a running ride is ignored.
    ride.requestSeek(10);
    expect(ride.tickToDisplay).toBe(30);

    pedal(0);
    // The second argument suppresses the prompt, as during a drag, but not the check for data
    // loss, so pedalling leaves the ride paused.
    ride.requestSeek(10, true);
    pedal(200);
    expect(ride).toMatchObject({
      stage: 'Paused',
      tickToDisplay: 10,
      seekLogic: { showPrompt: false, rewindButtonFacesLeft: false },
    });
    // This seek opens the prompt. While it is open, neither the seek to 20 nor the rewind moves
    // the cursor from 10.
    ride.requestSeek(10);
    ride.requestSeek(20);
    ride.rewind();
    expect([ride.tickToDisplay, ride.seekLogic.showPrompt]).toEqual([10, true]);
    // A no returns the cursor to the last played second, and all 31 ticks from 0 to 30 are kept.
    ride.respondToSeekDataLossPrompt(false);
    expect([ride.tickToDisplay, ride.recordedTicks.length]).toEqual([30, 31]);

    // Nothing is recorded after second 100, so playing stays allowed and no question is asked.
    ride.requestSeek(100);
    expect(ride).toMatchObject({
      currentIntervalSummary: { name: 'Effort 1' },
      seekLogic: { showRewindButton: true, isPlayAllowed: true },
    });
    ride.rewind();
    ride.requestSeek(10);
    ride.respondToSeekDataLossPrompt(true);
    // After the yes only ticks 0 to 10 count, which are 11 seconds at 200 watts.
    expect([ride.tickToDisplay, ride.figures.workoutSummary.summary.accumulatedPower]).toEqual([10, 11 * 200]);
  });

  test('smoothing starts afresh in each interval', async () => {
    const { device, ride, pedal, rideTo } = await open();
    await device.members.update({ powerSmoothingPeriod: 10 }, { sync: false });
    pedal(100);
    await rideTo(58);
    pedal(200);
    // One reading of 200 among nine of 100 averages 110, which is why the limit lies a little
    // higher.
    expect(ride.deviceState.smoothedPower).toBeLessThan(115);
    await rideTo(61);
    // A new interval began at 60. If the readings of 100 before it still counted, this would be
    // below 200.
    expect(ride.deviceState.smoothedPower).toBe(200);
  });

  // The time for an undo runs from the start of the extension at 60, not from the press at 5: 60 +
  // 15 = 75 and 60 + 60 = 120. The extension lasts 300 seconds, so its own end does not cut this
  // short.
  test.each([
    [false, 75],
    [true, 120],
  ])('with pedal-to-extend %s, an extension from second 60 can be undone until second %i', async (isOn, until) => {
    const { device, ride, pedal, rideTo } = await open();
    await device.settings.addOrUpdate(MemberSettingKey.PedalToExtendWorkout, isOn, { sync: false });
    pedal(100);
    await rideTo(5);
    ride.extensions.extendCurrentInterval(300);
    await rideTo(until);
    expect(ride.extensions).toMatchObject({ isUndoExtendIntervalAvailable: true, isExtendIntervalAvailable: true });
    await rideTo(until + 1);
    expect(ride.extensions.isUndoExtendIntervalAvailable).toBe(false);
  });

  test('the intensity stays above 0', async () => {
    const { ride } = await open();
    ride.intensityChange(-99);
    // A further step down at the limit has to leave the intensity at 1.
    ride.intensityChange(-1);
    expect(ride.intensity).toBe(1);
  });

  test("a workout's instructions show unless the member hides them", async () => {
    const { ride, pedal, rideTo } = await open({ workoutId: RAMP_TEST_ID });
    const { text, startTicks } = ride.course!.workoutTexts[0]!;
    pedal(100);
    await rideTo(startTicks + 1);
    expect(ride.text).toEqual({ text, isInstructionalText: true });
    ride.toggleIsWorkoutTextHidden();
    // The setting is stored asynchronously, so pending work has to finish before the text is
    // checked.
    await pass(0);
    expect(ride.text).toBeNull();
  });
});

describe('ending', () => {
  test('a ride that never started is left without a question, and its countdown stops', async () => {
    const { ride, pedal, prompts, navigateAway } = await open();
    pedal(200);
    ride.ending.onEndWorkoutClick({ navigateAway });
    expect([navigateAway.mock.calls.length, prompts.title]).toEqual([1, null]);
    // Pedalling had started the countdown. The ten seconds that follow are longer than its six, so
    // it would have completed if it were still running.
    ride.dispose();
    await pass(10);
    expect(ride.countdown.hasCompletedOnce).toBe(false);
  });

  test('discarding is confirmed first', async () => {
    const { device, ride, pedal, prompts, rideTo, navigateAway } = await open();
    pedal(200);
    await rideTo(5);
    // The first round cancels and the second discards. The expectation at the top of the second
    // round shows that the cancel left the ride paused and the question available again.
    for (const answer of ['Cancel', 'Discard']) {
      ride.ending.onEndWorkoutClick({ navigateAway });
      expect([ride.stage, prompts.title]).toEqual(['Paused', 'End Workout']);
      prompts.press('Discard & Close');
      prompts.press(answer);
    }
    expect([ride.stage, navigateAway.mock.calls.length]).toEqual(['Discarded', 1]);
    // The record is marked as deleted in the store some time after the prompt closes, so the test
    // polls for it.
    await vi.waitFor(async () => expect((await storedRide(device, ride.rideGuid!)).record?.isDeleted).toBe(true));
  });

  test('saving takes back an extension that has not begun', async () => {
    const { ride, pedal, prompts, rideTo, navigateAway } = await open();
    ride.requestSeek(200);
    pedal(80);
    await rideTo(205);
    ride.extensions.extendCurrentInterval(300);
    ride.ending.onEndWorkoutClick({ navigateAway });
    prompts.press('Save & Close');
    // The added stretch would have begun after the point where the rider stopped. The course
    // therefore has its old end at 240 again.
    expect([ride.stage, ride.course?.lastTick]).toEqual(['WorkoutComplete', 240]);
  });

  test('a 20-minute test offers 95 % of its effort, once', async () => {
    const { device, ride, pedal, prompts, rideTo, report } = await open({ workoutId: TWENTY_MINUTE_FTP_TEST_ID });
    const { start, end } = ride.intervals.find(({ isTest }) => isTest)!;
    ride.requestSeek(start);
    pedal(260);
    await rideTo(end);
    ride.save();
    await pass(0);
    // 95 % of 260 watts is 247.
    expect([ride.stage, prompts.newFtp.suggestedFtp]).toEqual(['FtpPrompt', 247]);
    prompts.newFtp.acceptNewFtp();
    await vi.waitFor(async () => expect((await storedRide(device, ride.rideGuid!)).record?.postRideFtp).toBe(247));
    // The first save stopped at the FTP prompt. This one has to complete the ride without opening
    // it again.
    ride.save();
    await pass(0);
    expect([ride.stage, prompts.title, device.members.current?.ftp]).toEqual(['WorkoutComplete', null, 247]);
    expect(report).not.toHaveBeenCalled();
  });
});

describe('a ramp test', () => {
  // Rides at a steady 300 watts. The chosen tick decides the case: 10 and 100 still lie in the
  // warm-up, while 400 is late enough for a result.
  async function testUntil(tick: number) {
    const opened = await open({ workoutId: RAMP_TEST_ID });
    opened.pedal(300);
    await opened.rideTo(tick);
    return opened;
  }

  test('shows its intro when power arrives, and pedalling begins it', async () => {
    const { ride, pedal, prompts } = await open({ workoutId: RAMP_TEST_ID });
    ride.noPowerWarning.displayNoPowerWarning();
    // A reading of 0 watts is still a reading, so it is enough to replace the warning with the
    // intro.
    pedal(0);
    expect([prompts.noPowerWarning, prompts.title]).toEqual([null, 'Assess Your Fitness']);
    pedal(100);
    // Pedalling has dismissed the intro, and asking for it again must not bring it back.
    ride.rampTest.displayRampTestIntroIfNeeded(vi.fn());
    expect([prompts.title, ride.countdown.isCountingDown]).toEqual([null, true]);
  });

  test('asks whether it is over after a page, not while the page is shown', async () => {
    const { ride, pedal, prompts } = await testUntil(10);
    ride.layout.navigateToDevices();
    pedal(0);
    expect([ride.stage, prompts.title]).toEqual(['Paused', null]);
    ride.layout.navigateToWorkoutPlayer();
    // The question is put off to the next turn after the return, so it is not there until this has
    // passed.
    await pass(0);
    expect(prompts.title).toBe('Finished Testing?');
    // Pedalling answers the question by itself: the prompt closes and the test goes on.
    pedal(200);
    expect([ride.stage, prompts.title]).toEqual(['Running', null]);
  });

  test('goes on after a calibration on the page of the devices', async () => {
    const { device, ride, prompts, pedal } = await testUntil(10);
    ride.layout.navigateToDevices();
    pedal(0);
    // Only the flag that this test needs is set. Its effect is that the question, which otherwise
    // follows the return from a page, is not asked.
    const trainer = { isCalibrating: true } as Device;
    runInAction(() => device.container.get(DeviceDiscoveryModel).discoveredDevices.push(trainer));
    ride.layout.navigateToWorkoutPlayer();
    await pass(0);
    expect([ride.stage, prompts.title]).toEqual(['Paused', null]);
  });

  test('that ends in the warm-up yields no FTP', async () => {
    const { ride, prompts } = await testUntil(100);
    // The order matters: Continue resumes the ride, so that it can be paused and ended once more,
    // while Discard is final.
    for (const [answer, stage] of [
      ['Continue', 'Running'],
      ['Discard', 'Discarded'],
    ] as const) {
      ride.pause();
      prompts.press('End Test');
      prompts.press(answer);
      expect(ride.stage).toBe(stage);
    }
  });

  test('that is ended from the menu is not resumed by pedalling during the reveal', async () => {
    const { ride, pedal, prompts, report, navigateAway } = await testUntil(400);
    ride.ending.onEndWorkoutClick({ navigateAway });
    prompts.press('End Test');
    await pass(0);
    // Neither pedalling anew nor an explicit play resumes the ride during the reveal; the wish to
    // play is merely noted.
    pedal(0);
    pedal(100);
    ride.play();
    expect(ride.isWaitingToPlay).toBe(true);
    // The handler is kept so that it can be called twice, like a double press. Only one report may
    // result.
    const { acceptNewFtp } = prompts.newFtp;
    acceptNewFtp();
    acceptNewFtp();
    await pass(0);
    // 225 is 75 % of the 300 watts that were ridden.
    expect(ride.ftpPrompt.testResult).toMatchObject({ ftp: 225, originalFtp: 200 });
    expect(report.mock.calls).toEqual([[{ type: 'ramp-test-successful' }]]);

    prompts.press('Start Cooldown');
    ride.pause();
    prompts.press('End Cooldown');
    expect(ride.stage).toBe('WorkoutComplete');
  });

  test('whose FTP cannot be stored says so, and the current FTP can still be kept', async () => {
    const { device, ride, prompts, report } = await testUntil(400);
    ride.pause();
    prompts.press('End Test');
    await pass(0);
    // Only the next update fails, so the later choice to keep the current FTP can be stored.
    vi.spyOn(device.container.get(MemberRepository), 'update').mockRejectedValueOnce(new Error('The disk is full'));
    prompts.newFtp.acceptNewFtp();
    await pass(0);
    expect([prompts.title, ride.ftp]).toEqual(['Unable to save FTP', 200]);
    prompts.press('Okay');
    await pass(0);
    prompts.newFtp.rejectNewFtp();
    // The cool-down follows the FTP that was kept, 200, and not the recommended 225.
    expect(ride.course?.rampTestCooldown?.cooldownFtp).toBe(200);
    prompts.press('End Test');

    await vi.waitFor(() => expect(ride.isProcessingComplete).toBe(true));
    // The record holds both the FTP after the ride and the recommendation that was turned down.
    expect((await storedRide(device, ride.rideGuid!)).record).toMatchObject({ postRideFtp: 200, recommendedFtp: 225 });
    expect(report).not.toHaveBeenCalled();
  });
});
