/*
 * Runs the application against the bridge service over real sockets, with a scripted trainer on
 * the loopback address. `onTheNetwork` builds the whole chain, `pair` brings it to the first
 * target, and each test then disturbs the trainer, the bridge or the application and waits for the
 * outcome. Two clocks are at work: `pass` moves the application's time, while `pause` gives the
 * sockets real time. Whatever depends on both, such as a reconnection, has to advance them
 * together.
 */
import { LocalNetworkType } from '@app/core/system/platformTokens';
import { BridgedNetwork } from '@platform/local-network/BridgedNetwork';
import { startService } from '@service/startService';
import { noisyFrames } from '@testing/bluetooth/noise';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { storedRide } from '@testing/rides';
import { CONTROL_POINT_UUID, MEASUREMENT_UUID, ScriptedNetworkTrainer } from '@testing/ScriptedNetworkTrainer';
import { configure } from 'mobx';
import { setTimeout as pause } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { Devices } from '../../Devices';
import { DeviceConnector } from '../../discovery/DeviceConnector';
import { DeviceState } from '../../model/deviceStates';
import { SEARCH_RETRY_DELAY } from './MobileWFTNPConnector';

configure({ enforceActions: 'always' });
vi.setConfig({ testTimeout: 60_000 });
const { mount } = ridersForFile();
const ADDRESS = '127.0.0.1';

/** Waits for the sockets, while the application's clock stands still. */
async function until(condition: () => unknown): Promise<void> {
  // Each `pass(0)` lets the application do what is already due before the condition is checked.
  // There is no limit of its own here, so a condition that never holds ends with the test's
  // timeout.
  for (await pass(0); !condition(); await pass(0)) await pause(1);
}

/** The application in a page that the service has served, with the real bridge between it and the trainer. */
async function onTheNetwork(name?: string) {
  const trainer = await ScriptedNetworkTrainer.start(name);
  const bridge = { service: await startService({ zeroconf: trainer.zeroconf }) };
  const { origin } = new URL(bridge.service.address);
  const sockets: WebSocket[] = [];
  class PageSocket extends WebSocket {
    constructor(address: string) {
      // A browser sends the origin of its page by itself, but this WebSocket class sends one only
      // if told. The sockets are kept in the order of their opening, so that tests can count
      // connections.
      super(address, { origin });
      sockets.push(this);
    }
  }
  // The globals are replaced before the application is mounted, because its search may open a
  // socket as soon as the connector exists.
  vi.stubGlobal('location', { origin }).stubGlobal('WebSocket', PageSocket);
  const app = await mount({
    configure: (container) => container.rebind(LocalNetworkType).toConstant(new BridgedNetwork()),
  });
  const { model, service } = app.container.get(Devices);
  onTestFinished(async () => {
    // The application lets go first, and only then do the bridge and the trainer stop. The
    // violations are checked last, so a failure there leaves no stubbed globals behind.
    await service.suspend();
    await Promise.all([bridge.service.stop(), trainer.stop()]);
    vi.unstubAllGlobals();
    expect(trainer.violations).toEqual([]);
  });

  async function pair() {
    await until(() => model.isDeviceDiscovered(ADDRESS));
    const device = model.getDevice(ADDRESS)!;
    app.container.get(DeviceConnector).userWantsDeviceConnected(device);
    // A target can arrive only over a working connection, so the tests start with a trainer that
    // is already being driven.
    await until(() => trainer.firmware.targetWatts !== null);
    return device;
  }
  return { app, model, service, trainer, bridge, sockets, pair };
}

test('a trainer is found, unlocked and given its target, and no address holds the token', async () => {
  const { app, trainer, sockets, pair } = await onTheNetwork();
  expect((await pair()).name).toBe('KICKR CORE 12AB DIRCON');
  // The third byte is the sequence number, counting from 00 to 03. The length 11 is hexadecimal
  // for 17, a UUID of 16 bytes and one more; 13 is 19, with three bytes after the UUID. In the
  // last frame 32 00 is the target of 50 watts, low byte first.
  expect(trainer.frames.slice(0, 4)).toEqual([
    `01 05 00 00 00 11 ${MEASUREMENT_UUID} 01`,
    `01 05 01 00 00 11 ${CONTROL_POINT_UUID} 01`,
    `01 04 02 00 00 13 ${CONTROL_POINT_UUID} 20 EE FC`,
    `01 04 03 00 00 13 ${CONTROL_POINT_UUID} 42 32 00`,
  ]);
  expect(app.trackedActions).toContainEqual(expect.objectContaining({ action: 'KickrDIRCONPaired' }));
  // One socket serves the search and the other the trainer. Only the port is cut out, so a token
  // in the path or query would break the equality.
  expect(sockets.map(({ url }) => url.replace(/:\d+/, ''))).toEqual(['ws://127.0.0.1/bridge', 'ws://127.0.0.1/bridge']);
  expect(app.logs.join()).not.toContain(app.credentials.authToken);
});

test('a ride records every watt, has none while the cable is out, and drives the trainer again afterwards', async () => {
  const { app, trainer, pair } = await onTheNetwork();
  const device = await pair();
  await app.members.update({ isCadenceTriggeringPermitted: false }, { sync: false });
  const { ride, rideTo } = await openRide(app);
  const sent = new Map<number, number | null>();
  async function pedalTo(last: number): Promise<void> {
    // The map's size tells where the last call stopped, so calls join without a gap. Each second
    // has its own power, such as 151 watts at tick 50, and an old reading cannot pass for the new
    // one.
    for (let tick = sent.size + 1; tick <= last; tick++) {
      const watts = trainer.isConnected && trainer.firmware.targetWatts !== null ? 101 + tick : null;
      if (watts) await trainer.report(watts);
      // The reading has to arrive before the ride moves on, or the second would be recorded with
      // the previous value.
      await until(() => device.power === watts && device.state !== DeviceState.Connecting);
      sent.set(tick, watts);
      await rideTo(tick);
    }
  }
  ride.countdown.skipCountdown();
  ride.play(true);
  await rideTo(0);
  await pedalTo(50);
  await until(() => trainer.firmware.targetWatts === 100);

  trainer.unplug();
  await until(() => !trainer.isConnected && device.power === null);
  await pedalTo(52);
  expect([sent.get(51), sent.get(52)]).toEqual([null, null]);
  trainer.isPluggedIn = true;
  await pedalTo(150);
  await until(() => trainer.firmware.targetWatts === 200);

  await pedalTo(240);
  await vi.waitFor(() => expect(ride.isProcessingComplete).toBe(true), { timeout: 30_000 });
  const { workoutData } = await storedRide(app, ride.rideGuid!);
  // The first stored entry belongs to second 0, for which nothing was sent.
  expect(workoutData.slice(1).map(({ power }) => power)).toEqual([...sent.values()]);
});

test.each([
  ['10 27', { successful: true, data: { time: 10 } }],
  ['00 00', { successful: false }],
])('a spindown that took %s ends as %j, after a pulled cable has ended the one before', async (time, result) => {
  const { trainer, pair } = await onTheNetwork();
  const device = await pair();
  await device.requestCalibration();
  await until(() => device.isCalibrationReady);
  trainer.unplug();
  await until(() => !device.isCalibrating);
  trainer.isPluggedIn = true;
  // Each round gives the application 0.2 seconds and the sockets 5 real milliseconds, as
  // reconnecting needs both.
  while (!trainer.isConnected || trainer.firmware.targetWatts === null) await Promise.all([pass(0.2), pause(5)]);

  await device.requestCalibration();
  await until(() => device.isCalibrationReady);
  await trainer.notify(CONTROL_POINT_UUID, `02 5A ${time} 00 00 00 00`);
  await until(() => !device.isCalibrating);
  expect(device.spindownCalibrationResult).toMatchObject(result);
});

test('a trainer that falls silent is dropped after five seconds, and connected anew', async () => {
  const { app, trainer, pair } = await onTheNetwork();
  const device = await pair();
  await trainer.report(180);
  await until(() => device.power === 180);
  // This stays just below the silence limit of five seconds, so the trainer must still count as
  // connected.
  await pass(4.9);
  expect(device.isConnected).toBe(true);
  while (trainer.connections < 2) await Promise.all([pass(0.2), pause(5)]);
  expect(app.logs.join()).toContain('has not been seen recently');
  expect(device.power).toBeNull();
});

test('a trainer that never says a word over its new connection is connected anew', async () => {
  const { trainer, pair } = await onTheNetwork();
  await pair();
  trainer.muteConnections = 1;
  trainer.unplug();
  trainer.isPluggedIn = true;
  // The first connection was unplugged and the second stays mute, so the third is the one that has
  // to work.
  while (trainer.connections < 3) await Promise.all([pass(0.2), pause(5)]);
  await until(() => trainer.firmware.targetWatts === 50);
});

test('a trainer that hangs up on every connection is not called again at once', async () => {
  const { app, trainer, sockets, pair } = await onTheNetwork();
  await pair();
  trainer.unplug();
  await until(() => app.logs.filter((line) => line.includes('socket connection closed')).length >= 2);
  await pass(0.5);
  // These are the search, the first connection and a single new attempt. A connection closed
  // without data leaves the device connected until the silence limit, which holds back a fourth
  // socket.
  expect(sockets).toHaveLength(3);
});

test('noise on the connection gives no unsound reading, and the next measurements are read', async () => {
  const { trainer, pair } = await onTheNetwork();
  const device = await pair();
  const noise = [...noisyFrames(['30 00 E6 00 01 00 00 00 00 02 01 00 00 04'], 30)];
  for (const value of noise) {
    await trainer.notify(MEASUREMENT_UUID, value);
    for (const reading of [device.power, device.cadence, device.speed]) expect((reading ?? 0) >= 0).toBe(true);
  }
  // The same bytes now come as one run instead of as separate notifications. Of the 25 equal
  // reports that follow, it is enough that one gets through.
  await trainer.send(noise.flatMap((bytes) => [...bytes]));
  await Promise.all(Array.from({ length: 25 }, () => trainer.report(222)));
  await until(() => device.power === 222);
});

test('a suspension lets go of the trainer, and it is found and connected again afterwards', async () => {
  const { service, trainer, pair } = await onTheNetwork();
  await pair();
  await service.suspend();
  await until(() => !trainer.isConnected);
  expect(service.wftnp.isAvailable).toBe(false);
  await service.resume();
  // Exactly two connections are expected, one from before the suspension and one after it.
  await until(() => trainer.connections === 2 && trainer.firmware.targetWatts === 50);
});

test('without a bridge nothing is found and nothing fails, and the search goes on once there is one', async () => {
  const { model, service, trainer, bridge, sockets } = await onTheNetwork();
  await service.suspend();
  await bridge.service.stop();
  await service.resume();
  await until(() => sockets.every(({ readyState }) => readyState === WebSocket.CLOSED));
  expect(model.discoveredDevices).toHaveLength(0);

  // The port must be the same, because the page's origin contains it.
  bridge.service = await startService({ zeroconf: trainer.zeroconf, port: bridge.service.port });
  await pass(SEARCH_RETRY_DELAY / 1000);
  await until(() => model.isDeviceDiscovered(ADDRESS));
});

test('a trainer of another make is not offered', async () => {
  const { service, sockets } = await onTheNetwork('Roller 5');
  let messages = 0;
  sockets[0]?.on('message', () => messages++);
  // That nothing was found means little before the search has answered, so two messages are
  // awaited first.
  await until(() => messages >= 2);
  expect([service.wftnp.isAvailable, service.discoveredDevices.length]).toEqual([false, 0]);
});
