// The connector over the real central, against scripted peripherals.

import { WattlinkMode } from '@app/core/enumerations';
import { OPERATION_TIMEOUT } from '@platform/bluetooth/GattLink';
import { ScriptedDualTrainer } from '@testing/bluetooth/makersTrainers';
import { mountWithBluetooth, ScriptedBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import { ScriptedFitnessMachine, ScriptedPowerMeter, ScriptedStrap } from '@testing/bluetooth/standardDevices';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { storedRide } from '@testing/rides';
import { configure } from 'mobx';
import { describe, expect, test, vi } from 'vitest';
import { Devices } from '../Devices';
import { DeviceConnector } from '../discovery/DeviceConnector';
import { Bluetooth } from './Bluetooth';
import { Characteristics } from './gatt/characteristics';
import { Services } from './gatt/services';

// These tests run the application's Bluetooth connector against peripherals that can drop out,
// refuse, hang, fall silent or fail single operations. Most start from `withTrainer`, which pairs
// a trainer and waits until it holds 50 W, then disturb the link and let simulated time pass. A
// device that recovers has to do so by itself, since a test that means the rider to help calls
// `choose`. What counts is the reading on the device, the target on the trainer and the number of
// connections, which shows whether the application reconnected too often.
configure({ enforceActions: 'always' });
vi.setConfig({ testTimeout: 60_000 });
const { mount } = ridersForFile();

/** A paired trainer that holds its target and reports twice a second. */
async function withTrainer(trainer = new ScriptedFitnessMachine(), bluetooth?: ScriptedBluetooth) {
  const rig = await mountWithBluetooth(mount, bluetooth);
  const device = await rig.pair(trainer);
  // The reports go on while the link is down or being rebuilt, as those of a real trainer would. A
  // test that expects no power therefore shows that the application dropped the reading, not that
  // the trainer stopped sending.
  setInterval(() => trainer.report(), 500);
  await pass(6);
  expect(device.power).toBe(50);
  return { ...rig, trainer, device, connector: rig.app.container.get(Bluetooth) };
}

describe('the chooser', () => {
  test('leads to one connection, and to services that the device does not advertise', async () => {
    // Only the heart rate service is advertised, so the battery level of 0.85 below proves that
    // the other services are discovered after connecting.
    const strap = Object.assign(new ScriptedStrap(), { advertised: [Services.HeartRate] });
    const device = await (await mountWithBluetooth(mount)).pair(strap);
    setInterval(() => strap.report(120), 1000);
    await pass(20);
    expect(device).toMatchObject({ isConnected: true, batteryLevel: 0.85 });
    // The link that the chooser opened is taken over by the paired device; a second connection
    // would mean that it was closed and opened anew.
    expect(strap.connections).toBe(1);
  });

  test('tries again when the first connection fails, and gives up in the end', async () => {
    const { choose } = await mountWithBluetooth(mount);
    const [late, absent] = [new ScriptedStrap('Late'), new ScriptedStrap('Absent')];
    late.dropOut();
    absent.dropOut();
    setTimeout(() => late.comeBack(), 1000);
    // `allSettled` handles both promises at once. The rejection of the absent strap comes while
    // `pass` runs, and would otherwise count as unhandled.
    const results = Promise.allSettled([choose(late), choose(absent)]);
    await pass(2);
    expect(await results).toMatchObject([{ status: 'fulfilled' }, { status: 'rejected' }]);
    await pass(10);
    // Nobody asks for this device after choosing it, so its link must not stay open and keep the
    // strap from other programs.
    expect(late.isConnected, 'a link that nobody takes over is closed').toBe(false);
  });

  test('tells a cancellation from a refusal, and the rider learns what is in the way', async () => {
    const { app, bluetooth } = await mountWithBluetooth(mount);
    const connector = app.container.get(Bluetooth);
    expect(await connector.chooseDevice()).toBeNull();
    // Web Bluetooth uses `NotFoundError` for a cancelled chooser as well, so the name of the error
    // is not enough and the message has to tell the refusal.
    bluetooth.choice = new DOMException('User denied the browser permission to scan.', 'NotFoundError');
    await expect(connector.chooseDevice()).rejects.toThrow('denied');
    expect(connector).toMatchObject({ obstacle: 'access-denied', isAvailable: false });
    await connector.checkAgain();
    expect(connector).toMatchObject({ obstacle: null, isAvailable: true });
    bluetooth.setAdapter(false);
    await pass(0);
    expect(connector).toMatchObject({ obstacle: 'no-hardware', isAvailable: false });
  });

  test('is known to be missing in a browser without Web Bluetooth', async () => {
    // The plain `mount` brings no scripted Bluetooth, so the application finds no such interface.
    const { container } = await mount();
    await container.get(Devices).service.startBLE();
    expect(container.get(Bluetooth)).toMatchObject({ obstacle: 'unsupported-browser', isAvailable: false });
  });

  test.each(['KICKR CORE 1A2B', 'HAMMER 40123', 'Magnus 77', 'TACX FLUX-2 5678'])(
    'lists %s, even if it advertises no service',
    async (name) => {
      // Without an advertised service the name is all that the chooser can go by.
      const trainer = Object.assign(new ScriptedDualTrainer(name), { advertised: [] });
      expect(await (await mountWithBluetooth(mount)).choose(trainer)).not.toBeNull();
    },
  );

  test('keeps two connected devices of one name apart', async () => {
    const { pair } = await mountWithBluetooth(mount);
    const [one, other] = [await pair(new ScriptedStrap('Twin')), await pair(new ScriptedStrap('Twin'))];
    // A name is no identity: if the second strap were taken for the first, both would share one
    // device and its readings.
    expect(one.id).not.toBe(other.id);
  });
});

describe('a trainer comes back by itself, and holds its target again', () => {
  // The second value is the length of the absence in seconds. The kinds differ in how an attempt
  // ends: at once with an error, not before it is cancelled, or not even then.
  test.each([
    ['refuses', 2],
    ['refuses', 300],
    ['hangs', 45],
    ['hangs-beyond-cancel', 10.2],
    ['hangs-beyond-cancel', 45],
  ] as const)('when connecting %s for %d seconds', async (absence, seconds) => {
    const { trainer, device } = await withTrainer(Object.assign(new ScriptedFitnessMachine(), { absence }));
    trainer.dropOut();
    // No time has passed since the drop-out, so the reading must go with the link and not wait
    // until it lapses.
    expect(device.power).toBeNull();
    await pass(seconds);
    // Attempts must be spaced out. An absence of 300 s allows fewer than 106 of them, one of 2 s
    // at most 6, with the first connection counted in.
    expect(trainer.connectionAttempts).toBeLessThan(6 + seconds / 3);
    trainer.comeBack();
    await pass(9);
    expect(device).toMatchObject({ isConnected: true, power: 50 });
  });

  test('when its notifications stop on a link that stays up', async () => {
    const { trainer, device } = await withTrainer();
    trainer.fallSilent();
    // The reading lapses within 5 s although the link is up. Nothing in this test revives the
    // trainer, so the 50 W further down come from the application noticing the silence and acting
    // on it.
    await pass(5);
    expect(device).toMatchObject({ isConnected: true, power: null });
    await pass(14);
    expect(device.power).toBe(50);
  });

  test('when an operation never ends', async () => {
    const { trainer } = await withTrainer();
    trainer.spoil('hangs');
    // The wait covers the time until the next operation starts, its full timeout, and a few
    // seconds to connect again. The second connection shows that the hanging link was given up.
    await pass(10 + OPERATION_TIMEOUT / 1000 + 3);
    expect(trainer).toMatchObject({ connections: 2, targetWatts: 50 });
  });

  test.each([0, 1, 2, 3, 4])('when step %d of the discovery fails', async (step) => {
    const { trainer, device } = await withTrainer();
    // The outcomes are used up in order, so step 2 means works, works, fails. They are set right
    // before the drop-out, with no time in between, so that the new connection meets them.
    trainer.spoil(...Array.from({ length: step }, () => 'works' as const), 'fails');
    trainer.dropOut();
    trainer.comeBack();
    await pass(5);
    expect(device.power).toBe(50);
  });

  test('when its subscriptions fail at first', async () => {
    const { trainer, device } = await withTrainer(Object.assign(new ScriptedFitnessMachine(), { unsettledFor: 2500 }));
    trainer.dropOut();
    trainer.comeBack();
    await pass(7);
    expect(device.power).toBe(50);
  });

  test('when a connection without notifications follows a few that ended at once', async () => {
    const { trainer, device } = await withTrainer();
    trainer.dropOut();
    trainer.comeBack();
    // Each round ends the link before the application has recovered from the silence, so fruitless
    // connections pile up. They may not stretch the waiting time: after the last one, 29 s in all
    // must be enough.
    for (let link = 0; link < 4; link++) {
      trainer.muteConnections = 1;
      trainer.dropOut();
      trainer.comeBack();
      await pass(9);
      expect(device.power).toBeNull();
    }
    await pass(20);
    expect(device.power).toBe(50);
  });

  test('when two connections in a row bring no notifications', async () => {
    const { trainer, device } = await withTrainer();
    trainer.muteConnections = 2;
    trainer.dropOut();
    trainer.comeBack();
    await pass(60);
    expect(device.power).toBe(50);
    // The first connection, two without notifications and one that works. A fifth would mean that
    // a good link was given up too.
    expect(trainer.connections).toBe(4);
  });

  test('with no old watts in between, however short the drop-out', async () => {
    const { trainer, device } = await withTrainer();
    trainer.dropOut();
    trainer.comeBack();
    await pass(1);
    // Without a fresh start for the readings, the 50 W from before the drop-out would still show
    // here, because they are only a second old.
    expect(device).toMatchObject({ isConnected: true, power: null });
  });

  test('after the application was suspended', async () => {
    const { trainer, devices, device, connector } = await withTrainer();
    await devices.service.suspend();
    await pass(30);
    // Suspending closes the link and also empties the connector's list, which is why the device is
    // looked up again by its id after resuming.
    expect([trainer.isConnected, connector.isAvailable, connector.devices.size]).toEqual([false, false, 0]);
    await devices.service.resume();
    await pass(4);
    expect(devices.model.getDevice(device.id)?.power).toBe(50);
  });
});

test('a forgotten trainer is left alone, also when it is forgotten while connecting', async () => {
  const { app, trainer, device, devices, connector } = await withTrainer();
  trainer.absence = 'hangs-beyond-cancel';
  trainer.dropOut();
  // One second lets the application notice the loss and begin an attempt that cannot be cancelled.
  // The trainer is forgotten during that attempt, and a late success must not leave it connected.
  await pass(1);
  await app.container.get(DeviceConnector).userWantsDeviceDisconnected(device);
  trainer.comeBack();
  await pass(30);
  expect([device.isConnected, trainer.isConnected]).toEqual([false, false]);
  await devices.service.goLightweight();
  expect([connector.devices.size, devices.model.discoveredDevices.length]).toEqual([0, 0]);
});

test('a trainer whose Device Information cannot be listed stays connected, and holds its target', async () => {
  const machine = new ScriptedFitnessMachine();
  machine.add(Services.DeviceInformation, Characteristics.ModelNumberString, { value: [0x34] });
  machine.unlistable = [Services.DeviceInformation];
  const { trainer, device } = await withTrainer(machine);
  // One connection in a minute shows that a failure in this service, which no reading depends on,
  // does not count as a failed connection. Otherwise the trainer would be dropped again and again.
  await pass(60);
  expect([trainer.connections, device.power]).toEqual([1, 50]);
});

test('a sensor that has been still for an hour is not connected all the time', async () => {
  const { pair } = await withTrainer();
  const strap = new ScriptedStrap();
  const device = await pair(strap);
  strap.report(120);
  await pass(3600);
  // Silence makes the application reconnect, but fewer than 40 times in 3600 s means on average
  // more than 90 s between connections, so the waits have to grow.
  expect(strap.connections).toBeLessThan(40);
  strap.report(121);
  // No time passes after the report: the strap must be connected and subscribed at this moment,
  // even after the long silence.
  expect(device.heartRate).toBe(121);
});

test('a write that fails is logged, and does not fail its caller', async () => {
  const { app, trainer, device } = await withTrainer();
  trainer.spoil('fails', 'fails', 'fails');
  const { uuid } = Characteristics.FitnessMachineControlPoint;
  const write = device.compositeDevice.hardwareWriteBLEWithResponse(Services.FitnessMachine.uuid, uuid, 'BfoA');
  // `Promise.all` would pass on a rejection and fail the test, so the write has to resolve in
  // spite of the errors. `pass` supplies the time that it needs meanwhile.
  await Promise.all([write, pass(1)]);
  // The log shows the bytes 5, 250, 0 in place of the base64 text that was handed in.
  expect(app.logs.join()).toContain(`BLEError writing with response 5,250,0 to ${uuid} on Roadrunner 4F21`);
});

test('the log tells what a device offers', async () => {
  const { app } = await withTrainer();
  expect(app.logs.join()).toContain('offers Fitness Machine (Fitness Machine Feature 02 40 00 00 0C 80 00 00, ');
});

describe('at the next visit', () => {
  async function visitAgain(bluetooth: ScriptedBluetooth, meanwhile?: (trainer: ScriptedFitnessMachine) => void) {
    const { trainer, device, devices } = await withTrainer(undefined, bluetooth);
    await devices.service.suspend();
    meanwhile?.(trainer);
    // Going back to real timers discards the simulated ones, and with them the trainer's regular
    // reports. That is why the tests below look at the target on the trainer and not at the power
    // on the device.
    vi.useRealTimers();
    const next = await mountWithBluetooth(mount, bluetooth);
    return { ...next, trainer, id: device.id, connector: next.app.container.get(Bluetooth) };
  }

  test('a trainer must be chosen again, and is then the one that was paired', async () => {
    const { trainer, id, connector, choose } = await visitAgain(new ScriptedBluetooth());
    expect(connector.devicesToChooseAgain).toEqual([{ id, name: trainer.name }]);
    // The same id means that the chosen trainer was matched with the stored one, not added as a
    // new device.
    expect(await choose(trainer)).toBe(id);
    await pass(3);
    expect(trainer.targetWatts).toBe(50);
    expect(connector.devicesToChooseAgain).toEqual([]);
  });

  test('it connects without a press where the browser keeps its permissions', async () => {
    const bluetooth = new ScriptedBluetooth();
    bluetooth.keepPermissions();
    const { trainer, connector } = await visitAgain(bluetooth);
    await pass(5);
    // The first connection belongs to the earlier visit and the second to this one, which came
    // about without a call of `choose`.
    expect(trainer).toMatchObject({ connections: 2, targetWatts: 50 });
    expect(connector.devicesToChooseAgain).toEqual([]);
  });

  test('it is recognised under another of its names, and from then on by either', async () => {
    const bluetooth = new ScriptedBluetooth();
    bluetooth.keepPermissions();
    let visit = await visitAgain(bluetooth, (trainer) => (trainer.name = 'Roadrunner'));
    const { trainer, id } = visit;
    expect(await visit.choose(trainer)).toBe(id);
    // From here on the browser can no longer list the devices it has permitted, so each further
    // visit depends on the chooser and on recognising the name.
    bluetooth.getDevices = undefined;
    for (const name of ['Roadrunner', 'Roadrunner 4F21']) {
      await visit.devices.service.suspend();
      await pass(5);
      vi.useRealTimers();
      trainer.name = name;
      visit = { ...visit, ...(await mountWithBluetooth(mount, bluetooth)) };
      // The connector comes from the new container, since `visit.connector` still belongs to the
      // first return. A list of one shows that both names lead to a single device.
      expect(visit.app.container.get(Bluetooth).devicesToChooseAgain).toHaveLength(1);
      expect(await visit.choose(trainer)).toBe(id);
    }
  });

  test.each(['refuses', 'hangs'] as const)(
    'it is to be chosen again once several connections have failed: each %s',
    async (absence) => {
      const bluetooth = new ScriptedBluetooth();
      bluetooth.keepPermissions();
      const { trainer, id, connector, choose } = await visitAgain(bluetooth, (trainer) => {
        trainer.absence = absence;
        trainer.dropOut();
      });
      // At first the kept permission makes a new choice needless. Only after 40 s of failed
      // attempts is the rider asked, and the choice must then lead back to the same id.
      expect(connector.devicesToChooseAgain).toEqual([]);
      await pass(40);
      expect(connector.devicesToChooseAgain).toEqual([{ id, name: trainer.name }]);
      trainer.comeBack();
      expect(await choose(trainer)).toBe(id);
      await pass(4);
      expect(connector.devicesToChooseAgain).toEqual([]);
      expect(trainer.targetWatts).toBe(50);
    },
  );
});

test('trainer, power meter and strap make one ride, and what drops out leaves a gap', async () => {
  const { app, pair, trainer, device } = await withTrainer();
  device.wattlinkChanged(WattlinkMode.Auto);
  const [meter, strap] = [new ScriptedPowerMeter(), new ScriptedStrap()];
  await pair(meter);
  await pair(strap);
  setInterval(() => {
    // The meter reads 12 W less than the trainer is asked for, so a trainer set to 200 W would
    // show 188 W here. The application has to raise the target to about 212 W to make up for it.
    meter.report({ power: (trainer.targetWatts ?? 0) - 12, cadence: 96 });
    strap.report(140);
  }, 500);
  await pass(2);
  const { ride, rideTo } = await openRide(app);

  await rideTo(170);
  // The trainer is asked for more, until the rider's own meter shows the target of 200 W.
  expect(trainer.targetWatts).toBeGreaterThan(209);
  strap.dropOut();
  await rideTo(175);
  strap.comeBack();
  await rideTo(240);
  await vi.waitFor(() => expect(ride.isProcessingComplete).toBe(true), { timeout: 30_000 });

  const { workoutData } = await storedRide(app, ride.rideGuid!);
  // A precision of -0.7 allows a difference of about 2.5 W, half of 10 to the power of 0.7. That
  // fits the bound of 209 W above, at which the meter would read 197 W.
  expect(workoutData[170]).toMatchObject({ power: expect.closeTo(200, -0.7), cadence: 96, heartRate: 140, speed: 30 });
  // The strap is away from second 170 to 175, and these five records must be empty instead of
  // repeating the last 140.
  expect(workoutData.slice(171, 176).map(({ heartRate }) => heartRate)).toEqual([null, null, null, null, null]);
  expect(workoutData[190]?.heartRate).toBe(140);
  // The strap's absence may not touch the other sensors, so power is checked over the whole ride.
  expect(workoutData.every(({ power }) => power !== null)).toBe(true);
});
