/*
 * Checks that settings, calibrations and pairings survive a restart and stay with the rider who
 * made them, and how connections and trainer modes behave around drops, crashes and changes of
 * rider. start opens a fresh application and startAgain opens another on the same disk; both end
 * in discover, where a scripted radio presents a trainer and a power meter. Changes are stored
 * asynchronously under a fake clock, so a test has to settle before it looks at their effects.
 */
import { fromMilliseconds } from '@app/core/dates/DateTime';
import { AutoZeroStatus, TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { memberTable } from '@app/data/tables/memberTables';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { rowsOf } from '@testing/databases';
import { connect, POWER_METER, ScriptedRadio, TRAINER } from '@testing/devices';
import { openDeviceAlone } from '@testing/storedRows';
import { openTestDevice, type TestDevice } from '@testing/testDevice';
import { runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { Devices } from '../Devices';
import { DeviceConnector } from '../discovery/DeviceConnector';
import { DeviceState, LowLevelDeviceState } from '../model/deviceStates';
import { DeviceFriendlyNames } from '../naming/DeviceFriendlyNames';
import { DeviceCalibrationService } from './deviceSettings';

// start opens its storage before discover fakes the timers, so each test has to begin on the real
// clock.
afterEach(() => void vi.useRealTimers());
/**
 * Runs the timers that are due and lets pending promises finish, without moving the clock.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/** Lets the application discover a trainer and a power meter. */
async function discover<Application extends TestDevice>(application: Application, radio: ScriptedRadio) {
  vi.useFakeTimers();
  const { model, trainerModes, service } = application.container.get(Devices);
  const sensor = radio.add('trainer', { ...TRAINER, requiresWheelCircumference: true });
  radio.add('meter', { ...POWER_METER, supportsHeartRate: true, supportsZeroCalibration: true });
  // Discovery has to finish here, as the lookups below assume that both devices are known.
  await settle();
  const [trainer, meter] = [model.getDevice('trainer')!, model.getDevice('meter')!];
  const choice = trainerModes.getUserConfiguration(trainer)!;
  return { ...application, radio, sensor, trainer, meter, trainerModes, service, choice };
}

async function start() {
  const radio = new ScriptedRadio();
  return discover(await openDeviceAlone({ wheelCircumference: 2155 }, { configure: radio.install }), radio);
}

async function startAgain({ disk }: TestDevice) {
  // Writes that are still under way have to reach the disk before the next application opens it.
  // The fresh radio and container carry nothing over, so whatever comes back was stored.
  await settle();
  vi.useRealTimers();
  const radio = new ScriptedRadio();
  const application = await openTestDevice('http://127.0.0.1:9/', disk, { configure: radio.install });
  await application.credentials.init();
  // The member has to be current before the devices appear, because their settings are looked up
  // for that member.
  await application.members.whenCurrent();
  return discover(application, radio);
}

test('what the rider set for a device is back after a restart', async () => {
  const first = await start();
  first.trainer.wattlinkChanged(WattlinkMode.Manual, 30);
  // The offset is null here, yet the expected offset is still 30: a change of mode keeps the value
  // that belongs to the other mode.
  first.trainer.wattlinkChanged(WattlinkMode.AutoV2, null, 0.7);
  first.meter.useCadenceOnlyChanged(true);
  first.meter.useHeartRateOnlyChanged(true);
  // The scale is rounded to two decimals, so 0.46 comes back. It also survives the change to
  // Standard in the next line.
  first.choice.useResistance(0.456);
  first.choice.useStandard(7);
  const calibration = { deviceId: 'meter', autoZeroStatus: AutoZeroStatus.On, temperature: null, duration: null };
  // The newer calibration is saved first. The result of -12 shows that the time of creation
  // decides and not the order of saving.
  for (const [offset, time] of [
    [-12, 2000],
    [-99, 1000],
  ] as const) {
    await first.container
      .get(DeviceCalibrationService)
      .save({ ...calibration, offset, created: fromMilliseconds(time) });
  }

  const { trainer, meter, choice } = await startAgain(first);
  expect(trainer).toMatchObject({
    wattlink: WattlinkMode.AutoV2,
    wattlinkOffset: 30,
    wattlinkAutoV2Responsiveness: 0.7,
  });
  expect(meter).toMatchObject({ useCadenceOnly: true, useHeartRateOnly: true, lastCalibrationOffset: -12 });
  expect(meter.isCalibrationStale).toBe(true);
  expect([choice.trainerMode, choice.resistanceScale, choice.standardLevel]).toEqual([TrainerMode.Standard, 0.46, 7]);
});

test('so are the switches of a fitness machine, which tells only once connected that it has no brake', async () => {
  const find = async ({ container, radio }: Awaited<ReturnType<typeof startAgain>>) => {
    radio.add('machine', { ...TRAINER, supportsCadence: true });
    await settle();
    const device = await connect(container, 'machine');
    // The switches become available only through this change, after discovery and connection. The
    // settings must therefore be restored when a device gains a capability later on.
    runInAction(() =>
      Object.assign(device.compositeDevice.bleBehavior!, { isTrainer: false, supportsHeartRate: true }),
    );
    await settle();
    return device;
  };
  const first = await start();
  const device = await find(first);
  expect([device.supportsUseCadenceOnly, device.supportsUseHeartRateOnly]).toEqual([true, true]);
  device.useCadenceOnlyChanged(true);
  device.useHeartRateOnlyChanged(true);
  // The second application goes through the same late change, so the stored values are applied at
  // that moment and not at discovery.
  expect(await find(await startAgain(first))).toMatchObject({ useCadenceOnly: true, useHeartRateOnly: true });
});

test('a device that the rider connected connects by itself from then on, until it is forgotten', async () => {
  const first = await start();
  await connect(first.container, 'trainer');
  await settle();
  expect(first.settings.value(MemberSettingKey.HasPairedDevices)).toBe(true);
  expect(first.trackedActions).toContainEqual({ action: 'DeviceConnected', value: 'trainer' });
  expect(first.trainer.compositeDevice.userConfigurationStore.wheelCircumference).toBe(2155);

  const second = await startAgain(first);
  // The meter was found in both applications but never connected by the rider, so it stays off.
  expect([second.trainer.isConnected, second.meter.isConnected]).toEqual([true, false]);
  second.sensor.disconnect();
  // No time passes here: the first attempt after a drop comes at once.
  await settle();
  expect(second.trainer.isConnected).toBe(true);
  await second.container.get(DeviceConnector).userWantsDeviceDisconnected(second.trainer);
  await settle();
  // A disconnection by the rider also ends the automatic connection, and the third application
  // shows that this is stored.
  expect([second.trainer.isConnected, (await startAgain(second)).trainer.isConnected]).toEqual([false, false]);
});

test('a device that refuses the connection is asked less and less often, and at once after its next drop', async () => {
  const { container, sensor, trainer } = await start();
  await connect(container, 'trainer');
  await settle();
  // Imitates a device that begins to connect and drops out after ten milliseconds, so that each
  // attempt ends in a new disconnection.
  const refuse = vi.fn(() => {
    runInAction(() => (sensor.connectionState = LowLevelDeviceState.Connecting));
    setTimeout(() => sensor.disconnect(), 10);
  });
  const connecting = vi.spyOn(trainer.compositeDevice, 'connect').mockImplementation(async () => refuse());
  sensor.disconnect();
  // The pauses are 1, 2, 4, 8 and 8 seconds, so they double up to a ceiling of eight. The next
  // attempt would come at second 31, just outside this window.
  await vi.advanceTimersByTimeAsync(30_000);
  // The attempts come at seconds 0, 1, 3, 7, 15 and 23.
  expect(refuse).toHaveBeenCalledTimes(6);

  connecting.mockRestore();
  // The clock reaches second 32, so the attempt at 31 takes place and now succeeds.
  await vi.advanceTimersByTimeAsync(2000);
  expect(trainer.isConnected).toBe(true);
  // Had the long pause survived the success, settling without any time would not bring the device
  // back.
  sensor.disconnect();
  await settle();
  expect(trainer.isConnected).toBe(true);
});

test('a crash in a free ride leaves the rider in ERG, and the next free ride out of it', async () => {
  const first = await start();
  first.trainerModes.setWorkoutTrainerModeToTestMode();
  // This choice is made inside the free ride. The one in the restart test is made outside and does
  // come back as the mode.
  first.choice.useStandard(5);

  const { choice, trainerModes } = await startAgain(first);
  expect(choice.trainerMode).toBe(TrainerMode.Erg);
  trainerModes.setWorkoutTrainerModeToTestMode();
  // The free ride starts in Resistance, not in the Standard mode that was chosen before the
  // restart, and ERG is not on offer during it.
  expect(choice.trainerMode).toBe(TrainerMode.Resistance);
  expect(choice.allowedTrainerModes).not.toContain(TrainerMode.Erg);
});

test.each(['the mode', 'the slider'])(
  'what is chosen with %s in a free stretch holds for such stretches alone',
  async (way) => {
    const { trainerModes, choice } = await start();
    const modes = [];
    for (let stretch = 0; stretch < 2; stretch++) {
      trainerModes.setWorkoutTrainerModeToTestMode();
      if (stretch === 0 && way === 'the mode') choice.useMode(TrainerMode.Standard);
      // The slider of the standard level also switches the mode, so both ways have to end in the
      // same list of modes.
      if (stretch === 0 && way === 'the slider') choice.useStandardThrottled(5);
      modes.push(choice.trainerMode);
      // The slider may still be moving when the stretch ends.
      trainerModes.setWorkoutTrainerModeToErg(200);
      // Gives a delayed slider value time to arrive. If it still took effect, it would pull the
      // trainer out of ERG.
      await vi.advanceTimersByTimeAsync(200);
      modes.push(choice.trainerMode);
    }
    // The second stretch chooses nothing, so its Standard is remembered from the first, while ERG
    // holds after both.
    expect(modes).toEqual([TrainerMode.Standard, TrainerMode.Erg, TrainerMode.Standard, TrainerMode.Erg]);
  },
);

test('what one rider set for a device does not pass to the next, and is back with that rider', async () => {
  const { container, disk, trainer, meter, choice, store, credentials, members } = await start();
  await store(memberTable, { id: 2 });
  const signIn = async (memberId: number) => {
    // Neither call is awaited. whenCurrent waits for the new member, and settle then lets the
    // settings of that member be applied.
    void credentials.clear();
    void credentials.updateMemberId(memberId);
    await members.whenCurrent();
    await settle();
  };
  const settings = () => ({
    names: [trainer.name, meter.name],
    mode: [choice.trainerMode, choice.resistanceScale],
    matching: [trainer.wattlink, trainer.wattlinkOffset, trainer.wattlinkAutoV2Responsiveness],
    uses: [meter.useCadenceOnly, meter.useHeartRateOnly],
  });
  const untouched = settings();
  choice.useResistance(0.8);
  // The responsiveness is set before the change to Manual, so the settings of this rider include a
  // value that the final mode does not use.
  trainer.wattlinkChanged(WattlinkMode.AutoV2, null, 0.9);
  trainer.wattlinkChanged(WattlinkMode.Manual, -60);
  meter.useCadenceOnlyChanged(true);
  meter.useHeartRateOnlyChanged(true);
  await container.get(DeviceFriendlyNames).setUserSpecifiedDeviceName(meter, 'Left crank');
  await settle();
  const chosen = settings();

  await signIn(2);
  expect(settings()).toEqual(untouched);
  const rowsOfSecond = 'SELECT COUNT(*) AS number FROM DeviceUseCadenceOnly WHERE memberId = 2';
  // Going back to the defaults changes useCadenceOnly from true to false on the same device. That
  // must not be taken for a choice of the second rider, so no row may exist.
  expect(await rowsOf(disk.database, rowsOfSecond)).toEqual([{ number: 0 }]);
  meter.useCadenceOnlyChanged(true);
  trainer.wattlinkChanged(WattlinkMode.Manual, 15);
  await settle();

  await signIn(1);
  expect(settings()).toEqual(chosen);
  await signIn(2);
  // The 0.5 is the default and not the 0.9 of the first rider. The heart rate switch is false
  // because the second rider never touched it.
  expect(settings()).toMatchObject({ matching: [WattlinkMode.Manual, 15, 0.5], uses: [true, false] });
});

test('a dragged slider shows at once and reaches the trainer once', async () => {
  const { container, choice, sensor } = await start();
  await connect(container, 'trainer');
  choice.useMode(TrainerMode.Resistance);
  await settle();
  // Drops the commands that connecting and choosing the mode have caused, so that the ones from
  // the slider stand alone.
  sensor.commands.length = 0;
  // The last value, 1.5, is ignored and not cut to a limit, so 0.6 remains the latest valid
  // position.
  for (const scale of [0.4, 0.5, 0.6, 1.5]) choice.useResistanceThrottled(scale);
  expect([choice.throttledResistanceScale, sensor.commands]).toEqual([0.6, []]);
  await vi.advanceTimersByTimeAsync(125);
  // The values 0.4 and 0.5 never reach the trainer: the latest one replaces those that were
  // waiting.
  expect(sensor.commands).toEqual([{ mode: TrainerMode.Resistance, scale: 0.6 }]);
});

test('the heart rate strap of one rider does not stay connected for the next, who has the trainer back', async () => {
  const { container, radio, trainer, store, credentials, members } = await start();
  await store(memberTable, { id: 2 });
  radio.add('strap', { ...POWER_METER, supportsHeartRate: true });
  await settle();
  const strap = await connect(container, 'strap');
  const signIn = async (memberId: number) => {
    void credentials.clear();
    void credentials.updateMemberId(memberId);
    await members.whenCurrent();
    // Leaves three seconds instead of none, so that devices can drop and connect again after the
    // change of rider.
    await vi.advanceTimersByTimeAsync(3000);
    return [trainer.isConnected, strap.isConnected];
  };
  // The second rider has not paired anything yet, so the strap is released and nothing takes its
  // place.
  expect(await signIn(2)).toEqual([false, false]);
  await connect(container, 'trainer');
  await settle();
  // The first rider gets the strap back and loses the trainer, which the second one paired. The
  // next line shows the reverse.
  expect(await signIn(1)).toEqual([false, true]);
  expect(await signIn(2)).toEqual([true, false]);
});

test('a trainer that is out of reach is missed by its rider, and not by the next one, who has never paired it', async () => {
  const { container, service, store, credentials, members, sensor, trainer } = await start();
  await store(memberTable, { id: 2 });
  await connect(container, 'trainer');
  await settle();
  // The attempt resolves without connecting, so the trainer stays Disconnected after the drop
  // instead of coming back at once.
  vi.spyOn(trainer.compositeDevice, 'connect').mockResolvedValue();
  sensor.disconnect();
  await settle();
  const isMissed = () => service.deviceDiscoveryModel.atLeastOneDeviceInterrupted;
  expect([trainer.state, isMissed()]).toEqual([DeviceState.Disconnected, true]);
  void credentials.clear();
  void credentials.updateMemberId(2);
  await members.whenCurrent();
  await settle();
  // The trainer has not moved or reconnected. What differs is the rider, so being missed depends
  // on whose pairing it is.
  expect(isMissed()).toBe(false);
});

test('a trainer that a new rider is connecting is left alone while the first synchronisation fills the database', async () => {
  const { container, store, credentials, members, sensor, trainer } = await start();
  await store(memberTable, { id: 2 });
  // Keeps the trainer in Connecting long enough for the rest of the sign-in to overlap with it.
  sensor.isSlowToConnect = true;
  void credentials.clear();
  void credentials.updateMemberId(2);
  await Promise.resolve();
  let end = () => {};
  // The transaction stays open until end is called, which stands for a long synchronisation. The
  // rider asks for the connection in the meantime.
  const synchronisation = container.get(IDbConnectionType).transaction(() => new Promise<void>((done) => (end = done)));
  await members.whenCurrent();
  container.get(DeviceConnector).userWantsDeviceConnected(trainer);
  end();
  await synchronisation;
  await settle();
  // The work that follows the synchronisation must not cut off the attempt. Connecting means that
  // it is still running.
  expect(sensor.connectionState).toBe(LowLevelDeviceState.Connecting);
});

test('a trainer that is purged and found again has one behaviour, one autoconnect and one sending loop', async () => {
  const { container, service, sensor, trainer, choice } = await start();
  await connect(container, 'trainer');
  await settle();
  // Each round purges the devices and discovers them again. Anything left over from a round would
  // add up over the three.
  for (let round = 0; round < 3; round++) {
    await service.suspend();
    await service.resume();
    await settle();
  }
  sensor.commands.length = 0;
  await vi.advanceTimersByTimeAsync(9500);
  // There is one live behaviour. The connections are the rider's own and one automatic one for
  // each of the three rounds. One command in 9.5 seconds points to one sending loop, as leftover
  // loops would add theirs.
  expect([sensor.liveBehaviors, sensor.connections, sensor.commands.length]).toEqual([1, 1 + 3, 1]);
  // The device object from the start is no longer the connected one after a purge. The choice
  // leads to its successor, so code that holds on to a device object across a suspend would see a
  // stale one.
  expect([trainer.isConnected, choice.device.isConnected]).toEqual([false, true]);
});
