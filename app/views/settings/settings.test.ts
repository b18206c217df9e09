/*
 * Checks the settings panel, the training approach and the administrators' tools on test devices
 * that talk to a test service. Each test signs a rider in, builds a view model from the device's
 * container and drives it as the screens would. The results are then read from the device's
 * stores, from the service or from the banners. Failures and delays are put in on purpose, through
 * faults of the service or spies on a single call, to show which value wins. Work that goes on in
 * the background is polled and not assumed to be finished.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { LoadFailed } from '@app/components/feedback/onDemand';
import { ColorThresholdSetting, Locale, WorkoutRecordMlClassificationType } from '@app/core/enumerations';
import { showLanguage } from '@app/core/translation/activeLanguage';
import { languageCatalogs } from '@app/core/translation/languageCatalogs';
import { tStr } from '@app/core/translation/tStr';
import { OfflineAllowance } from '@app/domain/member/OfflineAllowance';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { noor, robin, sentRide, serviceForEachTest, tokenOf } from '@testing/service';
import { untilIdle } from '@testing/synchronisation';
import { openTestDevice, restart, type TestDevice } from '@testing/testDevice';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { AdminViewModel } from './admin/AdminViewModel';
import { SettingsViewModel } from './SettingsViewModel';
import { SAVE_DELAY, TrainingApproachViewModel } from './TrainingApproachViewModel';

// Longer than the 30 seconds that a single eventually may wait, since several of them can follow
// each other in one test.
vi.setConfig({ testTimeout: 90_000 });
const { current, call, read } = serviceForEachTest();
// A test that fails halfway may leave fake timers or another language behind. Both are shared by
// the tests that follow, some of which compare English texts.
afterEach(async () => {
  vi.useRealTimers();
  await showLanguage(Locale.English);
});

/**
 * Takes a function and not a value, because the value has to be read again on each attempt until
 * it matches or 30 seconds have passed.
 */
const eventually = <Value>(readValue: () => Value) => expect.poll(readValue, { timeout: 30_000 });

/**
 * Opens a new device on each call, so signing the same rider in twice gives two devices with one
 * account.
 */
async function signIn(rider = robin) {
  const device = await openTestDevice(current.service.apiAddress);
  await device.login.login(rider.member.Username, rider.password);
  return device;
}

describe('settings', () => {
  // Values of the member's profile. The switches below are settings with keys of their own, so
  // expectChanged looks in two stores.
  const changes = {
    powerSmoothingPeriod: 7,
    isCadenceTriggeringPermitted: false,
    isWorkoutTextHidden: true,
    isWorkoutTextSoundMuted: true,
    isSoundMuted: true,
    wheelCircumference: 2136,
  };
  const switches = [
    MemberSettingKey.ShowAdaptPlan,
    MemberSettingKey.ShowMotivationSurvey,
    MemberSettingKey.isDlEnabled,
    MemberSettingKey.AutoKestrelDetection,
  ];

  // Used for the first device, the restarted one and the second one, so all three are held to the
  // same result.
  function expectChanged({ members, settings }: TestDevice): void {
    expect(members.current).toMatchObject(changes);
    expect(switches.map((key) => settings.value(key))).toEqual([false, false, false, false]);
  }

  test('take effect at once, survive a restart and reach a second device', async () => {
    const device = await signIn(noor);
    const viewModel = device.container.build(SettingsViewModel);
    await viewModel.save({ ...changes, intervalBeepVolume: 0.3 });
    expect(device.members.current).toMatchObject(changes);
    await viewModel.setAdaptWorkouts(false);
    await viewModel.setDaylamp(false);
    await viewModel.setAutoKestrel(false);
    expectChanged(device);
    // The service must have the change before the device restarts and the second one syncs;
    // otherwise the second device could load the old values.
    await eventually(() => current.service.accounts.members.get(noor.member.Id)?.WheelCircumference).toBe(2136);
    await untilIdle(device);

    const restarted = await restart(device);
    await restarted.settings.load();
    expectChanged(restarted);
    const second = await signIn(noor);
    await second.sync.syncFull();
    expectChanged(second);
    // The volume belongs to the device.
    expect([restarted, second].map(({ members }) => members.current?.intervalBeepVolume)).toEqual([0.3, 0.5]);
  });

  test('follow the last of two quick presses on "Adapt Workouts"', async () => {
    const { container, settings } = await signIn();
    const viewModel = container.build(SettingsViewModel);
    const press = () => viewModel.setAdaptWorkouts(!settings.value(MemberSettingKey.ShowAdaptPlan));
    // Both presses start before either is awaited, and each computes its value from the setting at
    // that moment. The result is true only if the second press already reads the false that the
    // first one has set; had it still read true, both would have asked for false.
    await Promise.all([press(), press()]);
    expect(settings.value(MemberSettingKey.ShowAdaptPlan)).toBe(true);
  });

  test('keep what changed elsewhere while the panel was open, and what a failed save left', async () => {
    const { container, members } = await signIn();
    const viewModel = container.build(SettingsViewModel);
    // Changes the profile behind the back of the view model, which was built before.
    await members.update({ wheelCircumference: 2000 });
    // The rejected promise is created when save makes the call, so it does not exist earlier
    // without a handler. Only this one call fails.
    vi.spyOn(members, 'updateWithCompositePromises').mockImplementationOnce(() => ({
      save: Promise.reject(new Error('The disk is full')),
      aggregate: Promise.resolve(),
    }));
    await expect(viewModel.save({ powerSmoothingPeriod: 12 })).rejects.toThrow('The disk is full');
    // The value that could not be stored stays in the view model. The next save names only the
    // volume, yet the profile ends with 12 as well, and with the 2000 that was set elsewhere.
    expect(viewModel.value('powerSmoothingPeriod')).toBe(12);
    await viewModel.save({ intervalBeepVolume: 0 });
    expect(members.current).toMatchObject({
      wheelCircumference: 2000,
      powerSmoothingPeriod: 12,
      intervalBeepVolume: 0,
    });
  });

  test('hide the instructions in a language that has none', async () => {
    const viewModel = (await signIn()).container.build(SettingsViewModel);
    await viewModel.save({ isWorkoutTextHidden: false });
    await viewModel.updateMemberLanguage(Locale.Japanese);
    // Shows that the Japanese texts are really in use before the instructions are checked.
    expect(tStr('Settings')).not.toBe('Settings');
    expect(viewModel.hasInstructions).toBe(false);
    await eventually(() => viewModel.value('isWorkoutTextHidden')).toBe(true);
  });

  test('keep the language when the texts of the new one cannot be loaded', async () => {
    const { container, members } = await signIn();
    const viewModel = container.build(SettingsViewModel);
    const before = members.current?.locale;
    // Each catalog is a function that loads the texts. Only the first French call fails, so the
    // second attempt further down reaches the real catalog. The network error is expected to
    // surface as LoadFailed.
    vi.spyOn(languageCatalogs, Locale.French).mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await expect(viewModel.updateMemberLanguage(Locale.French)).rejects.toThrow(LoadFailed);
    expect(members.current?.locale).toBe(before);

    await viewModel.updateMemberLanguage(Locale.French);
    expect(tStr('Settings')).toBe('Réglages');
  });

  test('end in the language that was chosen last, although the texts of another one arrive later', async () => {
    const { container, members } = await signIn();
    const viewModel = container.build(SettingsViewModel);
    // The real texts are loaded first, so the test can hand them over later, at a moment of its
    // choosing. The promise's executor runs at once, which means that arrive already resolves the
    // promise when it is called below.
    const french = await languageCatalogs[Locale.French]();
    let arrive = () => {};
    const arriving = new Promise<typeof french>((resolve) => (arrive = () => resolve(french)));
    vi.spyOn(languageCatalogs, Locale.French).mockReturnValueOnce(arriving);
    const first = viewModel.updateMemberLanguage(Locale.French);
    // The choice shows at once, while its texts are still on their way.
    expect(viewModel.locale).toBe(Locale.French);
    await viewModel.updateMemberLanguage(Locale.English);
    // The French texts come after English has been applied. Awaiting the first call then gives it
    // the chance to overwrite the newer choice, which it must not do.
    arrive();
    await first;
    expect([members.current?.locale, viewModel.locale]).toEqual([Locale.English, Locale.English]);
  });

  test('leave the next rider the language when the texts that the first one chose arrive after the sign-out', async () => {
    const { container, login, members } = await signIn();
    const viewModel = container.build(SettingsViewModel);
    const french = await languageCatalogs[Locale.French]();
    let arrive = () => {};
    const arriving = new Promise<typeof french>((resolve) => (arrive = () => resolve(french)));
    vi.spyOn(languageCatalogs, Locale.French).mockReturnValueOnce(arriving);
    // Not awaited, as it cannot finish before arrive is called. By then the first rider has signed
    // out and another has signed in, whose locale has to stay English.
    const choice = viewModel.updateMemberLanguage(Locale.French);
    await login.logout();
    await login.login(noor.member.Username, noor.password);
    arrive();
    await choice;
    expect(members.current).toMatchObject({ id: noor.member.Id, locale: Locale.English });
  });

  test('leave automatic detection on when the web service refuses', async () => {
    const { container, settings } = await signIn();
    // The service answers this path with an error, so the call must reject and the stored setting
    // must keep its value of true.
    current.service.faults.set('v1/kestrel/automatic', { status: 500 });
    await expect(container.build(SettingsViewModel).setAutoKestrel(false)).rejects.toThrow();
    expect(settings.value(MemberSettingKey.AutoKestrelDetection)).toBe(true);
  });
});

describe('the training approach', () => {
  const PATH = 'v1/daylampcolors/member-config';

  test('loads when the connection comes, and is saved when the panel closes', async () => {
    // Stored in the service before the rider signs in, so that the position of -1 expected below
    // can only come from loading it.
    await call('POST', PATH, { setting: ColorThresholdSetting.Low });
    const { container, network, online } = await signIn();
    network.setConnected(false);
    // Waits until the device has noticed the lost connection, so that init meets the offline
    // state.
    await eventually(() => online.isOnline).toBe(false);
    const viewModel = container.build(TrainingApproachViewModel);
    viewModel.init();
    expect([viewModel.isDisabled, viewModel.error]).toEqual([true, 'You must be online to change this setting.']);
    network.setConnected(true);
    await eventually(() => [viewModel.position, viewModel.isDisabled, viewModel.error]).toEqual([-1, false, null]);
    // The argument is a position and not a step: from -1, move(2) leads to VeryHigh, which is
    // position 2 in the last test of this group.
    viewModel.move(2);
    // The panel closes without waiting for SAVE_DELAY, so the pending choice must not be lost with
    // it.
    viewModel.dispose();
    await eventually(() => read(PATH)).toEqual({ setting: ColorThresholdSetting.VeryHigh });
  });

  test('goes back when it cannot be saved', async () => {
    const viewModel = (await signIn()).container.build(TrainingApproachViewModel);
    viewModel.init();
    await eventually(() => viewModel.isDisabled).toBe(false);
    // Set after loading and limited to POST, so only the save fails.
    current.service.faults.set(`POST ${PATH}`, { status: 500 });
    // Only these two functions are replaced, which lets the test skip the delay before saving
    // while promises go on as usual.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    viewModel.move(1);
    vi.advanceTimersByTime(SAVE_DELAY);
    // The answer of the service has to arrive in real time, so the clock is given back before
    // polling.
    vi.useRealTimers();
    await eventually(() => viewModel.error).toMatch('Failed to update');
    expect(viewModel.position).toBe(0);
  });

  test('is the last one that the rider chose, although the one before could not be saved', async () => {
    const { container, logs } = await signIn();
    const viewModel = container.build(TrainingApproachViewModel);
    viewModel.init();
    await eventually(() => viewModel.isDisabled).toBe(false);
    // Only the first save fails, and its answer is held back so that the rider can choose again
    // while it is under way.
    current.service.faults.set(`POST ${PATH}`, { status: 500, delay: 100, times: 1 });
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    viewModel.move(1);
    // The asynchronous variant also lets promise callbacks run, so the first save can start before
    // the next move.
    await vi.advanceTimersByTimeAsync(SAVE_DELAY);
    viewModel.move(2);
    // Waits for the first failure before the delay of the second choice runs out. That failure
    // must neither move the position back nor leave an error behind.
    await eventually(() => logs.join()).toContain('could not save');
    vi.advanceTimersByTime(SAVE_DELAY);
    vi.useRealTimers();
    await eventually(() => read(PATH)).toEqual({ setting: ColorThresholdSetting.VeryHigh });
    expect([viewModel.position, viewModel.error]).toEqual([2, null]);
  });
});

describe("the administrators' tools", () => {
  test('tell whether the environment was stored', async () => {
    const { container, disk } = await signIn(noor);
    const viewModel = container.build(AdminViewModel);
    const show = vi.spyOn(container.get(BannerService).calendar, 'show');
    await viewModel.setEndpoint('Dev02');
    // Rejects a single write, so the first change is stored and the second is not. The banners
    // must tell the two apart, and the endpoint must stay at 'Dev02'.
    vi.spyOn(disk.secrets, 'set').mockRejectedValueOnce(new Error('locked'));
    await viewModel.setEndpoint('Beta01');
    expect(show.mock.calls).toEqual([['Successfully Changed Endpoint (Restart App)'], ['The Change Failed', true]]);
    expect(viewModel.displayEndpoint).toBe('Dev02');
  });

  test('use up the days of signing in offline', async () => {
    const { container } = await signIn(noor);
    await container.build(AdminViewModel).expireOfflineSignIn();
    // With the start moved past the limit, the allowance refuses the member.
    expect(await container.get(OfflineAllowance).use(noor.member.Id)).toBe(false);
  });

  // Each row gives the rider, the choice and the expected verdict. The last row makes the same
  // choice as the first but expects the ride's own result, Fail, because the override must not
  // count for that rider.
  test.each([
    [noor, 'SuperPass', { type: WorkoutRecordMlClassificationType.SuperPass }],
    [noor, 'CutShort', { isCutShort: true }],
    [robin, 'SuperPass', { type: WorkoutRecordMlClassificationType.Fail, isCutShort: false }],
  ])('choose the classification of a ride for administrators alone (%#)', async (rider, choice, verdict) => {
    const device = await signIn(rider);
    const admin = device.container.build(AdminViewModel);
    await admin.setClassification(choice);
    // Holds for both riders: the device stores the choice either way, and the difference shows
    // only in the answer of the service.
    expect(admin.selectedClassification).toBe(choice);
    const token = tokenOf(rider.member.Username, rider.password);
    // The override must have reached the service before the ride is sent, or the ride would be
    // classified without it.
    await eventually(() => read('v1/membersettings?ids=overrideClassification', token)).toHaveLength(1);
    const { body } = await call(
      'POST',
      'v1/classifications',
      sentRide({ MemberId: rider.member.Id }, { watts: 10 }),
      token,
      { 'Velantor-JsonFormat': 'camel-case' },
    );
    expect(body).toMatchObject(verdict);
  });
});
