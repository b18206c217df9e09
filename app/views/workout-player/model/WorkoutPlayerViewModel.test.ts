/*
 * Drives the player's view model through whole rides on a mounted test device and compares its
 * state with the ride, the platform and the prompts. Time moves under the test's control: pass
 * lets seconds go by, and rideTo brings the ride to a given second. The expected numbers describe
 * a ride of 240 seconds, with 100 watts at second 50, 200 watts at 65 and 110, and a cool-down at
 * the end. Settings and observers that would outlast a test are undone when it finishes.
 */
import { SimulatedDeviceManager } from '@app/devices/simulated/SimulatedDeviceManager';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { motivationSettingKey } from '@app/player/recording/RideRecords';
import { backPress } from '@platform/back-press/BackPress';
import { pass, ridersForFile } from '@testing/controlledRides';
import { connectSimulated } from '@testing/devices';
import { openPlayer, visitPlayer } from '@testing/playerScreen';
import { setReadings, TEST_WORKOUT_ID } from '@testing/rides';
import { autorun } from 'mobx';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { MotivationSurveyResponse } from '../motivation/MotivationSurvey';
import { CUES } from '../sounds/cues';

vi.setConfig({ testTimeout: 60_000 });
const { mount } = ridersForFile();
const PEDALING = { instantaneousPower: 150, cadence: 90 };

describe('loading', () => {
  test('a rider who leaves while the ride loads leaves nothing behind', async () => {
    const device = await mount();
    const { visit, platform } = visitPlayer(device);
    // Leaves in the middle of init, as soon as the ride counts as under way and before a view
    // model has been made.
    const leaveOnceLoaded = autorun(() => device.sync.isRiding && visit.dispose());
    await visit.init({ id: TEST_WORKOUT_ID });
    leaveOnceLoaded();

    expect(visit.viewModel).toBeNull();
    // The ride is given up partly after init has returned, so this has to be waited for.
    await vi.waitFor(() => expect(device.sync.isRiding).toBe(false));
    expect([...platform.held]).toEqual([]);
  });

  test('an unknown workout fails, and Back then leads out', async () => {
    const { visit, wentTo } = visitPlayer(await mount());
    await expect(visit.init({ id: 404 })).rejects.toThrow('Workout does not exist. ID: 404');
    // The back handler was registered before the load failed. As there is no view model, the press
    // goes straight to leave.
    backPress.press();
    expect(wentTo).toHaveBeenCalledWith('calendar', { hasInvalidBiometrics: false });
  });
});

test('the end time moves with the wall clock while the ride stands still', async () => {
  const device = await mount();
  vi.setSystemTime(new Date(2031, 4, 6, 14, 3, 20));
  const { viewModel } = await openPlayer(device);
  const shown: unknown[] = [];
  onTestFinished(autorun(() => shown.push(viewModel.readings.endTime)));
  await pass(60);
  // At 14:03:20 a ride of four minutes would end at 14:07:20, and after a minute of standing at
  // 14:08:20. The time is recomputed each second, but the observer runs again only when the
  // formatted text differs, hence two entries.
  expect(shown).toEqual(['14:07', '14:08']);
});

test('in the background the figures are not updated, and the notification follows and controls the ride', async () => {
  const { viewModel, ride, platform, rideTo } = await openPlayer(await mount());
  expect(platform.notification?.body).toBe('Ready to start');
  platform.changeAppState('background');
  platform.pressNotification('play_button');
  await pass(1);
  expect(platform.notification?.body).toBe('Starting in 4...');

  await rideTo(65);
  // In the background the getter gives null without reading the ride. The 200 watts are there
  // again as soon as the app is active.
  expect(viewModel.readings.targetPower).toBeNull();
  expect(platform.notification).toMatchObject({ body: '1:05 / 4:00', subtitle: 'Test Piece' });
  // The id is taken from the notification because the button now pauses, whereas play_button
  // started the ride.
  platform.pressNotification(platform.notification!.action.pressId);
  expect(ride.stage).toBe('Paused');
  expect(platform.notification?.subtitle).toBe('Test Piece - Paused');

  platform.changeAppState('active');
  expect(viewModel.readings.targetPower).toBe(200);
});

test('hidden for two minutes, the ride keeps every second and the trainer follows its targets', async () => {
  const device = await mount();
  const { ride, platform, rideTo } = await openPlayer(device);
  const { simulated } = await connectSimulated(device.container);
  onTestFinished(() => device.container.get(SimulatedDeviceManager).removeDevice(simulated.id));
  await rideTo(5);
  platform.changeAppState('background');
  await rideTo(125);

  expect(platform.held).toContain('hidden page');
  // Seconds 0 to 125 make 126 entries, so a gap or a repeated second would show here.
  expect(ride.recordedTicks.map(({ ticks }) => ticks)).toEqual([...Array(126).keys()]);
  // The test trainer reports the target that it was last given.
  expect([ride.recordedTicks[50]?.power, ride.recordedTicks[110]?.power]).toEqual([100, 200]);
});

test('each interval ends with its sound, and only a real one with a summary', async () => {
  const { viewModel, platform, rideTo } = await openPlayer(await mount());
  await rideTo(56);
  expect(platform.sounds).toEqual([]);
  await rideTo(61);
  // The first interval is over by now, but it is not a real one, and the popup leaves it out.
  expect(viewModel.intervalSummary.intervalSummaryToDisplay).toBeNull();
  await rideTo(181);
  expect(viewModel.intervalSummary.intervalSummaryToDisplay).toMatchObject({ name: 'Effort 1' });
  // Five seconds after the summary appeared, its timer has closed it.
  await rideTo(186);
  expect(viewModel.intervalSummary.intervalSummaryToDisplay).toBeNull();
  await rideTo(237);
  // The last sound belongs to the end of the ride, yet it has already been played by second 237 of
  // 240.
  expect(platform.sounds).toEqual([CUES.up, CUES.down, CUES.end]);
});

test('quick steps of intensity reach the ride as a first and a last change, within the limits', async () => {
  const { viewModel, ride } = await openPlayer(await mount());
  for (let step = 0; step < 6; step++) viewModel.intensity.handleIntensityIncrease();
  viewModel.intensity.handleIntensityDecrease();
  // From 100, six steps up and one down make 105. The first step went out at once as 101, and the
  // others wait for the end of the half second, when the difference of 4 is sent.
  expect([ride.intensity, viewModel.intensity.pending]).toEqual([101, 105]);
  await pass(0.5);
  expect(ride.intensity).toBe(105);
  // 100 points below the limit or 500, the clamp stops at 1. The change may have to wait for the
  // next half second, hence the longer pass.
  viewModel.intensity.step(-500);
  await pass(1);
  expect(ride.intensity).toBe(1);
});

test('while the cursor is dragged the ride follows five times a second, and where it is released at once', async () => {
  const { viewModel, ride } = await openPlayer(await mount());
  const { cursor } = viewModel;
  const dragTo = (seconds: number) => (cursor.onRequestSeek(seconds, true), ride.tickToDisplay);
  cursor.handleCursorDragStart();
  // The first request of a burst is carried out at once. 20 and 30 fall within its 200
  // milliseconds, and only the later one is kept.
  expect([10, 20, 30].map(dragTo)).toEqual([10, 10, 10]);
  await pass(0.2);
  expect(ride.tickToDisplay).toBe(30);
  // The delayed seek to 30 opened a new span of 200 milliseconds. It has to run out before 40 can
  // go through at once.
  await pass(0.2);
  expect([40, 50].map(dragTo)).toEqual([40, 40]);
  // The release does not pass through the throttle. It also ends the drag, so the waiting request
  // for 50 is dropped when its turn comes, and the ride stays at 60.
  cursor.handleCurrentTimeChange(60_000);
  await pass(1);
  expect([ride.tickToDisplay, cursor.isDraggingCursor]).toEqual([60, false]);
});

describe('rewinding over ridden seconds', () => {
  test.each([
    { answers: ['Cancel'], standsAt: 40 },
    { answers: ['Rewind', 'Cancel'], standsAt: 40 },
    { answers: ['Rewind', 'Continue'], standsAt: 10 },
  ])('$answers leaves the ride at $standsAt', async ({ answers, standsAt }) => {
    const device = await mount();
    const { viewModel, ride, prompts, rideTo } = await openPlayer(device);
    setReadings(device, PEDALING);
    await rideTo(40);
    ride.pause();

    // 10.4 seconds are rounded to 10. During the drag no question is asked, and the undo button
    // stays hidden.
    viewModel.cursor.handleCurrentTimeChange(10_400, true);
    expect([prompts.title, viewModel.cursor.showCursorUndo]).toEqual([null, false]);
    viewModel.cursor.handleCurrentTimeChange(10_400);
    for (const answer of answers) prompts.press(answer);

    expect(prompts.title).toBeNull();
    // Cancelling at either question keeps the ride and its record at 40. Only both confirmations
    // take them back to 10, where the recorded seconds now end.
    expect([ride.tickToDisplay, ride.recordedTicks.at(-1)?.ticks]).toEqual([standsAt, standsAt]);
  });
});

describe('pedalling to extend the cool-down', () => {
  // The setting has to be stored before the player opens, because IntervalExtension reads it in
  // its constructor.
  async function openWithSetting() {
    const device = await mount();
    await device.settings.addOrUpdate(MemberSettingKey.PedalToExtendWorkout, true, { sync: false });
    onTestFinished(() => device.settings.addOrUpdate(MemberSettingKey.PedalToExtendWorkout, false, { sync: false }));
    return { device, ...(await openPlayer(device)) };
  }

  test('is offered only to a running ride, and names the cool-down even in the background', async () => {
    const { device, viewModel, ride, platform, rideTo } = await openWithSetting();
    const { cursor, extension } = viewModel;
    // 210 and 239 are the places with 30 and 1 seconds left. Dragging over them must not set off
    // the triggers, which fire only once and are needed later. The last move is the release at
    // 200, ahead of both.
    for (const tick of [210, 239, 200]) cursor.handleCurrentTimeChange(tick * 1000, tick !== 200);
    platform.changeAppState('background');
    setReadings(device, PEDALING);

    await rideTo(210);
    expect(extension.isKeepPedalingToExtendCooldownOverlayOpen).toBe(true);
    await rideTo(241);
    // The cool-down grew by 600 seconds, from 240 to 840. The end is far away again, so the offer
    // is gone.
    expect(ride.course?.lastTick).toBe(840);
    expect(extension.isKeepPedalingToExtendCooldownOverlayOpen).toBe(false);
    expect(extension.extendIntervalUndoText).toBe('Cooldown interval +10 min');
    // The extension came with one second left, so by now its fifteen seconds are over and the text
    // is cleared.
    await pass(15);
    expect(extension.isUndoShown).toBe(false);
  });

  test('does nothing for a rider who has stopped', async () => {
    const { viewModel, ride, rideTo } = await openWithSetting();
    viewModel.cursor.handleCurrentTimeChange(200_000);
    // No readings were set, so with one second left nothing counts as pedalling and the ride ends
    // at 240.
    await rideTo(240);
    expect(ride.stage).toBe('WorkoutComplete');
  });
});

describe('the motivation survey', () => {
  test('closes unanswered fifteen seconds into the ride', async () => {
    const device = await mount();
    const { viewModel, ride, rideTo } = await openPlayer(device);
    // A minute of standing before the start does not use up the survey's time, which counts ridden
    // seconds.
    await pass(60);
    await rideTo(14);
    expect(viewModel.motivation.step).toBe('asking');
    await rideTo(17);
    expect(viewModel.motivation.step).toBe('closed');
    // Closing without an answer stores 0 for this ride.
    await vi.waitFor(() => expect(device.settings.value(motivationSettingKey(ride.rideGuid!))).toBe(0));
  });

  test('waits for an answer as long as a screen reader is on', async () => {
    const device = await mount();
    await device.settings.addOrUpdate(MemberSettingKey.WorkoutPlayerAccessibilityOnboardingComplete, true);
    const { viewModel, rideTo, announced } = await openPlayer(device);
    announced.mockImplementation(() => {});
    const { motivation, services } = viewModel;
    expect(motivation.isMotivationVisible).toBe(true);
    services.accessibility._setScreenReaderEnabled(true);
    // Second 60 is far beyond the usual fifteen. The survey closes only once the reader is off and
    // the ride goes on.
    await rideTo(60);
    expect(motivation.step).toBe('asking');
    services.accessibility._setScreenReaderEnabled(false);
    await rideTo(80);
    expect(motivation.step).toBe('closed');
  });

  test('keeps an answer that is still being stored when the time runs out', async () => {
    const device = await mount();
    const { viewModel, rideTo } = await openPlayer(device);
    await rideTo(14);
    // The promise never settles, so the answer is still being stored when the time runs out. The
    // single stored value of 4 shows that the timeout did not write its 0 over it.
    const stored = vi.spyOn(device.settings, 'addOrUpdate').mockReturnValue(new Promise(() => {}));
    void viewModel.motivation.answer(MotivationSurveyResponse.HeightenedMotivation);
    await rideTo(20);
    expect(stored.mock.calls.map(([, value]) => value)).toEqual([4]);
  });
});
