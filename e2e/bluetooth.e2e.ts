import { asBytes, toHexString } from '@app/devices/ble/gatt/bytes';
import { robin } from '@testing/service';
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

const WORKOUT = { name: 'Ridge Walk', id: 20402 };

test(
  'a trainer from the chooser is ridden, drops out, returns by itself, and leaves a gap',
  { timeout: 120_000 },
  async () => {
    const page = await (await application.newDevice('tablet')).context.newPage();
    const trainer = await EmulatedTrainer.standBeside(application.browser, page);
    onTestFinished(() => trainer.switchOff());
    await page.goto(application.service.address);
    await signIn(page);
    await openDevices(page);
    trainer.watts = 187;
    await page.getByTestId('bluetoothSearchButton').click();
    await page.getByTestId(`${trainer.name}WattsCard`).getByText('187').waitFor();

    await loadWorkout(page, WORKOUT.name);
    await finishTour(page);
    const power = () => page.getByTestId('powerStat').textContent();
    const rideOn = async (seconds: number) => {
      const from = await secondsRidden(page);
      await eventually(() => secondsRidden(page)).toBeGreaterThanOrEqual(from + seconds);
    };
    const holdsTheTarget = async () => {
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

    trainer.watts = 203;
    trainer.comeBack();
    await eventually(power).toBe('203');
    await eventually(holdsTheTarget).toBe(true);
    expect(trainer.commands.slice(0, 2)).toEqual(['00', '07']);
    await rideOn(2);

    await chooseFromWorkoutMenu(page, 'End Workout');
    await button(page, 'Save & Close').click();
    const rides = () => ridesOnService(application, robin, WORKOUT.id);
    await eventually(rides).toHaveLength(1);
    const watts = (await rides())[0].data.workoutDataPoints.map(({ w }) => w);
    expect(watts.filter((each, tick) => each !== watts[tick - 1])).toEqual([187, null, 203]);
  },
);
