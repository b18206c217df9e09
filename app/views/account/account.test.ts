/*
 * Tests the account view model on a test device that talks to a test web service, from an edit in
 * the form to what the service holds in the end. Each test opens its own device through
 * openAccount, changes the form, and confirms with the method that the screen would call. Local
 * results are checked as soon as that call has finished. A change reaches the service later, so
 * arrives polls for it.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { utcNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource, GenderId, ProgressionId } from '@app/core/enumerations';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';
import { robin, sentRide, serviceForEachTest } from '@testing/service';
import { syncFully } from '@testing/synchronisation';
import { openTestDevice, type TestDeviceOptions } from '@testing/testDevice';
import { expect, it, onTestFinished, vi } from 'vitest';
import { AccountViewModel } from './AccountViewModel';

const { current, call, read } = serviceForEachTest();
const onService = () => current.service.accounts.members.get(robin.member.Id);
/**
 * Polls for up to ten seconds, and compares only the fields that are given. A field that must stay
 * unchanged has to be listed with its old value, or nothing checks it.
 */
const arrives = (fields: object) => vi.waitFor(() => expect(onService()).toMatchObject(fields), 10_000);

/**
 * Logs the rider in before the view model is built, since the view model works on the member of
 * that login. Each call gives a separate device and form.
 */
async function openAccount(options?: TestDeviceOptions) {
  const device = await openTestDevice(current.service.apiAddress, undefined, options);
  await device.login.login('robin', robin.password);
  const account = device.container.build(AccountViewModel);
  // Runs after a failed test too, so a device does not go on talking to the service once its test
  // is over.
  onTestFinished(() => device.network.setConnected(false));
  // An error is a pair with the message in second place. The result is the first message, or
  // undefined for a field without errors.
  const errorOf = (field: string) => account.form.getErrors(field)[0]?.[1];
  return { device, account, form: account.form, errorOf };
}

it('saves each field by itself, and leaves out what is wrong or not confirmed', async () => {
  const { account, form, errorOf } = await openAccount();
  // Typed but never confirmed, so the service must still hold 245 at the end, even though other
  // fields are saved after it.
  form.updateModel('ftp', 300);
  form.updateModel('lastName', '');
  await account.leave('lastName');
  form.updateModel('firstName', 'Robyn');
  await account.leave('firstName');
  await account.pick('isPrivate', !robin.member.IsPrivate);
  await account.pick('tzdbIdentifier', 'Asia/Tokyo');
  // Months count from zero: month 1 is February, which is why 1990-02-28 is expected below.
  await account.pickBirthDate({ year: 1990, month: 1, day: 28 });

  expect([account.isSaved('firstName'), account.isSaved('lastName')]).toEqual([true, false]);
  expect(errorOf('lastName')).toBe('Must enter a Last Name');
  await arrives({
    FirstName: 'Robyn',
    IsPrivate: !robin.member.IsPrivate,
    TzdbIdentifier: 'Asia/Tokyo',
    DateOfBirth: '1990-02-28T00:00:00.000Z',
    LastName: 'Alder',
    Ftp: 245,
  });
});

it('gives a field what is stored when the rider takes back what was typed', async () => {
  const { account, form } = await openAccount();
  form.updateModel('firstName', 'Robinx');
  // The elements are evaluated in order. The first call restores the stored name and returns true;
  // the second finds nothing to take back and returns false, which is what lets the next Escape
  // leave the screen.
  expect([account.takeBack('firstName'), form.firstName, account.takeBack('firstName')]).toEqual([
    true,
    robin.member.FirstName,
    false,
  ]);
});

it('shows what is stored after a save that failed, and names a full disk', async () => {
  const { device, account, form } = await openAccount();
  const save = vi.spyOn(device.members, 'updateWithCompositePromises');
  // Both promises of the result reject with the same error, so the save fails whichever of them
  // the caller waits for.
  save.mockImplementation(() => {
    const failing = Promise.reject(new SqliteError('database or disk is full', DISK_FULL));
    return { save: failing, aggregate: failing };
  });
  const told = vi.spyOn(device.container.get(BannerService).error, 'show');
  // Read before the edits, because the form has to return to exactly these values after the failed
  // saves.
  const { weight, birthDate } = form;
  form.updateModel('weight', 99);
  await account.leave('weight');
  await account.pickBirthDate({ year: 1990, month: 1, day: 28 });
  expect([form.weight, form.birthDate, form.isDirty]).toEqual([weight, birthDate, false]);
  expect(told).toHaveBeenCalledWith('There is no space left on this device. Free some space, then try again.');
});

it('keeps what is being typed through a synchronisation, and follows the other fields', async () => {
  const { device, account, form } = await openAccount();
  form.updateModel('firstName', 'Ro');
  // Changes both names on the service, as another device might. Only the first name is being typed
  // here, so it keeps 'Ro' in the form while the member already has 'Bobbie'.
  current.service.accounts.update(robin.member.Id, { FirstName: 'Bobbie', LastName: 'Birch' });
  await device.sync.syncMember();
  expect([account.member.firstName, form.firstName, form.lastName]).toEqual(['Bobbie', 'Ro', 'Birch']);

  // Nothing has left the field, so it is the disposal that saves the typed name. It must send that
  // one field only, or 'Birch' would be overwritten.
  account.dispose();
  await arrives({ FirstName: 'Ro', LastName: 'Birch' });
});

it('sends an FTP that was confirmed offline later, with its source, and asks for an adaptation', async () => {
  const { device, account, form, errorOf } = await openAccount();
  // Replaces the getter, so that the rider counts as having a plan without one being created.
  vi.spyOn(device.container.get(CustomPlansService), 'hasCurrentOrFuturePlans', 'get').mockReturnValue(true);
  device.network.setConnected(false);
  // One above the upper limit of 1000, so the error appears and the member keeps 245.
  form.updateModel('ftp', 1001);
  await account.confirmFtp();
  expect([errorOf('ftp'), account.member.ftp]).toEqual(['FTP must be between 1 - 1000', 245]);

  form.updateModel('ftp', 260);
  expect(account.hasUnconfirmedFtp).toBe(true);
  // Not awaited at once: the FTP must stop counting as unconfirmed as soon as the call is made,
  // not when the save has finished.
  const saving = account.confirmFtp();
  expect(account.hasUnconfirmedFtp).toBe(false);
  await saving;
  // The whole list is compared, so this also shows that the rejected 1001 gave no notice.
  expect(device.notices.map(({ title }) => title)).toEqual(['FTP Synced Locally']);
  await vi.waitFor(() => expect(device.settings.value(MemberSettingKey.NeedsAdaptation)).toBe(true));
  device.network.setConnected(true);
  await arrives({ Ftp: 260, FtpSource: FitnessThresholdSource.ManualProfile });
});

it('shows the levels that the web service lowers for a higher FTP', async () => {
  // Anaerobic, at level 5.3.
  const DateTime = utcNow().subtract(2, 'days').toISOString();
  // Goes straight to the service, so the level exists there first and has to be synchronised and
  // loaded before the device can show it.
  await call('PUT', 'v4/workoutrecords', sentRide({ WorkoutId: 20602, DateTime }));
  const { device, account, form } = await openAccount();
  await device.sync.syncRungmarks();
  const levels = device.container.get(CyclingRungmarkService);
  await levels.load();
  expect(levels.levelIn(ProgressionId.Anaerobic)).toBe(5.3);

  form.updateModel('ftp', 300);
  await account.confirmFtp();
  await vi.waitFor(() => expect(levels.levelIn(ProgressionId.Anaerobic)).toBeLessThan(5), 10_000);
  // Compares the device with the service, so a level that the device had merely worked out for
  // itself would not be enough unless it matched.
  expect(await read(`v1/cyclingrungmarks?ids=${ProgressionId.Anaerobic}`)).toMatchObject([
    { rungmark: levels.levelIn(ProgressionId.Anaerobic) },
  ]);
});

it('shows the weight in the chosen unit, and keeps kilograms', async () => {
  const { account, form } = await openAccount();
  form.updateModel('weight', 70);
  await account.leave('weight');
  await account.pickUnits(false);
  // 70 kg times 2.20462 is 154.32, shown as 154.3. The stored weight must stay exactly 70, not the
  // rounded pounds converted back.
  expect([form.weight, account.member.weightKg]).toEqual([154.3, 70]);

  form.updateModel('weight', 165.5);
  await account.leave('weight');
  expect(form.dirtyKeys).toEqual([]);
  // 165.5 lb divided by 2.20462 is about 75.07 kg. A precision of 1 allows a difference of less
  // than 0.05.
  await arrives({ IsMetric: false, WeightKg: expect.closeTo(75.07, 1) });
});

// Month 1 with day 31 stands for 31 February. A date without a year is unfinished rather than
// wrong, so it gives no error, but it is not saved either.
it.each([
  ['does not exist', { year: 1990, month: 1, day: 31 }, 'Date of Birth must be a valid date'],
  ['is still to come', { year: 3000, month: 1, day: 1 }, 'Date of Birth must be a valid date'],
  ['is not fully picked', { year: null, month: 1, day: 1 }, undefined],
])('does not save a date of birth that %s', async (_, date, error) => {
  const { account, errorOf } = await openAccount();
  const before = account.member.dateOfBirth;
  await account.pickBirthDate(date);
  expect([errorOf('dateOfBirth'), account.member.dateOfBirth]).toEqual([error, before]);
});

it("saves a gender in the rider's own words only with those words", async () => {
  const { device, account, form, errorOf } = await openAccount();
  // The list of genders comes with the synchronisation, so Custom can be picked only after it has
  // arrived.
  await syncFully(device);
  await vi.waitFor(() => expect(account.genders.map(({ id }) => id)).toContain(GenderId.Custom));
  await account.pickGender(GenderId.Custom);
  // Leaves the field while it is empty. The gender must not be saved alone, so the member keeps
  // the old one.
  await account.leaveGenderIdentity();
  expect(errorOf('genderCustomText')).toBe('Gender Identity is required for your current Gender selection');
  expect(account.member.genderId).toBe(robin.member.GenderId);

  // The spaces around the word are there to be trimmed. The text is stored as a member setting,
  // while the gender itself belongs to the member.
  form.updateModel('genderCustomText', ' Agender ');
  await account.leaveGenderIdentity();
  expect(device.settings.value(MemberSettingKey.GenderCustomText)).toBe('Agender');
  await arrives({ GenderId: GenderId.Custom });

  form.updateModel('genderCustomText', 'Genderfluid');
  account.dispose();
  await vi.waitFor(() => expect(device.settings.value(MemberSettingKey.GenderCustomText)).toBe('Genderfluid'));
}, 60_000);
