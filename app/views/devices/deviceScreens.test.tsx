// @vitest-environment document
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { LayerHosts } from '@app/components/LayerHosts';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import type { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { AutoZeroStatus, SensorType, TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { deviceDetailTable, trainerTable } from '@app/data/tables/deviceTables';
import type { DbMember } from '@app/data/tables/memberTables';
import { dynamicContentTable } from '@app/data/tables/systemTables';
import { bindAntPlugin } from '@app/devices/ant/plugin/AndroidANTConnector';
import { iOSANTConnector } from '@app/devices/ant/raw/iOSANTConnector';
import { Devices } from '@app/devices/Devices';
import { DeviceFriendlyNames } from '@app/devices/naming/DeviceFriendlyNames';
import { DeviceCalibrationService } from '@app/devices/settings/deviceSettings';
import type { RadioObstacle, RememberedDevice } from '@app/devices/transports/connectors';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import * as slots from '@app/slots/devices';
import idleTimer from '@platform/idle-timer/idleTimer';
import { NavigationContainer } from '@react-navigation/native';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ScriptedPlugin } from '@testing/ant/ScriptedPlugin';
import {
  connect,
  connectSimulated,
  HEART_RATE_STRAP,
  POWER_METER,
  ScriptedRadio,
  type ScriptedSensor,
  type SensorTraits,
  TRAINER,
} from '@testing/devices';
import { openDeviceAlone } from '@testing/storedRows';
import { observable, runInAction } from 'mobx';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { RESULT_GRACE, START_LIMIT } from './calibration/CalibrationAttempt';
import { SPINDOWN_TIMEOUT } from './calibration/CalibrationViewModel';
import { RECOGNITION_LIMIT } from './DeviceSearch';
import { DevicesView } from './DevicesView';
import { DeviceHelpPanel } from './help/DeviceHelpPanel';
import { ChooseDeviceNotice } from './quick-actions/ChooseDeviceNotice';
import { DeviceQuickActionsBottomSheet } from './quick-actions/DeviceQuickActionsBottomSheet';
import { ZERO_CALIBRATION_LIMIT } from './settings/DeviceSettingsViewModel';

// These tests mount whole screens on top of a real application container, so they get up to a
// minute each.
vi.setConfig({ testTimeout: 60_000 });
// The sheet is opened through its slot, as in the app, so the slot needs the real component.
slots.DeviceQuickActionsBottomSheet.bindTo(async () => DeviceQuickActionsBottomSheet);

// The screen is unmounted while the fake clock and the spies are still in place, and then both are
// taken away for the next test.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * A scripted radio that also has the browser's device chooser. Each test decides what the chooser
 * returns: an identifier, null for a cancel, or an error.
 */
class RadioWithChooser extends ScriptedRadio {
  readonly chooseDevice = vi.fn<() => Promise<string | null>>();
  /**
   * Observable, so that an open screen reacts when a test adds or removes an entry.
   */
  readonly devicesToChooseAgain = observable<RememberedDevice>([]);
  obstacle: RadioObstacle | null = null;
}

/**
 * Moves the fake clock within act, so that React has applied the results before the next check.
 * With no argument it just lets pending promises and due timers run.
 */
const pass = (milliseconds = 0) => act(async () => void (await vi.advanceTimersByTimeAsync(milliseconds)));
/**
 * A string must match the whole text of an element, so tests use a pattern where they know just
 * part of it.
 */
const shows = (text: string | RegExp) => screen.queryAllByText(text).length > 0;

/** Presses the newest control with this label or text, and lets its panel slide. */
async function press(name: string | RegExp): Promise<void> {
  // The last match belongs to the layer on top, which matters when a control below has the same
  // name. If neither a label nor a text matches, getAllByText throws and the test fails here.
  fireEvent.click(screen.queryAllByLabelText(name).at(-1) ?? screen.getAllByText(name).at(-1)!);
  await pass();
  // The time in which a panel slides in or out. The call before it lets the work started by the
  // click finish first.
  await pass(400);
}

/**
 * For events that don't come from a press, such as a sensor's report. It doesn't wait for panels
 * to slide.
 */
async function happen(event: () => unknown): Promise<void> {
  await act(async () => void (await event()));
  await pass();
}

/**
 * Opens an application with a metric member by default, which is why the texts below speak of KPH.
 * The radio is installed while the container is being configured, so it must be prepared before
 * this call.
 */
async function openScreen(member: Partial<DbMember> = {}, radio = new RadioWithChooser(), content = <DevicesView />) {
  const application = await openDeviceAlone({ isMetric: true, ...member }, { configure: radio.install });
  const { container } = application;
  // The idle timer is replaced by spies, so that tests can count how often the display was kept
  // awake and released.
  const keepAwake = vi.spyOn(idleTimer, 'disable').mockResolvedValue();
  const letSleep = vi.spyOn(idleTimer, 'enable').mockResolvedValue();
  // The fake clock starts after the application has been opened and before the first render, so
  // that timers started by the screens are under the test's control.
  vi.useFakeTimers();
  render(
    <ContainerProvider container={container}>
      {() => (
        <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
          <NavigationContainer>
            <OverlayProvider>
              {content}
              <LayerHosts />
            </OverlayProvider>
          </NavigationContainer>
        </SafeAreaInsetsContext>
      )}
    </ContainerProvider>,
  );
  await pass();

  // Adds a sensor and connects it. The name doubles as the identifier under which the last
  // calibration is looked up.
  async function pair(name: string, traits: SensorTraits) {
    const requestCalibration = vi.fn(async () => {});
    const cancelCalibration = vi.fn(async () => {});
    // The two mocks come after the traits and so replace calibration functions that the traits
    // might bring along.
    const sensor = radio.add(name, { ...traits, requestCalibration, cancelCalibration });
    const device = await act(() => connect(container, name));
    await pass();
    const lastCalibration = () => container.get(DeviceCalibrationService).getLastCalibration(name);
    return { sensor, device, requestCalibration, cancelCalibration, lastCalibration };
  }
  return { ...application, radio, pair, keepAwake, letSleep, panels: container.get(SidePanelService) };
}

describe('the search', () => {
  test('pairs what the rider chooses, and says nothing after a cancel', async () => {
    const { radio } = await openScreen();
    // A chooser that returns null was closed without a choice, which is no error and must not be
    // reported as one.
    radio.chooseDevice.mockResolvedValueOnce(null);
    await press('Search for Devices');
    expect([shows('0 Found'), shows('Could Not Add the Device')]).toEqual([true, false]);

    // The sensor appears in the radio at the moment it is chosen, as a device does that the
    // browser hides until then.
    radio.chooseDevice.mockImplementation(async () => radio.add('strap', HEART_RATE_STRAP).deviceIdentifier);
    await press('Search for Devices');
    expect(shows('1 Found')).toBe(true);
    screen.getByTestId('strapHeart RateCard');
  });

  // One choice is rejected straight away, and the other names a device that never turns up as a
  // sensor.
  test.each([
    ['is refused', () => Promise.reject(new Error('GATT'))],
    ['is no sensor', () => Promise.resolve('headphones')],
  ])('tells the rider when the choice %s', async (_, choose) => {
    const { radio } = await openScreen();
    radio.chooseDevice.mockImplementation(choose);
    await press('Search for Devices');
    // The unrecognised device is given up after this limit. The rejected one has failed long
    // before, so the wait does it no harm.
    await pass(RECOGNITION_LIMIT);
    expect([shows('Could Not Add the Device'), shows('Search for Devices')]).toEqual([true, true]);
  });

  // Two ways for a pairing to end without a connection, of which just the one that the rider
  // didn't cause is reported.
  test.each([
    ['fails', (sensor: ScriptedSensor) => happen(() => sensor.disconnect()), true],
    ['is cancelled', () => press('Cancel'), false],
  ])('tells the rider of a pairing only if it fails: it %s', async (_, end, isTold) => {
    const { radio } = await openScreen();
    const sensor = await act(async () => radio.add('strap', HEART_RATE_STRAP));
    // Keeps the pairing pending, so that the test can end it in its own way.
    await happen(() => runInAction(() => (sensor.isSlowToConnect = true)));
    await press('Pair Device');
    await end(sensor);
    expect([shows('Could Not Pair the Device'), shows('Pair Device')]).toEqual([isTold, true]);
  });

  test("asks for a paired device again under the rider's name, until it is forgotten", async () => {
    const { radio, pair, container } = await openScreen();
    const { device } = await pair('meter', POWER_METER);
    await happen(() => container.get(DeviceFriendlyNames).setUserSpecifiedDeviceName(device, 'Left crank'));
    // The device leaves the model and the radio asks for two devices again. The second was never
    // paired in this app, so no card may appear for it.
    await happen(() => {
      container.get(Devices).model.removeDevice('meter');
      radio.devicesToChooseAgain.push({ id: 'meter', name: 'meter' }, { id: 'other', name: 'Never paired' });
    });
    expect([shows('Left crank'), shows('Choose Again'), shows('Never paired')]).toEqual([true, true, false]);
    await press('Forget Device');
    expect(shows('Left crank')).toBe(false);
  });

  test.each([
    ['card', <DevicesView />],
    ['notice in the ride', <ChooseDeviceNotice />],
  ])('has a %s for a device that dropped out and is forgotten, which one press brings back', async (_, content) => {
    const { radio, pair } = await openScreen({}, new RadioWithChooser(), content);
    const { sensor, device } = await pair('trainer', TRAINER);
    expect(shows('Choose Again')).toBe(false);
    await happen(() => {
      // The sensor must not connect again by itself, or the drop-out would be over before the
      // rider could choose.
      runInAction(() => (sensor.isSlowToConnect = true));
      sensor.disconnect();
      radio.devicesToChooseAgain.push({ id: 'trainer', name: 'trainer' });
    });
    expect([shows('trainer'), shows('Pairing Device')]).toEqual([true, false]);
    // Stands for the rider finding the trainer in the chooser: it can be connected again and is no
    // longer on the list.
    radio.chooseDevice.mockImplementation(async () => {
      runInAction(() => (sensor.isSlowToConnect = false));
      radio.devicesToChooseAgain.clear();
      return 'trainer';
    });
    await press('Choose Again');
    expect([device.isConnected, shows('Choose Again')]).toEqual([true, false]);
  });

  test('tells in a ride that a device has dropped out, for as long as it is being connected again', async () => {
    const { pair } = await openScreen({}, new RadioWithChooser(), <ChooseDeviceNotice />);
    const { sensor, device } = await pair('trainer', TRAINER);
    // Both the name and the state have to be on the screen, so that the rider knows which device
    // is meant.
    const isTold = () => shows('trainer') && shows('Disconnected. Pairing Device...');
    await happen(() => {
      runInAction(() => (sensor.isSlowToConnect = true));
      sensor.disconnect();
    });
    expect(isTold()).toBe(true);
    await happen(() => {
      // The connection comes back by itself here, without the chooser, and the notice has to
      // disappear with it.
      runInAction(() => (sensor.isSlowToConnect = false));
      sensor.connectAndObserve();
    });
    expect([device.isConnected, isTold()]).toEqual([true, false]);
  });

  test('tells in a ride that the trainer refuses to be controlled, and once that is closed, still of a drop-out', async () => {
    const { pair } = await openScreen({}, new RadioWithChooser(), <ChooseDeviceNotice />);
    const { sensor } = await pair('trainer', { ...TRAINER, refusesControl: true });
    // The first entry is the refused control and the second the drop-out, so each check shows
    // which of the two notices is up.
    const told = () => [shows(/can't set this trainer's resistance/), shows('Disconnected. Pairing Device...')];
    expect(told()).toEqual([true, false]);
    await press('Close');
    expect(told()).toEqual([false, false]);
    await happen(() => {
      runInAction(() => (sensor.isSlowToConnect = true));
      sensor.disconnect();
    });
    // Closing the first notice silences the refusal, not the device: a later drop-out of the same
    // trainer is still told.
    expect(told()).toEqual([false, true]);
  });

  test('no longer misses a device that dropped out once the rider has forgotten it', async () => {
    // The list and the notice are mounted together, because forgetting the device in one must also
    // clear the other.
    const content = (
      <>
        <DevicesView />
        <ChooseDeviceNotice />
      </>
    );
    const { radio, pair, container } = await openScreen({}, new RadioWithChooser(), content);
    const { sensor } = await pair('trainer', TRAINER);
    await happen(() => {
      runInAction(() => (sensor.isSlowToConnect = true));
      sensor.disconnect();
      radio.devicesToChooseAgain.push({ id: 'trainer', name: 'trainer' });
    });
    await press('Forget Device');
    // The model itself must stop counting the device as interrupted, since hiding the notice alone
    // would leave that state behind.
    expect(container.get(Devices).model.atLeastOneDeviceInterrupted).toBe(false);
    expect(shows(/Disconnected. Pairing Device/)).toBe(false);
  });

  test('tells in a ride that the ANT+ dongle is missing, and once that is closed, of the next device', async () => {
    const { container, pair } = await openScreen({}, new RadioWithChooser(), <ChooseDeviceNotice />);
    const isTold = () => shows('Device requires ANT+ dongle to be connected via USB.');
    expect(isTold()).toBe(false);
    const connector = container.get(iOSANTConnector);
    // The missing dongle is set directly on the connector, as nothing else in this test can
    // produce it.
    await happen(() => runInAction(() => (connector.isHardwareMissed = true)));
    expect(isTold()).toBe(true);
    await press('Close');
    const { sensor } = await pair('trainer', TRAINER);
    await happen(() => {
      runInAction(() => (sensor.isSlowToConnect = true));
      sensor.disconnect();
    });
    // Closing the message about the dongle must not swallow the next notice, which concerns a
    // trainer that drops out.
    expect([isTold(), shows('trainer')]).toEqual([false, true]);
  });

  test('asks in a resumed ride for one paired device after the other, until the rider closes the notice', async () => {
    const { radio, pair, container } = await openScreen({}, new RadioWithChooser(), <ChooseDeviceNotice />);
    for (const [name, traits] of Object.entries({
      'sold trainer': TRAINER,
      strap: HEART_RATE_STRAP,
      trainer: TRAINER,
    })) {
      const { sensor } = await pair(name, traits);
      // Each device has been paired before, but is now out of the model and out of reach, as after
      // the app was started again in the middle of a ride.
      await happen(() => {
        container.get(Devices).model.removeDevice(name);
        sensor.setLost(true);
        radio.devicesToChooseAgain.push({ id: name, name });
      });
    }
    // The notice has the role of an alert with the device's name as its label. Undefined means
    // that there is no notice.
    const offered = () => screen.queryByRole('alert')?.getAttribute('aria-label');
    expect(offered()).toBe('trainer');
    // Takes the newest entry off the list, which is the one on offer. The order is therefore
    // trainer, strap, sold trainer, the reverse of the pairing.
    radio.chooseDevice.mockImplementation(async () => {
      const { id } = radio.devicesToChooseAgain.pop()!;
      return radio.add(id, TRAINER).deviceIdentifier;
    });
    await press('Choose Again');
    expect(offered()).toBe('strap');
    await press('Choose Again');
    expect(offered()).toBe('sold trainer');
    await press('Close');
    // One press on Close ends the questions, although the sold trainer is still on the list.
    expect(offered()).toBeUndefined();
  });

  test('offers the chooser where a pairing fails because the browser has forgotten the device', async () => {
    const { radio } = await openScreen();
    const sensor = await act(async () => radio.add('strap', HEART_RATE_STRAP));
    await happen(() => runInAction(() => (sensor.isSlowToConnect = true)));
    await press('Pair Device');
    await happen(() => {
      // The entry is added before the connection fails, so that the app already knows by then that
      // the chooser can help.
      radio.devicesToChooseAgain.push({ id: 'strap', name: 'strap' });
      sensor.disconnect();
    });
    radio.chooseDevice.mockResolvedValue(null);
    await press('Choose Again');
    expect(radio.chooseDevice).toHaveBeenCalledOnce();
  });

  test('gives way to an explanation in a browser without Bluetooth', async () => {
    // The obstacle isn't observable, so it is set on the radio before the screen opens.
    await openScreen({}, Object.assign(new RadioWithChooser(), { obstacle: 'unsupported-browser' }));
    expect(shows('Search for Devices')).toBe(false);
    await press('How to Get Bluetooth');
    expect([shows('Bluetooth Disconnected'), shows(/Chrome or Edge/)]).toEqual([true, true]);
  });
});

test("a phone's own ANT+ services are asked for where they are missing, and no network key", async () => {
  const plugin = new ScriptedPlugin();
  const radio = new RadioWithChooser();
  // Taken out before the object's own install is replaced below. Calling radio.install from within
  // configure would then call configure itself again.
  const { install } = radio;
  const configure = (root: Container) => {
    install(root);
    bindAntPlugin(root, plugin.modules, plugin.checker);
  };
  const lacks = { isAvailable: false, hasAntUsbService: false, hasHardwareAvailable: false };
  // All three parts are lacking at first, but the screen offers just the two that the next checks
  // name.
  runInAction(() => Object.assign(plugin.checker, lacks));
  await openScreen({}, Object.assign(radio, { install: configure }));
  await press('Ant plus off');
  expect([shows('ANT+ USB Service'), shows('ANT+ Dongle')]).toEqual([true, true]);
  expect([shows('ANT+ Radio Service'), shows('Save Key')]).toEqual([false, false]);

  await press('ANT+ USB Service');
  // The service becomes available, and then the window regains its focus, as when someone returns
  // from the shop after installing it. The focus is what makes the checker look again.
  await happen(() => runInAction(() => (plugin.checker.hasAntUsbService = true)));
  await happen(() => fireEvent.focus(window));
  // Exactly one installation followed by one new check, in this order.
  expect(plugin.calls).toEqual(['install.usb()', 'checker.init()']);
  expect([shows('ANT+ USB Service'), shows('ANT+ Dongle')]).toEqual([false, true]);
});

describe('the settings', () => {
  test('offer only the modes that the trainer can be in, and quick steps all reach it', async () => {
    const { container, pair } = await openScreen();
    // The trainer leaves out the standard mode, so the list must not offer it.
    const { sensor } = await pair('trainer', {
      ...TRAINER,
      supportedTrainerModes: [TrainerMode.Erg, TrainerMode.Resistance],
    });
    await press('trainer');
    await press('Trainer Mode Erg');
    expect(shows('Standard')).toBe(false);
    await press('Resistance');
    // Three presses without any time between them. All of them have to count, so that the last
    // command has a scale of 0.33 and the screen shows 33 / 100.
    for (let step = 0; step < 3; step++) fireEvent.click(screen.getByLabelText('increment resistance'));
    // The command follows the presses with a short delay, which this wait covers.
    await pass(125);
    expect(sensor.commands.at(-1)).toEqual({ mode: TrainerMode.Resistance, scale: 0.33 });
    expect(shows('33 / 100')).toBe(true);

    // In the effort of a test there is no target to hold.
    await happen(() => container.get(Devices).trainerModes.setWorkoutTrainerModeToTestMode());
    await press('Trainer Mode Resistance');
    expect(shows('Erg')).toBe(false);
  });

  test('offer power matching once a power meter is paired', async () => {
    const { pair } = await openScreen();
    const { sensor: trainer, device } = await pair('trainer', TRAINER);
    // The trainer reports power of its own, and still there is nothing to match it with until a
    // power meter is paired.
    await happen(() => trainer.report({ power: 200 }));
    await press('trainer');
    expect(shows('Wattlink')).toBe(false);
    const { sensor: meter } = await pair('meter', POWER_METER);
    // A reading of 0 watts is enough for the power meter to count.
    await happen(() => meter.report({ power: 0 }));
    await press('increment wattlink-autov2');
    expect(device.wattlinkAutoV2Responsiveness).toBe(0.51);

    await press('Wattlink New');
    await press('Manual');
    // Three quick changes of the offset: the first is applied at once, and after the wait below
    // the last one holds.
    for (const value of [50, 120, 200]) fireEvent.change(screen.getByLabelText('Offset'), { target: { value } });
    expect(device.wattlinkOffset).toBe(50);
    await pass(125);
    await press('increment wattlink-manual');
    // Changing the responsiveness afterwards must not disturb the offset of 200.
    expect([device.wattlink, device.wattlinkOffset]).toEqual([WattlinkMode.Manual, 200]);

    // A fitness machine tells only once connected that it has no brake.
    await happen(() => runInAction(() => Object.assign(device.compositeDevice.bleBehavior!, { isTrainer: false })));
    expect(shows('Wattlink')).toBe(false);
  });

  test('let the rider forget a device that went out of range', async () => {
    const { pair } = await openScreen();
    const { sensor, device } = await pair('strap', HEART_RATE_STRAP);
    await press('strap');
    await happen(() => sensor.setLost(true));
    // Forgetting takes two presses on controls of this name in the settings, whereas the card of a
    // device to choose again takes one.
    await press('Forget Device');
    await press('Forget Device');
    expect(device.stateShowsUserIntentToConnect).toBe(false);
  });
});

describe('a manual zero', () => {
  // The timestamp is in milliseconds, and the tests expect to read the same number back from the
  // stored row.
  const ZEROED = {
    successful: true,
    data: { offset: 812, autoZeroStatus: AutoZeroStatus.NotSupported, timestamp: 1e12 },
  };

  async function openMeter() {
    const application = await openScreen();
    const meter = await application.pair('meter', { ...POWER_METER, supportsZeroCalibration: true });
    await press('meter');
    return { ...application, ...meter };
  }

  const begin = (sensor: ScriptedSensor) => happen(() => sensor.reportCalibration({ isCalibrating: true }));

  // Each row lets the meter fail in another way, and every one of them must end in an offer to try
  // again. The limit for the whole calibration is tested after a proper begin, and the limit for
  // the start without one.
  test.each<[string, (sensor: ScriptedSensor) => Promise<void>]>([
    ['fails', (sensor) => happen(() => sensor.reportCalibration({ zeroCalibrationResult: { successful: false } }))],
    ['ignores the request', () => pass(START_LIMIT)],
    ['never finishes', (sensor) => begin(sensor).then(() => pass(ZERO_CALIBRATION_LIMIT))],
    ['disconnects', (sensor) => happen(() => sensor.disconnect())],
    [
      'stops without a result',
      async (sensor) => {
        await begin(sensor);
        await happen(() => sensor.reportCalibration({ isCalibrating: false }));
        // A meter that stops calibrating still has this long to deliver its result, and the
        // attempt fails when the time is over.
        await pass(RESULT_GRACE);
      },
    ],
  ])('can be tried again when the meter %s', async (_, misbehave) => {
    const { sensor, requestCalibration, lastCalibration } = await openMeter();
    await press('Calibrate Now');
    expect([shows('Calibrating...'), shows('Calibration Failed')]).toEqual([true, false]);
    await misbehave(sensor);
    // A failed attempt must leave no row behind.
    expect(await lastCalibration()).toBeNull();

    await press('Try Again');
    // The end and the result arrive in one report, so the second attempt succeeds without waiting.
    await happen(() => sensor.reportCalibration({ isCalibrating: false, zeroCalibrationResult: ZEROED }));
    expect(requestCalibration).toHaveBeenCalledTimes(2);
    const stored = await lastCalibration();
    // A manual zero has no duration, so null is stored for it.
    expect([stored?.offset, stored?.created.valueOf(), stored?.duration]).toEqual([812, 1e12, null]);
  });

  test('that is refused says so at once', async () => {
    const { requestCalibration } = await openMeter();
    // Set before the press, so that the request itself is rejected and no time limit has to pass.
    requestCalibration.mockRejectedValue(new Error('Busy'));
    await press('Calibrate Now');
    expect(shows('Calibration Failed. Would you like to try again?')).toBe(true);
  });

  test('is cancelled with its panel, and a late result is dropped', async () => {
    const { sensor, cancelCalibration, lastCalibration } = await openMeter();
    await press('Calibrate Now');
    await press('Close');
    await happen(() => sensor.reportCalibration({ zeroCalibrationResult: ZEROED }));
    // Waits out the limit as well, to show that closing the panel also ended the attempt's timer
    // and no failure appears later.
    await pass(ZERO_CALIBRATION_LIMIT);
    expect(cancelCalibration).toHaveBeenCalledOnce();
    expect([await lastCalibration(), shows('Calibration Failed')]).toEqual([null, false]);
  });
});

describe('a spindown', () => {
  // The name matters: under the default one the trainer goes straight from the target speed to
  // coasting, while another name in the tests below brings a hold phase with it.
  async function startSpindown(name = 'trainer') {
    const application = await openScreen();
    const trainer = await application.pair(name, {
      ...TRAINER,
      supportsSpeed: true,
      supportsSpindownCalibration: true,
      spindownCalibrationReadySpeed: 36,
    });
    const { sensor } = trainer;
    // Some trainers answer a cancel with a failed result.
    trainer.cancelCalibration.mockImplementation(async () =>
      sensor.reportCalibration({
        isCalibrating: false,
        isCalibrationReady: false,
        spindownCalibrationResult: { successful: false },
      }),
    );
    await press(name);
    await press('Calibrate Now');
    // The trainer's first answer to the request. Until it comes, the panel shows a loading sign
    // and no instruction.
    const getReady = () => happen(() => sensor.reportCalibration({ isCalibrating: true, isCalibrationReady: true }));
    const pedal = (speed: number) => happen(() => sensor.report({ speed }));
    return { ...application, ...trainer, getReady, pedal };
  }

  test('leads from speeding up to a stored result', async () => {
    const { sensor, device, getReady, pedal, lastCalibration, cancelCalibration, keepAwake, letSleep } =
      await startSpindown();
    expect(shows('Speed Up')).toBe(false);
    await getReady();
    // Just below the target of 36, so the instruction stays. Exactly 36 is enough, as the next
    // step shows.
    await pedal(35.9);
    expect(shows('Spin up until you reach 36.0KPH')).toBe(true);
    await pedal(36);
    // The time limit no longer applies once the speed is reached, so a whole period may pass
    // without a failure.
    await pass(SPINDOWN_TIMEOUT);
    expect([shows('Stop Pedaling'), shows('Calibration Failed')]).toEqual([true, false]);

    // An offset of 0 shows the difference between the two places that keep it: the stored row has
    // null, and the device's calibration has 0.
    const data = { time: 12, offset: 0, temperature: 21 };
    await happen(() => sensor.reportCalibration({ spindownCalibrationResult: { successful: true, data } }));
    await press('Finish');
    const stored = await lastCalibration();
    expect([stored?.duration?.asSeconds(), stored?.offset, stored?.temperature]).toEqual([12, null, 21]);
    expect([shows('Calibrated'), shows('Calibration Failed')]).toEqual([true, false]);
    // The trainer gets its cancel even after a success, and just one, although closing the panel
    // also disposes of the view model.
    for (const call of [cancelCalibration, keepAwake, letSleep]) expect(call).toHaveBeenCalledOnce();
    expect(device.calibration).toMatchObject({
      spindownCompleted: true,
      lastSpindown: { time: 12, offset: 0, temp: 21 },
    });

    // A new spindown on the same device must begin without the flags of the last one. The trainer
    // is not ready again yet, so neither instruction may appear.
    await press('Calibrated');
    expect([shows('Stop Pedaling'), shows('Speed Up')]).toEqual([false, false]);
  });

  test('counts the hold down also when the rider slows', async () => {
    const { getReady, pedal } = await startSpindown('Magnus');
    await getReady();
    // Passing 36 starts the countdown of 20 seconds. After 5 seconds and a drop to 20 it still
    // stands at 15, and it ends after 15 more.
    await pedal(37);
    await pass(5000);
    await pedal(20);
    expect([shows('Hold 36.0 KPH for 20 seconds'), shows('15 seconds remaining')]).toEqual([true, true]);
    await pass(15_000);
    expect(shows('Stop Pedaling')).toBe(true);
  });

  test('times out below the target speed, and starts afresh after each failure', async () => {
    const { sensor, getReady, pedal, requestCalibration } = await startSpindown();
    await getReady();
    // The rider never reaches the target, so the limit that began when the trainer was ready runs
    // out.
    await pass(SPINDOWN_TIMEOUT);
    expect(shows(/^Calibration attempt timed-out/)).toBe(true);

    await press('Try Again');
    await getReady();
    // The target is reached and the rider coasts to a stop, so this attempt fails in its last
    // phase, with its flags set.
    await pedal(40);
    await pedal(0);
    await happen(() => sensor.reportCalibration({ spindownCalibrationResult: { successful: false } }));
    expect(shows(/^Calibration Failed\. Would/)).toBe(true);
    await press('Try Again');
    // The trainer's last report still says it is ready, so the third attempt skips the loading
    // sign. It has to begin with speeding up, not with the state of the second one. The three
    // requests are the first and two retries.
    expect([shows('Speed Up'), requestCalibration.mock.calls.length]).toEqual([true, 3]);
  });

  test.each<[string, (sensor: ScriptedSensor) => Promise<void>]>([
    ['ignores', () => pass(START_LIMIT)],
    ['drops out of', (sensor) => happen(() => sensor.disconnect())],
  ])('that the trainer %s ends its wait', async (_, misbehave) => {
    const { sensor, device } = await startSpindown();
    // The device's own calibration follows the attempt as well, so both its state during the wait
    // and its failure afterwards are checked.
    expect(device.calibration).toMatchObject({ isCalibrating: true, calibrationFailed: false });
    await misbehave(sensor);
    expect(shows('Calibration Failed')).toBe(true);
    expect(device.calibration).toMatchObject({
      isCalibrating: false,
      calibrationFailed: true,
      calibrationFailedMessage: 'The calibration failed unexpectedly.',
    });
  });

  // The button goes through closeCalibration, while going back removes the panel from outside, so
  // the view model has to clean up when it is disposed of.
  test.each(['its own control', 'the back button'])('is cancelled when %s closes it', async (way) => {
    const { getReady, panels, cancelCalibration, letSleep } = await startSpindown();
    await getReady();
    if (way === 'its own control') await press('Cancel');
    else await happen(() => panels.goBackVariant('slideOut')).then(() => pass(400));
    for (const call of [cancelCalibration, letSleep]) expect(call).toHaveBeenCalledOnce();
    // The scripted trainer answers the cancel with a failed result, which must not bring up a
    // failure message over the settings.
    expect([shows('Speed Up'), shows('Calibration Failed'), shows('Device Settings')]).toEqual([false, false, true]);
  });
});

test('the quick actions change a ride, and return after a trainer that has no spindown', async () => {
  const { container, pair, letSleep } = await openScreen();
  const { sensor } = await pair('trainer', TRAINER);
  const { requestCalibration } = await pair('meter', { ...POWER_METER, supportsZeroCalibration: true });
  await pair('strap', HEART_RATE_STRAP);
  // Holds just what the quick actions use of a ride, so that the test can count the calls.
  const ride = {
    showHeartRate: true,
    toggleShowHeartRate: vi.fn(),
    handleNavigateToDevices: vi.fn(),
    handleNavigateToSpindown: vi.fn(),
    handleReturnFromSpindown: vi.fn(),
  };
  const sheet = container.get(BottomSheetService);
  // The player is the current route, which tells the calibration panel to leave the idle timer
  // alone.
  container.get(NavigationService).setRoutes([ROUTES.CALENDAR, ROUTES.WORKOUT_PLAYER], 1);
  await happen(() => sheet.open(DeviceQuickActionsBottomSheet, { workoutPlayerViewModel: ride }));

  await press('Standard');
  expect(sensor.commands.at(-1)).toEqual({ mode: TrainerMode.Standard, level: 3 });
  await press('Show Heart Rate');
  await press('calibrate Smart Trainer');
  // The sheet closes for the panel, which has nothing to offer but a message.
  expect([sheet.isOpen, shows(/does not offer a spindown/)]).toEqual([false, true]);
  await press('OK');
  await press('calibrate Power Meter');
  await press('Go To All Devices');

  // Two calibrations are opened from the ride, the trainer's and the power meter's, so the ride is
  // left and returned to twice.
  for (const call of [ride.handleNavigateToSpindown, ride.handleReturnFromSpindown])
    expect(call).toHaveBeenCalledTimes(2);
  for (const call of [ride.toggleShowHeartRate, requestCalibration, ride.handleNavigateToDevices]) {
    expect(call).toHaveBeenCalledOnce();
  }
  // The panel did not keep the display awake, so it must not let it sleep either while the ride
  // goes on.
  expect(letSleep).not.toHaveBeenCalled();
});

test('the quick actions set the trainer that is ridden, not another one in the room', async () => {
  const { container, pair } = await openScreen();
  const { sensor: idle } = await pair('idle', TRAINER);
  const { sensor: ridden } = await pair('ridden', TRAINER);
  // Reporting power is what sets the ridden trainer apart from the one that was paired first.
  await happen(() => ridden.report({ power: 200 }));
  await happen(() => container.get(BottomSheetService).open(DeviceQuickActionsBottomSheet));
  await press('Resistance');
  // The idle trainer's last command still has the mode it began with.
  expect([idle, ridden].map(({ commands }) => commands.at(-1)?.mode)).toEqual([
    TrainerMode.Erg,
    TrainerMode.Resistance,
  ]);
});

test('a power meter that cannot be zeroed says so at once, and the ride goes on', async () => {
  const { container, pair } = await openScreen();
  // Paired without support for a manual zero, so the panel can give its message without asking the
  // meter.
  await pair('meter', POWER_METER);
  const handleReturnFromSpindown = vi.fn();
  const ride = {
    showHeartRate: true,
    toggleShowHeartRate: vi.fn(),
    handleNavigateToDevices: vi.fn(),
    handleNavigateToSpindown: vi.fn(),
    handleReturnFromSpindown,
  };
  const sheet = container.get(BottomSheetService);
  await happen(() => sheet.open(DeviceQuickActionsBottomSheet, { workoutPlayerViewModel: ride }));
  await press('calibrate Power Meter');
  expect(shows(/does not offer a manual zero/)).toBe(true);
  await press('OK');
  expect(handleReturnFromSpindown).toHaveBeenCalledOnce();
});

test('power is estimated from speed once a whole choice is saved, and no longer once it is off', async () => {
  const { store, pair, members } = await openScreen();
  // Three levels linked by parentId: a manufacturer, a model and a resistance setting. The last
  // one carries the coefficient for the estimate.
  await store(
    trainerTable,
    { id: 901, name: 'Generic' },
    { id: 902, name: 'Magnetic', parentId: 901 },
    { id: 903, name: 'Level 2', parentId: 902, coefficientB: 10 },
  );
  await press('Turn On');
  expect(shows('Speed sensor required.')).toBe(true);
  const { sensor } = await pair('wheel', { sensorType: SensorType.Speed, supportsSpeed: true });
  // Saves with the resistance still open. The choice is incomplete, so the next check expects no
  // trainer on the member.
  for (const name of ['Enable Speedwatt', 'Trainer Manufacturer', 'Generic', 'Trainer Model', 'Magnetic', 'Save'])
    await press(name);
  expect(members.member?.trainerId).toBeFalsy();
  for (const name of ['Resistance', 'Level 2', 'Save']) await press(name);
  // 32.19 kph is about 20 mph, which goes with the coefficient of 10 and the expected 200 watts.
  await happen(() => sensor.report({ speed: 32.19 }));
  expect([shows('Speedwatt Connected'), screen.getByTestId('speedwattWatts').textContent]).toEqual([true, '200Watts']);

  await press('Close');
  await press('Settings');
  // This lookup is itself the check: it throws unless the saved resistance is shown as the current
  // choice.
  screen.getByLabelText('Resistance Level 2');
  await press('Enable Speedwatt');
  // Switching the estimate off stores 0 as the trainer, not null.
  expect([members.member?.trainerId, shows('Turn On')]).toEqual([0, true]);
});

test('help is searched literally, and its text can run nothing', async () => {
  const { store, panels } = await openScreen();
  // The second device has no help text linked to it, which leads to the message that no content
  // was found.
  await store(
    deviceDetailTable,
    { id: 1, sensorType: SensorType.Power, name: 'Crank (ANT+)', pairingHelpId: 7 },
    { id: 2, sensorType: SensorType.Power, name: 'Giant pedal' },
  );
  // A mixture of what must go (styling, a handler, a script, a link that carries its own data) and
  // what must stay (text and an ordinary web link).
  const content =
    '<p style="position:fixed" onclick="steal()">Wake it<script>steal()</script></p><a href="data:text/html,x">bad</a><a href="https://example.com/">more</a>';
  await store(dynamicContentTable, { id: 7, content });
  await happen(() => panels.openPrimary(DeviceHelpPanel));
  await press('Power Meters');
  await press('Giant pedal');
  expect(shows('Could not find content.')).toBe(true);
  await press('Back');

  // Read as a regular expression, "ant+" would also match the "ant" in "Giant pedal". Taken
  // literally, and without regard to case, it finds the other name alone.
  fireEvent.change(screen.getByLabelText('Search'), { target: { value: 'ant+' } });
  expect(shows('Giant pedal')).toBe(false);
  await press('Crank (ANT+)');
  expect(screen.getByText('Wake it').parentElement?.innerHTML).toBe(
    '<p>Wake it</p><a>bad</a><a href="https://example.com/">more</a>',
  );
  // Replaced by a stub, so that nothing really opens and the addresses can be compared.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  await press('bad');
  await press('more');
  // The link that lost its address opens nothing when it is pressed.
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://example.com/']);
});

describe('test devices', () => {
  async function doublePressCount(): Promise<void> {
    // Two clicks with no time between them, which is how the hidden list is opened.
    for (let presses = 0; presses < 2; presses++) fireEvent.click(screen.getByTestId('devicesFoundLabel'));
    await pass();
  }

  test('are closed to a member without the role', async () => {
    // The member has no roles here, so the same double press must have no effect.
    await openScreen();
    await doublePressCount();
    expect(shows('Simulated Devices')).toBe(false);
  });

  test('change only when the edit is confirmed', async () => {
    const { container } = await openScreen({ roles: ['SimulatedDevices'] });
    const { simulated } = await act(() => connectSimulated(container, SensorType.Trainer));
    await doublePressCount();
    // Makes the same edit twice, first cancelled and then confirmed. The check at the start of the
    // second round proves that the cancelled edit changed nothing.
    for (const button of ['Cancel', 'Update Device']) {
      expect(simulated.sensorType).toBe(SensorType.Trainer);
      await happen(() => fireEvent.click(screen.getByTestId('deviceCardSimTrainer')));
      await press('Sensor Type Trainer');
      await press('HeartRate');
      fireEvent.change(screen.getByLabelText('Heart rate'), { target: { value: '301' } });
      // Leaving the field completes the entry before the button is pressed.
      fireEvent.blur(screen.getByLabelText('Heart rate'));
      await press(button);
    }
    // The new type takes effect as a whole: a heart rate sensor reports neither power nor speed.
    // The entry of 301 is not taken over, and the heart rate is 0.
    expect(simulated.config).toMatchObject({
      supportsPower: false,
      speedToReport: null,
      heartRateToReport: 0,
      discovered: true,
    });
  });
});
