// @vitest-environment document
import { BannerService } from '@app/components/banners/BannerService';
import { OverlayContainer } from '@app/components/overlay/OverlayContainer';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { dayIdOf, todayOf } from '@app/core/dates/StoredDay';
import { CustomPlanVolume, FtpEvaluationMode, WeekDay } from '@app/core/enumerations';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import { convertFetchedPlanToSchedulingBlocks } from '@app/domain/plans/custom/weeklyTemplates';
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { planInput } from '@testing/planPreviews';
import { serviceForEachTest } from '@testing/service';
import { rowsOf, signedInDevice, untilIdle } from '@testing/synchronisation';
import axios from 'axios';
import { afterEach, expect, it, vi } from 'vitest';
import { CustomPlanBlockAnnotationWrapper } from './CustomPlanBlockAnnotation';
import { parsePlanName } from './useSchedulingBlockUpdateForm';

// The simulated page has another origin than the service, so its own requests would be refused.
axios.defaults.adapter = 'http';
/**
 * Lookups that depend on answers of the service get thirty seconds, because the testing library
 * gives up after one second by default.
 */
const PATIENTLY = { timeout: 30_000 };

const { current } = serviceForEachTest();
afterEach(cleanup);

/** Saves a plan that begins in two weeks and whose first block has a volume of its own, and edits its build block. */
async function editBuildBlock() {
  const device = await signedInDevice(current.service.apiAddress);
  const blueprint = device.container.get(BlueprintService);
  // A Monday at least a week ahead, so the whole plan lies in the future.
  const startDate = todayOf().startOf('isoWeek').add(2, 'weeks');
  await blueprint.savePlan({
    input: planInput({
      startDate,
      noGoalEvents: { end: startDate.clone().add(27, 'weeks') },
      volumeChanges: [{ start: startDate, end: startDate.clone().add(3, 'weeks'), change: CustomPlanVolume.Low }],
      ftpEvaluationMode: FtpEvaluationMode.Automatic,
    }),
  });
  // Reloads the list of plans, from which the id of the saved plan is then taken.
  await blueprint.refresh();
  const customPlanId = blueprint.getExistingPlans()[0]!.id;

  // Reads the plan as the service has it. Waiting until the device is idle and resetting the
  // client's cache come first, so that the result does not come from data the device held before
  // the save.
  const read = async () => {
    await untilIdle(device);
    device.client.resetCache();
    const plan = await blueprint.fetchCustomPlan(customPlanId);
    const block = convertFetchedPlanToSchedulingBlocks(plan).find(({ title }) => title === 'Build Phase 1')!;
    const [first, last] = [dayIdOf(block.dates.from), dayIdOf(block.dates.to)];
    // The first ten characters of WeekOf are compared as text with the block's first and last day.
    // That gives the order of dates because both have the year first and the same length.
    const otherWeeks = plan.Weeks.filter(({ WeekOf }) => WeekOf.slice(0, 10) < first || WeekOf.slice(0, 10) > last);
    // Both bounds get the same shift and scale, to match the numbers in the date column. NOT
    // BETWEEN leaves out rows that fall exactly on a bound, so these count as part of the block.
    const ticks = `((${block.dates.from.valueOf()} + 62135596800000) * 10000)`;
    const end = `((${block.dates.displayedToDate.valueOf()} + 62135596800000) * 10000)`;
    const otherDays = await rowsOf(
      device,
      `SELECT * FROM PlannedActivity WHERE date NOT BETWEEN ${ticks} AND ${end} ORDER BY id`,
    );
    return { input: plan.Input, block, otherWeeks, otherDays };
  };
  // Taken before any edit, as the reference for what a save must leave alone.
  const before = await read();
  render(
    <ContainerProvider container={device.container}>
      {() => (
        <OverlayProvider>
          <CustomPlanBlockAnnotationWrapper customPlanId={customPlanId} blockStart={before.block.dates.from} />
          <PickerContainer />
          <OverlayContainer />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  // This heading appears once the plan is fetched and its block found. From here on the tests can
  // use lookups that do not wait, as canUpdate and moveRide do.
  await screen.findByText('Plan Phase Adjustments', {}, PATIENTLY);
  return { device, blueprint, customPlanId, before, read };
}

const press = async (role: string, name: string | RegExp) =>
  fireEvent.click(await screen.findByRole(role, { name }, PATIENTLY));
/**
 * A button without the aria-disabled attribute counts as enabled.
 */
const canUpdate = () => screen.getByRole('button', { name: 'Update' }).getAttribute('aria-disabled') !== 'true';

/**
 * Moves a ride by keyboard: the first space picks the card up, each arrow moves it by a day, and
 * the last space drops it. The day must hold exactly one ride, since getByRole throws on none and
 * on several.
 */
function moveRide(day: string, ...arrows: string[]): void {
  const card = within(screen.getByRole('group', { name: day })).getByRole('group', { name: /^Ride/ });
  for (const key of [' ', ...arrows, ' ']) fireEvent.keyDown(card, { key });
}

/**
 * Goes through the confirmation and waits for the given text, so a test can expect an error
 * message in place of the usual one.
 */
async function save(outcome: string | RegExp = 'Saved'): Promise<void> {
  // The button is disabled until a preview has ended.
  await waitFor(() => expect(canUpdate()).toBe(true), PATIENTLY);
  await press('button', 'Update');
  await press('button', 'Save');
  await screen.findByText(outcome, {}, PATIENTLY);
}

it("changes one block's plan, volume and days, and nothing else of the plan", async () => {
  const { before, read } = await editBuildBlock();
  // Any option but the present one will do, as picking the present plan asks for no preview.
  const other = before.block.planOptions.find(({ id }) => id !== before.block.planId)!;
  expect(canUpdate()).toBe(false);

  await press('button', /^Training Plan/);
  await press('radio', other.name);
  await press('button', 'Plan Volume Mid Volume');
  await press('radio', 'High Volume');
  // The field shows the new volume once the preview has replaced the blocks. Rides moved earlier
  // would be lost in that replacement.
  await screen.findByRole('button', { name: 'Plan Volume High Volume' }, PATIENTLY);
  moveRide('Tuesday', 'ArrowUp');
  // Saturday then has two rides, and both must be there when the block is opened again.
  moveRide('Sunday', 'ArrowUp');
  await save();

  const { input, block, otherWeeks, otherDays } = await read();
  const chosen = block.planOptions.find(({ id }) => id === block.planId)!;
  expect(block.volume).toBe(CustomPlanVolume.High);
  // The short name must survive the change of volume: the family picked by the rider stays, and
  // its version for the high volume is selected.
  expect(parsePlanName(chosen.name)).toEqual({ ...parsePlanName(other.name), volume: 'High Volume' });
  // Each activity remembers the weekday it came from, which shows that Monday now holds Tuesday's
  // ride and Saturday holds its own and Sunday's.
  expect(block.weekdays).toMatchObject({
    monday: [{ originalWeekday: WeekDay.Tuesday }],
    tuesday: [],
    saturday: [{ originalWeekday: WeekDay.Saturday }, { originalWeekday: WeekDay.Sunday }],
    sunday: [],
  });
  expect(input.trainingDayChanges).toHaveLength(1);
  // Undoes the expected edits on a copy: the first volume change is the one the plan was saved
  // with, and the others are emptied. What remains must equal the old input as text, including the
  // order of its fields.
  const edited = { volumeChanges: input.volumeChanges.slice(0, 1), planChanges: [], trainingDayChanges: [] };
  expect(JSON.stringify({ ...input, ...edited })).toBe(JSON.stringify(before.input));
  expect(otherWeeks).toEqual(before.otherWeeks);
  // Without this, two empty results would pass the next comparison and prove nothing.
  expect(otherDays.length).toBeGreaterThan(40);
  expect(otherDays).toEqual(before.otherDays);
});

it('saves another way to assess the FTP without laying the block out anew, and keeps a new name from elsewhere', async () => {
  const { device, blueprint, customPlanId, read } = await editBuildBlock();
  // The rename goes straight to the service, so the open form still holds the old name when it
  // saves.
  await device.client.post(`v2/blueprint/custom-plan-name?customPlanId=${customPlanId}`, { updatedName: 'Winter' });
  // The spy still calls the real method; it only records whether the block was sent for a rebuild.
  const rebuild = vi.spyOn(blueprint, 'updateCustomPlan');
  moveRide('Tuesday', 'ArrowUp');
  expect(canUpdate()).toBe(true);
  // Moving the ride back gives the days that were fetched, so there is nothing left to save.
  moveRide('Monday', 'ArrowDown');
  expect(canUpdate()).toBe(false);

  await press('radio', 'Ramp Tests');
  await save();
  expect(canUpdate()).toBe(false);
  expect(rebuild).not.toHaveBeenCalled();
  const { input } = await read();
  expect(input).toMatchObject({ name: 'Winter', ftpEvaluationMode: FtpEvaluationMode.Testing });

  // Another writer sets the mode back while the form still shows ramp tests. The form has not
  // touched the mode since its last save, so saving a moved ride must keep the other writer's
  // value.
  const later = { ...input, ftpEvaluationMode: FtpEvaluationMode.Automatic };
  await blueprint.updateCustomPlanFtpEvaluationMode({ customPlanId, plan: { Input: later } });
  moveRide('Tuesday', 'ArrowUp');
  await save();
  expect((await read()).input.ftpEvaluationMode).toBe(FtpEvaluationMode.Automatic);
});

it('tells the rider of a failed preview and a failed save, and keeps the edits', async () => {
  const { device, blueprint, read } = await editBuildBlock();
  const banner = vi.spyOn(device.container.get(BannerService).calendar, 'show');
  // Only the first call of each method fails; later calls reach the real one, which lets the
  // second save succeed.
  vi.spyOn(blueprint, 'previewPlan').mockRejectedValueOnce(new Error('No preview'));
  vi.spyOn(blueprint, 'updateCustomPlan').mockRejectedValueOnce(new Error('The plan was refused'));
  moveRide('Tuesday', 'ArrowUp');

  await press('button', 'Plan Volume Mid Volume');
  await press('radio', 'Low Volume');
  // The failed preview changes no form data, so the volume stays at mid and the moved ride stays
  // moved.
  await waitFor(() => expect(banner).toHaveBeenCalledWith('An error occurred updating your plan', true));
  await save('The plan was refused');
  // Saving again needs no new edit, because a refused save is not recorded as saved.
  await save();
  expect((await read()).block).toMatchObject({ volume: CustomPlanVolume.Mid, weekdays: { tuesday: [] } });
});

// The names cover a volume after a dash, a volume after a plain space, and no volume at all.
it.each([
  ['Example Build - Mid Volume', 'Example Build', 'Mid Volume', 'build'],
  ['Example Specialty High Volume', 'Example Specialty', 'High Volume', 'specialty'],
  ['Base Plan', 'Base Plan', '', 'base'],
])('takes the name "%s" apart', (name, shortName, volume, phase) => {
  expect(parsePlanName(name)).toEqual({ shortName, volume, phase });
});
