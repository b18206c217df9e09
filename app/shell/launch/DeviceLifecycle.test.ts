/*
 * Drives the device lifecycle through a whole application with a scripted radio and a fake clock.
 * Each test begins with setUp, which opens the application, loads the settings and goes to the
 * devices screen. From there a test changes the route, the ride stage, dormancy or the session,
 * lets time pass, and looks at whether the radio searches, which devices are listed and what they
 * read.
 */
import { SensorType } from '@app/core/enumerations';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { PlayerStageType } from '@app/core/training/playerStage';
import { Devices } from '@app/devices/Devices';
import { DeviceConnector } from '@app/devices/discovery/DeviceConnector';
import { ActiveDeviceModel } from '@app/devices/readings/ActiveDeviceModel';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { connect, connectSimulated, HEART_RATE_STRAP, ScriptedRadio } from '@testing/devices';
import { openDeviceAlone } from '@testing/storedRows';
import { afterEach, expect, test, vi } from 'vitest';
import { ApplicationStateService } from '../application-state/ApplicationStateService';
import { LIGHTWEIGHT_DELAY } from './DeviceLifecycle';

afterEach(() => void vi.useRealTimers());
/**
 * The asynchronous variant lets promise callbacks run between timers, which matters because the
 * lifecycle chains its work on a promise. A pass of 0 moves no time but still lets pending work
 * through.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

async function setUp() {
  const radio = new ScriptedRadio();
  const application = await openDeviceAlone({ roles: ['Admin'] }, { configure: radio.install });
  const { container, bus } = application;
  await application.settings.load();
  // Opening the application and loading its settings run on the real clock. Timers set from here
  // on fire only when a test advances the time.
  vi.useFakeTimers();
  async function show(route: string) {
    container.get(NavigationService).setRoutes([route], 0);
    // The first route that needs devices starts a dynamic import, which the fake clock does not
    // control. It has to settle before pass(0) can let the work waiting for it run.
    await vi.dynamicImportSettled();
    await pass(0);
  }
  const setStage = (stage: PlayerStageType) => bus.publish({ type: MessageTypes.RideStageChanged, stage: { stage } });
  await show(ROUTES.DEVICES);
  const { model } = container.get(Devices);
  const listed = () =>
    model.discoveredDevices.map(({ name, isConnected }) => `${name}${isConnected ? ' connected' : ''}`);
  return { ...application, radio, show, setStage, listed, readings: container.get(ActiveDeviceModel) };
}

test('the search runs on the devices screen and in a pause, and stops two minutes into anything else', async () => {
  const { radio, show, setStage } = await setUp();
  // The comma expression lets the time pass first and reads the radio afterwards.
  const isSearchingAfter = async (milliseconds: number) => (await pass(milliseconds), radio.isSearching);
  expect(await isSearchingAfter(2 * LIGHTWEIGHT_DELAY)).toBe(true);
  await show(ROUTES.CALENDAR);
  // Array elements are evaluated in order, so the first value is read after 119,999 ms and the
  // second one millisecond later, just as the timer fires.
  expect([await isSearchingAfter(LIGHTWEIGHT_DELAY - 1), await isSearchingAfter(1)]).toEqual([true, false]);
  // No ride stage has been published yet, so opening the player alone is enough to wake the
  // search.
  await show(ROUTES.WORKOUT_PLAYER);
  expect(radio.isSearching).toBe(true);
  // Running starts the two minutes although the route is still the player.
  await setStage(PlayerStageType.Running);
  expect(await isSearchingAfter(LIGHTWEIGHT_DELAY)).toBe(false);
  await setStage(PlayerStageType.Paused);
  expect(await isSearchingAfter(2 * LIGHTWEIGHT_DELAY)).toBe(true);
});

test('the devices screen starts the radios while the first synchronisation is still to come', async () => {
  // setUp makes its own radio, so the spy has to sit on the prototype and be in place beforehand.
  const start = vi.spyOn(ScriptedRadio.prototype, 'start');
  const { container } = await setUp();
  expect([container.get(ISyncServiceType).isPrimeSyncComplete, start.mock.calls.length]).toEqual([false, 1]);
  start.mockRestore();
});

test('a sensor that leaves a running ride is searched for until it is back, however long that takes', async () => {
  const { container, radio, show, setStage, readings } = await setUp();
  const strap = radio.add('strap', HEART_RATE_STRAP);
  await connect(container, 'strap');
  await show(ROUTES.WORKOUT_PLAYER);
  await setStage(PlayerStageType.Running);
  await pass(LIGHTWEIGHT_DELAY);
  strap.report({ heartRate: 140 });
  expect([readings.heartRate, radio.isSearching]).toEqual([140, false]);

  strap.setLost(true);
  strap.disconnect();
  // Going back to Running sets a new timer. It fires after 120,000 of the 600,000 ms that pass,
  // finds a ride with an interrupted sensor and leaves the search on.
  await setStage(PlayerStageType.Paused);
  await setStage(PlayerStageType.Running);
  await pass(5 * LIGHTWEIGHT_DELAY);
  expect([readings.heartRate, radio.isSearching]).toEqual([null, true]);

  strap.setLost(false);
  await pass(0);
  // Being in reach again does not bring back the old 140. The reading stays null until the strap
  // reports a new value.
  expect(readings.heartRate).toBeNull();
  strap.report({ heartRate: 150 });
  await pass(0);
  expect(readings.heartRate).toBe(150);
  // The end of the interruption set the timer anew, so one full delay later the search is off.
  await pass(LIGHTWEIGHT_DELAY);
  expect(radio.isSearching).toBe(false);
});

test('a dropped link wakes the search, but a device that the rider forgets does not', async () => {
  const { container, radio, show } = await setUp();
  const [dropped] = [radio.add('dropped', HEART_RATE_STRAP), radio.add('forgotten', HEART_RATE_STRAP)];
  await connect(container, 'dropped');
  const forgotten = await connect(container, 'forgotten');
  await show(ROUTES.CALENDAR);
  // The search has stopped by now, so both checks below start from a radio at rest.
  await pass(LIGHTWEIGHT_DELAY);

  await container.get(DeviceConnector).userWantsDeviceDisconnected(forgotten);
  await pass(0);
  expect([forgotten.isConnected, radio.isSearching]).toEqual([false, false]);
  // A lost device counts as interrupted, which wakes the search even on a screen that shows no
  // devices.
  dropped.setLost(true);
  await pass(0);
  expect(radio.isSearching).toBe(true);
});

test('simulated devices survive lightweight mode, dormancy and a new sign-in', async () => {
  const { container, show, listed, readings, login, credentials, members, settings } = await setUp();
  const manager = container.get(Devices).service.simulatedDeviceManager;
  await connectSimulated(container, SensorType.Power, { name: 'Meter' });
  const spare = await manager.addNewDevice(SensorType.HeartRate);
  spare.configure({ name: 'Spare' });
  // Three devices are made in three states: Meter is connected, Spare is only switched on, and the
  // last is neither. That is why two names are listed while the manager holds three devices.
  await manager.turnOnDevice(spare.id);
  await manager.addNewDevice(SensorType.SpeedCadence);
  const expectBothBack = async () => {
    await pass(1000);
    expect([listed(), readings.power]).toEqual([['Meter connected', 'Spare'], 200]);
  };
  await expectBothBack();

  await show(ROUTES.CALENDAR);
  await pass(LIGHTWEIGHT_DELAY);
  // Lightweight mode drops Spare, which was merely found, but Meter stays connected and goes on
  // reading 200.
  expect([listed(), readings.power]).toEqual([['Meter connected'], 200]);
  await show(ROUTES.DEVICES);
  await expectBothBack();

  container.get(ApplicationStateService).setIsDormant(true);
  await pass(5000);
  // Dormancy goes further than lightweight mode: the connected device disappears too, and its
  // reading with it.
  expect([listed(), readings.power]).toEqual([[], null]);
  container.get(ApplicationStateService).setIsDormant(false);
  await expectBothBack();

  await login.logout();
  await pass(5000);
  expect([listed(), manager.devices]).toEqual([[], []]);
  await credentials.updateMemberId(1);
  await members.whenCurrent();
  await settings.load();
  await expectBothBack();
  // The third device never shows in the list, so its return can only be seen by counting.
  expect(manager.devices).toHaveLength(3);
});

test('the start of a ride records how the trainer is set up', async () => {
  const { container, bus, trackedActions } = await setUp();
  await connectSimulated(container);
  await bus.publish({ type: MessageTypes.RideIsLoaded, workoutRecordId: 'new', workoutId: 1, workoutName: 'Hill' });
  await bus.publish({ type: MessageTypes.RideStarted, workoutRecordId: 'new' });
  await pass(0);
  // Both expected names begin with this prefix, so other actions tracked along the way do not
  // disturb the comparison.
  expect(trackedActions.filter(({ action }) => action.startsWith('ClientSetting'))).toEqual([
    { action: 'ClientSettingTrainerMode', value: 'Erg' },
    { action: 'ClientSettingsWattlink', value: 'AutoV2' },
  ]);
});
