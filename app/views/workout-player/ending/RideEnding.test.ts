/*
 * Drives a ride to its end on a mounted device and checks where the rider lands, what they are
 * told and whether the tab still asks before closing. Most tests start from `rideAndPressBack`,
 * which leaves the end prompt open, then press an answer and poll with `until`, because storing,
 * uploading and navigating finish at different times. Faults set on the service hold the upload
 * back or refuse it, and are cleared later to show what still happens after the rider has gone.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { backPress } from '@platform/back-press/BackPress';
import { activitiesOf } from '@service/tables/Activity';
import { pass, ridersForFile } from '@testing/controlledRides';
import { openPlayer } from '@testing/playerScreen';
import { storedRide } from '@testing/rides';
import { robin } from '@testing/service';
import { runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';

const { mount, service } = ridersForFile();
// A single `until` may poll for 30 seconds, longer than Vitest's default limit for a whole test.
vi.setConfig({ testTimeout: 60_000 });

/** Real requests and fake timers both have to go on until the check holds. */
const until = (check: () => void) => vi.waitFor(() => pass(0.5).then(check), { timeout: 30_000 });

/** Rides for ten seconds, and then asks to end the ride. */
async function rideAndPressBack({ isOnline = false } = {}) {
  const device = await mount();
  const player = await openPlayer(device);
  await player.rideTo(10);
  device.network.setConnected(isOnline);
  await until(() => expect(device.online.isOnline).toBe(isOnline));
  backPress.press();
  // The spy is in place before the prompt is answered, so it catches the banner shown once the
  // ride is saved.
  const told = vi.spyOn(device.container.get(BannerService).update, 'show').mockImplementation(() => {});
  return { device, survey: player.viewModel.ending.surveyViewModel, told, ...player };
}

test('offline, a saved ride leads to the calendar without a survey, and the tab may close only then', async () => {
  const { device, ride, prompts, platform, survey, wentTo, told } = await rideAndPressBack();
  expect(prompts.title).toBe('End Workout');
  prompts.press('Save & Close');
  expect(platform.held).toContain('closing');

  // With the service closed, the wait for the upload ends early and no details open, so the ending
  // shows the banner and calls the calendar without parameters, hence `undefined`.
  await until(() => expect(wentTo).toHaveBeenCalledWith('calendar', undefined));
  expect(told.mock.calls[0]?.[0]).toBe('Your ride has been saved');
  expect((await storedRide(device, ride.rideGuid!)).record?.isStable).toBe(true);
  expect(survey.surveySection).toBeNull();
  expect(platform.held).not.toContain('closing');
});

test('the tab is guarded again when a ride begins after an earlier one has at last been stored', async () => {
  const device = await mount();
  const { unsaved } = device.container.get(RidesUnderWay);
  runInAction(() => unsaved.add('an earlier ride'));
  const { platform, visit, rideTo } = await openPlayer(device);
  expect(platform.held).toContain('closing');
  runInAction(() => unsaved.delete('an earlier ride'));
  expect(platform.held).not.toContain('closing');
  await rideTo(3);
  // Closing the player does not lift the guard: its disposer first waits until `unsaved` is empty,
  // so the tab stays held until the ride is stored.
  visit.dispose();
  expect(platform.held).toContain('closing');
  await until(() => expect(platform.held).not.toContain('closing'));
});

test('a rider who leaves during the analysis is not asked again, and is not led anywhere later', async () => {
  service().faults.set('v4/workoutrecords', { hangs: true });
  const { device, visit, ride, prompts, survey, wentTo } = await rideAndPressBack({ isOnline: true });
  prompts.press('Save & Close');
  await until(() => expect(ride.isProcessingComplete).toBe(true));

  // The ride is already over, so this press leaves at once instead of prompting, and marks the
  // ending as left.
  backPress.press();
  expect(prompts.title).toBeNull();
  visit.dispose();
  // Time passes while the service still hangs, so a late step of the ending would show up as a
  // second navigation.
  await pass(60);
  service().faults.clear();
  expect(wentTo).toHaveBeenCalledOnce();
  expect(survey.surveySection).toBeNull();
  // The watcher that logs the upload time is not among the player's disposers, so it still fires
  // after `visit.dispose()`.
  await until(() => expect(device.logs.join()).toMatch(/Post Ride workout synced in \d+ms for ride/));
});

test('a rider whom a slow web service holds up is told that the ride is saved, and can go on', async () => {
  service().faults.set('v4/workoutrecords', { hangs: true });
  const { ride, viewModel, prompts, survey, wentTo } = await rideAndPressBack({ isOnline: true });
  const { ending } = viewModel;
  prompts.press('Save & Close');
  // Right after the press the loader is up, but the 3000 ms delay before the rider may go on has
  // not run out.
  expect([ending.isWorkoutCompleteLoaderShown, ending.canGoOn]).toEqual([true, false]);
  await until(() => expect(ending.canGoOn).toBe(true));
  expect([ride.isProcessingComplete, wentTo.mock.calls]).toEqual([true, []]);
  ending.goOn();
  await pass(0);
  expect(wentTo).toHaveBeenCalledExactlyOnceWith('calendar', undefined);
  service().faults.clear();
  // The analysis resumes once the service answers, finds that the rider has left and begins no
  // survey, so the count stays at 1.
  await pass(60);
  expect([wentTo.mock.calls.length, survey.surveySection]).toEqual([1, null]);
});

test('a ramp test without power warns first, and its intro can be cancelled', async () => {
  const { prompts, wentTo } = await openPlayer(await mount(), { id: RAMP_TEST_ID });
  expect(prompts.title).toBeNull();
  prompts.noPowerWarning!.secondaryAction();
  expect(prompts.title).toBe('Assess Your Fitness');
  prompts.press('Cancel');
  expect(wentTo).toHaveBeenCalledOnce();
});

test('a refused password signs the rider out only after the ride, which goes up at the next sign-in', async () => {
  const { device, visit, ride, prompts, wentTo, told } = await rideAndPressBack({ isOnline: true });
  const { login, credentials, sync } = device;
  service().faults.set('*', { status: 401 });
  // A request has to fail with 401 before the credentials count as refused, so one is made here
  // while the end prompt is still open.
  await expect(device.client.get('v4/members')).rejects.toThrow('401');
  await until(() => expect(credentials.isRefused).toBe(true));
  prompts.press('Save & Close');
  await until(() => expect(wentTo).toHaveBeenCalledWith('calendar', undefined));
  expect(told.mock.calls[0]).toEqual([
    'Your ride has been saved',
    'It will be uploaded as soon as possible.',
    'checkmark',
  ]);
  expect(login.isLoggedIn).toBe(true);
  visit.dispose();
  await until(() => expect(login.isLoggedIn).toBe(false));
  expect(login.error?.message).toContain('You were logged out');

  service().faults.clear();
  // Neither the login nor the sync is awaited directly; `until` keeps requests and fake timers
  // going while they finish.
  void login.login('robin', robin.password);
  await until(() => expect(login.isLoggedIn).toBe(true));
  void sync.syncFull();
  const onService = () => activitiesOf({ data: service().data, memberId: robin.member.Id }).get(ride.rideGuid!);
  await until(() => expect(onService()).toBeDefined());
});
