import { type RunningService, startService } from '@service/startService';
import { sam } from '@testing/service';
import { newTestDisk, openTestDevice } from '@testing/testDevice';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { RidesUnderWay } from '../rides/RidesUnderWay';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { HowWouldYouLikeToTrain } from '../settings/MemberSettings';

let service: RunningService;
beforeAll(async () => {
  service = await startService({ port: 0 });
});
afterAll(() => service.stop());

async function openWith(link: string | null = null) {
  let open = (_link: string): void => undefined;
  const links = {
    getInitialLink: () => link,
    addListener: (listener: typeof open) => void (open = listener),
  };
  const device = await openTestDevice(service.apiAddress, await newTestDisk(), { links });
  const navigate = async () => {
    await device.initialRoute.navigateToInitialRoute();
    return device.shown.at(-1);
  };
  return { ...device, navigate, openLink: (url: string) => open(url) };
}

it('leads through login and onboarding to the screen that fits the rider', async () => {
  const { login, navigate, onboarding, settings, members } = await openWith();
  expect(await navigate()).toEqual(['login']);
  await login.login('robin', 'up-the-long-hill');
  expect(await navigate()).toEqual(['onboarding']);
  await onboarding.completeOnboarding();
  expect(await navigate()).toEqual(['ondeck']);
  await settings.addOrUpdate(MemberSettingKey.ShowOnboardingNotification, true);
  expect(await navigate()).toEqual(['getting-started']);
  await settings.addOrUpdate(MemberSettingKey.HowWouldYouLikeToTrain, HowWouldYouLikeToTrain.Ondeck);
  expect(await navigate()).toEqual(['ondeck']);
  await settings.addOrUpdate(MemberSettingKey.ShowOnboardingNotification, false);
  await settings.addOrUpdate(MemberSettingKey.HasInternalActivity, true);
  expect(await navigate()).toEqual(['career']);

  void login.logout();
  expect(await navigate()).toEqual(['login']);
  await login.login('noor', 'down-the-far-side');
  expect([await navigate(), members.current?.id]).toEqual([['onboarding'], 1002]);
});

it('keeps a link until login and onboarding are done, and opens later ones at once', async () => {
  const { login, navigate, onboarding, openLink, shown } = await openWith('velantor://workoutPlayer/12');
  await navigate();
  await login.login('robin', 'up-the-long-hill');
  expect(await navigate()).toEqual(['onboarding']);
  await onboarding.completeOnboarding();
  expect(await navigate()).toEqual([{ name: 'ondeck' }, { name: 'workout-player', params: { id: 12 } }]);
  expect(await navigate()).toEqual(['ondeck']);
  openLink('velantor://calendar');
  expect(shown.at(-1)).toEqual(['calendar']);
});

it('keeps a link that is opened during the onboarding, a ride or a sign-out', async () => {
  const { login, navigate, onboarding, openLink, shown, container } = await openWith();
  await login.login('robin', 'up-the-long-hill');
  expect(await navigate()).toEqual(['onboarding']);
  openLink('velantor://devices');
  expect(shown.at(-1)).toEqual(['onboarding']);
  await onboarding.completeOnboarding();
  expect(await navigate()).toEqual(['devices']);

  const rides = container.get(RidesUnderWay);
  rides.setPlayerOpen(true);
  openLink('velantor://calendar');
  openLink('velantor://workoutPlayer/12');
  expect(shown.at(-1)).toEqual(['devices']);
  rides.setPlayerOpen(false);
  expect(shown.slice(-2)).toEqual([['devices'], ['workout-player', { id: 12 }]]);

  rides.setPlayerOpen(true);
  openLink('velantor://calendar');
  void login.logout();
  rides.setPlayerOpen(false);
  expect(shown.at(-1)).toEqual(['login']);
});

it("leaves a member's choices alone on a further device", async () => {
  const devices = [await openWith(), await openWith()];
  for (const { login, onboarding, members, sync } of devices) {
    await login.login('noor', 'down-the-far-side');
    await onboarding.completeOnboarding();
    if (members === devices[0]!.members) await members.update({ isWorkoutTextHidden: true });
    await sync.syncMember();
    expect(service.accounts.members.get(1002)).toMatchObject({ IsWorkoutTextHidden: true });
  }
});

it('introduces the calendar to a new rider who has changed a setting before', async () => {
  const { login, onboarding, members, settings, sync } = await openWith();
  await login.login('sam', sam.password);
  await members.update({ isMetric: false });
  await sync.syncMember();
  await onboarding.completeOnboarding();
  expect(settings.value(MemberSettingKey.CalendarShowIntro)).toBe(true);
  await sync.syncMember();
  expect(service.accounts.members.get(sam.member.Id)?.LastAppContact).toEqual(expect.any(String));
});
