// A trainer that takes commands through its maker's control point and the standard one.

import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import { ScriptedDualTrainer } from '@testing/bluetooth/makersTrainers';
import { mountWithBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import { pass, ridersForFile } from '@testing/controlledRides';
import { configure } from 'mobx';
import { describe, expect, test } from 'vitest';

// With this setting MobX reports a change of observable state outside an action even when nothing
// observes it.
configure({ enforceActions: 'always' });
const { mount } = ridersForFile();
const HANDSHAKE = ['unlock', 'take control', 'start'];

describe.each(['KICKR CORE 5F77', '1UPUSA 77'])('%s', (name) => {
  // Pairs the trainer and keeps it reporting twice a second. Four seconds later the orders of the
  // connection phase are forgotten, so `loads` tells only what comes afterwards, without the
  // handshake and with repeats counted once.
  async function paired() {
    const trainer = new ScriptedDualTrainer(name);
    const { devices, pair } = await mountWithBluetooth(mount);
    const device = await pair(trainer);
    setInterval(() => trainer.report(), 500);
    await pass(4);
    trainer.forgetWrites();
    const loads = () => [...new Set(trainer.orders.filter((order) => !HANDSHAKE.includes(order)))];
    return { trainer, device, choice: devices.trainerModes.getUserConfiguration(device)!, loads };
  }

  test.each([
    [TrainerMode.Erg, /^\d+ W$/],
    [TrainerMode.Resistance, /^resistance 0.40$/],
    [TrainerMode.Standard, /^level 5$/],
  ])('comes back from a drop-out to mode %i alone', async (mode, order) => {
    const { trainer, choice, loads } = await paired();
    // Resistance and level are both set before the mode is chosen, so a value restored for the
    // wrong mode would turn up as a second entry in `loads`.
    choice.useResistance(0.4);
    choice.useStandard(StandardLevel.Five);
    choice.useMode(mode);
    await pass(1);
    trainer.dropOut();
    await pass(3);
    trainer.forgetWrites();
    trainer.comeBack();
    await pass(12);
    expect(loads()).toEqual([expect.stringMatching(order)]);
  });

  test('is told nothing during a spindown, even if it takes control away', async () => {
    const { trainer, device, loads } = await paired();
    trainer.answerDelay = 1500;
    // Two targets and the calibration are requested without a pause while answers are slow, yet
    // the spindown has to be the last order.
    for (const targetWatts of [100, 110]) device.compositeDevice.setTrainerMode({ mode: TrainerMode.Erg, targetWatts });
    void device.requestCalibration();
    await pass(4);
    expect(device.isCalibrationReady).toBe(true);
    expect(trainer.orders.at(-1)).toBe('spindown');
    trainer.forgetWrites();
    trainer.revokeControl();
    await pass(12);
    // This looks at `orders` and not at `loads`, so that even an attempt to take control again
    // would fail the test.
    expect(trainer.orders).toEqual([]);
    trainer.endSpindown(12_000);
    await pass(4);
    expect(device.spindownCalibrationResult).toMatchObject({ successful: true });
    expect(loads()).toEqual([expect.stringMatching(/^\d+ W$/)]);
  });
});
