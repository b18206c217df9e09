/*
 * Rides a workout with an emulated Bluetooth trainer and checks both directions: the readings that
 * the page shows and the service stores, and the commands that reach the trainer. `openRide`
 * brings a test to a running ride and hands back `rideOn`, which lets ride time pass, and `save`,
 * which ends the ride and reads it from the service, so it comes last. In between, the tests
 * change the trainer's fields or its connection, and wait for the page to follow before the next
 * change.
 */
import { asBytes, toHexString } from '@app/devices/ble/gatt/bytes';
import { noor, robin } from '@testing/service';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test } from 'vitest';
import { Application, PAGES, signIn } from './application';
import { button } from './controls';
import { openDevices } from './devices';
import { EmulatedTrainer } from './EmulatedTrainer';
import { eventually } from './eventually';
import { chooseFromWorkoutMenu, finishTour, loadWorkout } from './player';
import { ridesOnService, secondsRidden } from './rides';

let application: Application;
// On Linux, Chromium offers Web Bluetooth only on request.
beforeAll(async () => void (application = await Application.start(PAGES, ['--enable-features=WebBluetooth'])));
afterEach(() => application.putDevicesAway());
afterAll(() => application?.stop());

/**
 * The page finds the workout by its name and the service finds its rides by the id, so both must
 * belong to the same workout.
 */
const WORKOUT = { name: 'Ridge Walk', id: 20402 };

/** Pairs a trainer whose rider pedals at 187 W, and opens the workout. */
async function openRide(username: string, name?: string) {
  // A bare page is opened first, so that the trainer stands beside it before `goto` loads the
  // application.
  const page = await (await application.newDevice('tablet')).context.newPage();
  const trainer = await EmulatedTrainer.standBeside(page, name);
  // Registered before the remaining steps, so the trainer is also switched off when one of them
  // fails.
  onTestFinished(() => trainer.switchOff());
  await page.goto(application.service.address);
  await signIn(page, username);
  await openDevices(page);
  trainer.watts = 187;
  await page.getByTestId('bluetoothSearchButton').click();
  await page.getByTestId(`${trainer.name}WattsCard`).getByText('187').waitFor();
  await loadWorkout(page, WORKOUT.name);
  await finishTour(page);

  const rideOn = async (seconds: number) => {
    // Counts from the seconds already ridden: from 12, `rideOn(2)` waits for 14. A ride that stays
    // paused never gets there, so this also shows that it has resumed.
    const from = await secondsRidden(page);
    await eventually(() => secondsRidden(page)).toBeGreaterThanOrEqual(from + seconds);
  };
  /** Ends the ride, and gives its watts without repetitions. */
  async function save(rider: typeof robin) {
    await chooseFromWorkoutMenu(page, 'End Workout');
    await button(page, 'Save & Close').click();
    const rides = () => ridesOnService(application, rider, WORKOUT.id);
    // Polls until the ride has reached the service. Exactly one is expected, which holds because
    // each test rides as a different rider.
    await eventually(rides).toHaveLength(1);
    const { data } = (await rides())[0]!;
    const watts = data.workoutDataPoints.map(({ w }) => w);
    // Keeps a value only where it differs from the one before: 187, 187, null, null, 203 becomes
    // 187, null, 203. The first is compared with undefined, and so stays even if it is null.
    return watts.filter((each, tick) => each !== watts[tick - 1]);
  }
  return { page, trainer, rideOn, save };
}

test('a trainer from the chooser is ridden, drops out, returns by itself or with one press, and leaves gaps', async () => {
  const { page, trainer, rideOn, save } = await openRide('robin');
  const power = () => page.getByTestId('powerStat').textContent();
  const holdsTheTarget = async () => {
    // The target is read anew on each try, as the workout may change it while the test waits.
    const target = Number(await page.getByTestId('targetStat').textContent());
    return trainer.commands.at(-1) === toHexString([0x05, ...asBytes(target, 2)]);
  };
  await rideOn(2);
  await eventually(power).toBe('187');
  await eventually(holdsTheTarget).toBe(true);
  expect(trainer.commands.slice(0, 2)).toEqual(['00', '07']);

  await trainer.dropOut();
  await eventually(power).toBe('--');
  // After two seconds without readings the ride pauses by itself, and pedalling resumes it.
  await button(page, 'pause workout').waitFor({ state: 'hidden' });

  // New watts are set before the trainer returns, so a leftover 187 cannot pass for a fresh
  // reading.
  trainer.watts = 203;
  trainer.comeBack();
  await eventually(power).toBe('203');
  await eventually(holdsTheTarget).toBe(true);
  expect(trainer.commands.slice(0, 2)).toEqual(['00', '07']);
  await rideOn(2);

  await trainer.beForgotten();
  await trainer.dropOut();
  const notice = page.getByRole('alert', { name: trainer.name });
  await notice.waitFor();
  trainer.watts = 221;
  trainer.comeBack();
  await notice.getByRole('button', { name: 'Choose Again' }).click();
  await notice.waitFor({ state: 'hidden' });
  await eventually(power).toBe('221');
  await rideOn(2);
  // Each drop-out must be stored as null. Watts carried over from before a gap would remove the
  // null between two values.
  expect(await save(robin)).toEqual([187, null, 203, null, 221]);
});

test('a KICKR in its standard mode comes through a drop-out and a spindown with that mode alone', async () => {
  const { page, trainer, rideOn, save } = await openRide('noor', 'KICKR CORE 5F77');
  const commandsAfterHandshake = () => trainer.commands.filter((command) => !/^(20 EE FC|00|07)$/.test(command));
  await rideOn(1);
  await button(page, /Paired/).click();
  await button(page, 'Standard').click();
  await button(page, 'close quick actions screen').click();
  await eventually(() => trainer.commands.at(-1)).toBe('41 03');
  await trainer.dropOut();
  await button(page, 'pause workout').waitFor({ state: 'hidden' });
  trainer.comeBack();
  await rideOn(2);

  Object.assign(trainer, { watts: 0, rpm: 0 });
  await button(page, 'pause workout').waitFor({ state: 'hidden' });
  // Taken once the ride has paused, so any second counted during the spindown would show in the
  // comparison below.
  const standsAt = await secondsRidden(page);
  await button(page, /Paired/).click();
  await button(page, 'calibrate Smart Trainer').click();
  // These watts occur nowhere else in the test, so a 333 in the saved ride could only come from
  // the spindown.
  Object.assign(trainer, { watts: 333, rpm: 110, kph: 38 });
  await page.getByText('Stop Pedaling').waitFor();
  Object.assign(trainer, { watts: 0, rpm: 0, kph: 5 });
  trainer.endSpindown(14_000);
  await button(page, 'Finish').click();
  await button(page, 'close quick actions screen').click();
  expect(await secondsRidden(page)).toBe(standsAt);
  // Sets ignore order and repetition, so the mode may be sent again after the drop-out, but a
  // command besides these two and the filtered ones fails the test.
  expect(new Set(commandsAfterHandshake())).toEqual(new Set(['41 03', '49']));

  Object.assign(trainer, { watts: 187, rpm: 90, kph: 30 });
  await rideOn(2);
  expect(await save(noor)).not.toContain(333);
});
