// The whole application over the real WebUSB layer, against a scripted stick.

import { SensorType, TrainerMode } from '@app/core/enumerations';
import { DeviceConnector } from '@app/devices/discovery/DeviceConnector';
import { ridersWithStick } from '@testing/ant/ridersWithStick';
import { hex, ScriptedStick, TEST_NETWORK_KEY } from '@testing/ant/ScriptedStick';
import { AntHeartRateStrap, AntPowerMeter, AntRotationSensor, AntTrainer } from '@testing/ant/sensors';
import { openRide, pass } from '@testing/controlledRides';
import { storedRide } from '@testing/rides';
import { configure } from 'mobx';
import { expect, test, vi } from 'vitest';
import { assignChannel, openRxScanModeMessages, setChannelFrequency } from './antMessages';
import { ANTMessageSender } from './ANTMessageSender';

// Scripted sensors on a scripted stick drive the whole application, and the tests look at both
// ends of it: the frames that reach the stick or the trainer, and the devices and rides that the
// rider gets. `searching` gives an application that already looks for sensors, `unprepared` one
// that still lacks its network key. Time moves with `pass` and `rideTo`, so work that needs time
// to finish is awaited together with `pass`. Several tests end with a check that `refusals` is
// empty, which catches a command that the stick turned down even where the visible result is
// right.
vi.setConfig({ testTimeout: 120_000 });
configure({ enforceActions: 'always' });

const { unprepared, searching } = ridersWithStick();
const KICKR = { manufacturer: 32, model: 1 };
/** The id and content of a frame. */
const contentOf = (frame: string) => frame.slice(6, -3);

test('the stick is reset, then searches, then gives a paired sensor a channel', async () => {
  const stick = new ScriptedStick();
  // No announcement follows the reset here, so the application has to go on without one.
  stick.announcesStartUp = false;
  const { pair, logs } = await searching(stick);
  await pair(new AntHeartRateStrap(0x1234));

  expect(stick.written.slice(0, 2)).toEqual(['A4 01 4A 00 EF', 'A4 02 4D 00 54 BF']);
  // Channel 0 carries the search and channel 7 the strap. Numbers travel low byte first, so 0x1234
  // appears as 34 12, and 39 is the frequency offset 57 in hexadecimal. Both channels are assigned
  // and configured before 4B opens them.
  expect(stick.written.slice(2).map(contentOf)).toEqual([
    `46 00 ${TEST_NETWORK_KEY}`,
    '42 00 40 00 01',
    '51 00 00 00 00 00',
    '45 00 39',
    '66 00 01',
    '63 00 FF',
    '44 00 00',
    '4B 00',
    '42 07 00 00',
    '51 07 34 12 78 05',
    '43 07 86 1F',
    '45 07 39',
    '4B 07',
  ]);
  // Three bytes in a row are looked for, in hexadecimal with or without a separator, and as the
  // decimals 137, 171 and 205, which is how a logged byte array would print.
  expect(logs.join()).not.toMatch(/89.?AB.?CD|137.171.205/i);
});

test('each obstacle is named until it is removed', async () => {
  const { ant, stick, networkKey, model, service } = await unprepared();
  stick.add(new AntHeartRateStrap(10));
  expect(ant.obstacle).toBe('no-network-key');
  await expect(networkKey.save('0123')).rejects.toThrow('8 bytes');
  // Eight bytes in C notation pass the check on length, but the sensor does not use this key: the
  // search further down runs with it and finds nothing.
  await networkKey.save('{0xFF, 0x23, 0x45, 0x67, 0x89, 0xAB, 0xCD, 0xEF}');
  await service.suspend();
  await service.resume();

  // A cancelled chooser resolves, whereas a stick that cannot be claimed rejects. Either way
  // `obstacle` holds the reason afterwards.
  stick.riderCancels = true;
  await ant.chooseDevice();
  expect(ant.obstacle).toBe('no-hardware');
  Object.assign(stick, { riderCancels: false, isHeldByAnotherProgram: true });
  await expect(ant.chooseDevice()).rejects.toThrow('Unable to claim');
  expect(ant.obstacle).toBe('access-denied');

  stick.isHeldByAnotherProgram = false;
  await ant.checkAgain();
  await pass(2);
  expect([ant.obstacle, model.antAvailable, model.discoveredDevices.length]).toEqual([null, true, 0]);
  // A wrong key is not reported as an obstacle, it just leaves the list empty. The right one takes
  // effect when it is saved, with no suspending or choosing in between.
  await networkKey.save(TEST_NETWORK_KEY);
  await pass(2);
  expect(model.discoveredDevices.map(({ id }) => id)).toEqual(['10']);
});

test.each([1, 2, 3])('a ride with a trainer and a strap is recorded second by second (seed %i)', async (seed) => {
  const rider = await searching(new ScriptedStick(seed));
  const trainer = new AntTrainer(20 + seed, KICKR);
  await rider.pair(trainer);
  await rider.pair(new AntHeartRateStrap(30 + seed));
  const { ride, rideTo } = await openRide(rider);
  await rideTo(50);
  // The two lost transfers may leave no trace: the check of cadence and heart rate below covers
  // every recorded second, this one included.
  rider.stick.transfersToLose = 2;
  await rideTo(239);
  await vi.waitFor(() => expect(ride.isProcessingComplete).toBe(true), { timeout: 60_000, interval: 100 });

  const { workoutData } = await storedRide(rider, ride.rideGuid!);
  const watts = (from: number, to: number) => [...new Set(workoutData.slice(from, to).map(({ power }) => power))];
  // The target changes at 60 s and 180 s. Each window starts 2 s after a change and stops 3 s
  // before the next, so the trainer has time to follow; inside a window a single other value would
  // show up in the set.
  expect([watts(2, 57), watts(62, 177), watts(182, 239)]).toEqual([[100], [200], [80]]);
  expect(workoutData.filter(({ cadence, heartRate }) => cadence !== 90 || heartRate !== 140)).toEqual([]);
  // The target is sent in quarter watts, low byte first: 200 W is 800, or 0x0320, hence 20 03.
  expect(trainer.commands.map(hex)).toContain('31 FF FF FF FF FF 20 03');
  expect(rider.stick.refusals).toEqual([]);
});

test.each([
  ['is out of range for 10 s', 41, 10, 'range'],
  ['is out of range until its channel has closed', 42, 45, 'range'],
  ['loses its stick after the search has ended', 43, 20, 'stick'],
] as const)(
  'a trainer that %s has no readings, returns by itself and gets the target',
  async (_, number, seconds, cause) => {
    const rider = await searching();
    const trainer = new AntTrainer(number, KICKR);
    await rider.pair(trainer);
    // Pedalling may not start or pause the ride here, so the missing cadence cannot stop the clock
    // while the trainer is away. The ride is therefore started by hand below.
    await rider.members.update({ isCadenceTriggeringPermitted: false }, { sync: false });
    const { ride, rideTo } = await openRide(rider);
    ride.countdown.skipCountdown();
    ride.play(true);
    await rideTo(70);
    await rider.service.goLightweight();

    if (cause === 'stick') rider.stick.unplug();
    else trainer.isInRange = false;
    await rideTo(70 + seconds);
    expect(rider.ant.isHardwareMissed).toBe(cause === 'stick');
    // The trainer returns at 33 W, which is not a target of this ride. The 200 W expected later
    // can thus come only from a target that was sent again.
    Object.assign(trainer, { isInRange: true, power: 33 });
    if (cause === 'stick') rider.stick.plugIn();
    await rideTo(239);
    expect(rider.ant.isHardwareMissed).toBe(false);
    await vi.waitFor(() => expect(ride.isProcessingComplete).toBe(true), { timeout: 60_000, interval: 100 });

    const { workoutData } = await storedRide(rider, ride.rideGuid!);
    const watts = (from: number, to: number) => [...new Set(workoutData.slice(from, to).map(({ power }) => power))];
    // Old readings get 6 s to lapse, and the return gets 12 s. With an absence of 10 s the gap is
    // checked from 76 to 79 and the target from 92 to 176.
    expect([watts(76, 70 + seconds), watts(82 + seconds, 177), watts(182, 239)]).toEqual([[null], [200], [80]]);
    expect(rider.stick.refusals).toEqual([]);
  },
);

test('channels come back when sensors are forgotten and when the application sleeps', async () => {
  const stick = new ScriptedStick();
  // The search takes one channel and the strap the other, so the cadence sensor cannot connect
  // until the strap is forgotten.
  stick.channelCount = 2;
  const { pair, service, model, container } = await searching(stick);
  const first = await pair(new AntHeartRateStrap(50));
  stick.add(new AntRotationSensor(51, 'cadence'));
  await pass(1);
  const onFailed = vi.fn();
  container.get(DeviceConnector).userWantsDeviceConnected(model.getDevice('51')!, onFailed);
  await pass(1);
  expect(onFailed).toHaveBeenCalledOnce();
  await container.get(DeviceConnector).userWantsDeviceDisconnected(first);
  await pass(1);
  container.get(DeviceConnector).userWantsDeviceConnected(model.getDevice('51')!);

  // With two channels in all, one that was not given back would leave no room in the next round,
  // so repeating the cycle exposes a leak.
  for (let round = 0; round < 3; round++) {
    await pass(2);
    expect(model.connectedDevices.map(({ id }) => id)).toEqual(['51']);
    await Promise.all([service.suspend(), pass(1)]);
    expect(stick.channels.size).toBe(0);
    await service.resume();
  }
  expect(stick.refusals).toEqual([]);
});

test('ANT+ can be shut down without losing its sensors, and suspended on its own', async () => {
  const { pair, service, model, ant, stick, container } = await searching();
  const device = await pair(new AntHeartRateStrap(55));
  await ant.shutdown();
  await pass(6);
  // After `shutdown` the device still counts as connected and merely has no reading, unlike after
  // `suspendAnt` below, which empties the list.
  expect(device).toMatchObject({ isConnected: true, heartRate: null });
  await Promise.all([ant.resume(), pass(2)]);
  expect(device.heartRate).toBe(140);

  await Promise.all([service.suspendAnt(), pass(2)]);
  expect([model.discoveredDevices.length, stick.channels.size]).toEqual([0, 0]);
  const channel = 0;
  const scan = [
    assignChannel({ channel, channelType: 0x40, network: 0 }),
    setChannelFrequency({ channel, rfFreqOffset: 57 }),
    openRxScanModeMessages({ channel }),
  ];
  // Channel 0 served the application's own search before. Once ANT+ is suspended, another user of
  // the sender can open it for a scan without being refused.
  await Promise.all([container.get(ANTMessageSender).send(scan), pass(1)]);
  expect(stick.channels.get(channel)).toMatchObject({ state: 'open', isScan: true });
  expect(stick.refusals).toEqual([]);
});

test('a dongle that was pulled out is no longer missed once the application has slept, and works when it is back', async () => {
  const { pair, service, model, ant, stick } = await searching();
  await pair(new AntHeartRateStrap(56));
  stick.unplug();
  await pass(1);
  expect(ant.isHardwareMissed).toBe(true);
  await Promise.all([service.suspend(), pass(1)]);
  await service.resume();
  // The stick is still unplugged at this point; sleeping alone clears the flag. Plugging it in
  // afterwards is enough, without a new choice by the rider.
  expect(ant.isHardwareMissed).toBe(false);
  stick.plugIn();
  await pass(3);
  expect(model.getDevice('56')?.heartRate).toBe(140);
});

test('a trainer that was first heard as a power meter becomes one device, the trainer', async () => {
  const { stick, pair, model } = await searching();
  await pair(new AntPowerMeter(60));
  const trainer = stick.add(new AntTrainer(60, KICKR));
  await pass(5);
  expect(model.discoveredDevices).toMatchObject([{ sensorType: SensorType.Trainer, isConnected: true }]);
  expect(model.discoveredDevices[0]?.compositeDevice.power).toBe(trainer.power);
  // One channel is for the search and one for the trainer. A third would mean that the power
  // meter's channel was kept after the two became one device.
  expect(stick.channels.size).toBe(2);
});

test('a trainer gets exact pages, and of waiting targets only the newest', async () => {
  const { pair } = await searching();
  const trainer = new AntTrainer(70, KICKR);
  const { compositeDevice } = await pair(trainer);
  async function sent(...commands: Parameters<typeof compositeDevice.setTrainerMode>[0][]) {
    // The array is emptied in place, so that the result holds just what this call caused.
    trainer.commands.length = 0;
    for (const command of commands) compositeDevice.setTrainerMode(command);
    await pass(0.5);
    return trainer.commands.map(hex);
  }
  const erg = (targetWatts: number) => ({ mode: TrainerMode.Erg, targetWatts }) as const;
  expect(await sent(erg(100), erg(200), erg(250))).toEqual(['31 FF FF FF FF FF E8 03']);
  // A negative target is sent as zero; as an unsigned number it would turn into a huge one.
  expect(await sent(erg(-50))).toEqual(['31 FF FF FF FF FF 00 00']);
  // Resistance goes out in steps of half a percent, so 0.29 is 58, or 3A. In floating point 0.29 *
  // 200 falls just short of 58, and cutting off instead of rounding would send 39.
  expect(await sent({ mode: TrainerMode.Resistance, scale: 0.29 })).toEqual(['30 FF FF FF FF FF FF 3A']);
});
