/*
 * Emulates a Bluetooth trainer by answering, over the DevTools protocol, the operations that
 * Chromium passes on from the page. A connection is accepted or refused according to the range
 * flag, a discovery adds the services afresh, and a write is recorded and then acknowledged with a
 * notification. The start command on the standard control point sets off a timer, which sends the
 * public values of the trainer as measurements. Notifications take a detour: they become window
 * events in the page, where a script installed before loading hands them to the subscribed
 * characteristic.
 */
import { asBytes, toHexString } from '@app/devices/ble/gatt/bytes';
import { standardUuid } from '@app/devices/ble/gatt/entries';
import { spindownResult } from '@testing/bluetooth/makersTrainers';
import { Revolutions } from '@testing/bluetooth/standardDevices';
import type { CDPSession, Page } from 'playwright-core';

/**
 * Also the id under which the chooser lists the device, so the chooser's answer is matched against
 * it.
 */
const ADDRESS = 'C4:7C:8D:6A:4F:21';
const FEATURE = standardUuid(0x2acc);
const BIKE_DATA = standardUuid(0x2ad2);
const CONTROL_POINT = standardUuid(0x2ad9);
const POWER_MEASUREMENT = standardUuid(0x2a63);
const MAKERS_CONTROL_POINT = 'a026e005-0a7d-4ab3-97fa-f1500f9feb8b';
const FITNESS_MACHINE = {
  uuid: standardUuid(0x1826),
  characteristics: {
    [FEATURE]: { read: true },
    [BIKE_DATA]: { notify: true },
    [CONTROL_POINT]: { write: true, indicate: true },
  },
};
const CYCLING_POWER = {
  uuid: standardUuid(0x1818),
  characteristics: { [POWER_MEASUREMENT]: { notify: true }, [MAKERS_CONTROL_POINT]: { write: true, indicate: true } },
};
const CLIENT_CONFIGURATION = standardUuid(0x2902);
/** Cadence and power are measured; resistance and power can be set. */
const FEATURES = Buffer.from('024000000c000000', 'hex');
/**
 * The code that answers a connection or discovery while the trainer is out of range. In range the
 * answer is 0, for success.
 */
const CONNECTION_TIMEOUT = 0x08;
/**
 * In milliseconds, so four reports a second.
 */
const REPORT_PERIOD = 250;

/** A fitness machine in Chromium's own Bluetooth emulation. Once started, it reports `watts`, `rpm` and `kph`. */
export class EmulatedTrainer {
  watts = 0;
  rpm = 90;
  kph = 30;
  /** What was written to its control points over the present connection, in hexadecimal. */
  commands: string[] = [];
  private isInRange = true;
  /**
   * Undefined until the first start command. clearInterval accepts that, so the trainer can drop
   * out before it ever reported.
   */
  private reporting: ReturnType<typeof setInterval> | undefined;
  private readonly services: readonly (typeof FITNESS_MACHINE | typeof CYCLING_POWER)[];
  /** The uuids by the ids that the emulation gave. */
  private readonly characteristics = new Map<string, string>();
  /**
   * Both counters belong to the trainer and not to a connection, so they are not replaced when it
   * drops out and returns.
   */
  private readonly wheel = new Revolutions(4, 2048);
  private readonly crank = new Revolutions(2, 1024);

  private constructor(
    private readonly radio: CDPSession,
    private readonly page: Page,
    readonly name: string,
  ) {
    // The name alone decides, and the case matters. report() later looks for the same
    // CYCLING_POWER object in this list.
    this.services = name.startsWith('KICKR') ? [FITNESS_MACHINE, CYCLING_POWER] : [FITNESS_MACHINE];
  }

  /**
   * Must come before the page loads the application. The trainer is picked in every chooser that the page opens. A KICKR
   * has its maker's control point beside the standard one.
   */
  static async standBeside(page: Page, name = 'Roadrunner 4F21'): Promise<EmulatedTrainer> {
    // A session with the browser rather than with the page, so it outlives a reload of the page.
    const trainer = new EmulatedTrainer(await page.context().browser()!.newBrowserCDPSession(), page, name);
    await page.addInitScript(deliverNotifications);
    await trainer.switchOn();
    await trainer.answerChooser();
    return trainer;
  }

  /**
   * The range flag falls before the disconnection is simulated. Otherwise an application that
   * reconnects at once could still be accepted.
   */
  async dropOut(): Promise<void> {
    this.isInRange = false;
    clearInterval(this.reporting);
    await this.radio.send('BluetoothEmulation.simulateGATTDisconnection', { address: ADDRESS });
    // A new array, so a reference that a test took earlier keeps the commands of the ended
    // connection.
    this.commands = [];
  }

  /**
   * Only lets the next connection succeed. The reports stay silent until the application writes
   * the start command again.
   */
  comeBack(): void {
    this.isInRange = true;
  }

  /** From now on each connection fails at once, until the rider chooses the trainer again. */
  async beForgotten(): Promise<void> {
    // The replacements live in the present document, so a reload also undoes them.
    await this.page.evaluate(() => {
      const { bluetooth } = navigator;
      const server: BluetoothRemoteGATTServer = Reflect.get(window, 'BluetoothRemoteGATTServer').prototype;
      const { connect } = server;
      const { requestDevice } = bluetooth;
      server.connect = () =>
        Promise.reject(new DOMException('Bluetooth Device is no longer in range.', 'NetworkError'));
      // Both originals return before the chooser opens, so connecting works again even if the
      // rider then cancels it.
      bluetooth.requestDevice = (options) => {
        server.connect = connect;
        bluetooth.requestDevice = requestDevice;
        return requestDevice.call(bluetooth, options);
      };
    });
  }

  /** For a KICKR. */
  endSpindown(milliseconds: number): void {
    this.notify(MAKERS_CONTROL_POINT, spindownResult(milliseconds));
  }

  switchOff(): void {
    // Stops the reports only. The device stays connected, and another start command would set them
    // off again.
    clearInterval(this.reporting);
  }

  /**
   * The listeners are in place before the emulation is enabled, so no operation of the page goes
   * unanswered.
   */
  private async switchOn(): Promise<void> {
    const { radio } = this;
    radio.on('BluetoothEmulation.gattOperationReceived', ({ type }) => void this.onGattOperation(type));
    radio.on('BluetoothEmulation.characteristicOperationReceived', ({ characteristicId, type, data }) => {
      void this.onCharacteristicOperation(characteristicId, type, Buffer.from(data ?? '', 'base64'));
    });
    radio.on('BluetoothEmulation.descriptorOperationReceived', ({ descriptorId, type }) => {
      void radio.send('BluetoothEmulation.simulateDescriptorOperationResponse', { descriptorId, type, code: 0 });
    });
    await radio.send('BluetoothEmulation.enable', { state: 'powered-on', leSupported: true });
    // The service uuids are announced here, while the services themselves are added at discovery.
    await radio.send('BluetoothEmulation.simulatePreconnectedPeripheral', {
      address: ADDRESS,
      name: this.name,
      manufacturerData: [],
      knownServiceUuids: this.services.map(({ uuid }) => uuid),
    });
  }

  /**
   * The prompt event can come more than once for a prompt, first without the trainer in its list.
   * The set of ids makes sure that a prompt is answered once.
   */
  private async answerChooser(): Promise<void> {
    const chooser = await this.page.context().newCDPSession(this.page);
    const answered = new Set<string>();
    chooser.on('DeviceAccess.deviceRequestPrompted', ({ id, devices }) => {
      const listed = devices.find((device) => device.id === ADDRESS);
      if (!listed || answered.has(id)) return;
      answered.add(id);
      void chooser.send('DeviceAccess.selectPrompt', { id, deviceId: listed.id });
    });
    await chooser.send('DeviceAccess.enable');
  }

  private async onGattOperation(type: 'connection' | 'discovery'): Promise<void> {
    // The attributes must stand before the discovery is answered, because the page looks for them
    // as soon as it is.
    if (type === 'discovery') await this.addAttributes();
    const code = this.isInRange ? 0 : CONNECTION_TIMEOUT;
    await this.radio.send('BluetoothEmulation.simulateGATTOperationResponse', { address: ADDRESS, type, code });
  }

  /** The emulation deletes a device's services whenever its connection ends. */
  private async addAttributes(): Promise<void> {
    const { radio } = this;
    for (const { uuid: serviceUuid, characteristics } of this.services) {
      const { serviceId } = await radio.send('BluetoothEmulation.addService', { address: ADDRESS, serviceUuid });
      for (const [characteristicUuid, properties] of Object.entries(characteristics)) {
        const { characteristicId } = await radio.send('BluetoothEmulation.addCharacteristic', {
          serviceId,
          characteristicUuid,
          properties,
        });
        // The ids are new with each discovery, while the uuid stays, so later operations are
        // recognised through this map.
        this.characteristics.set(characteristicId, characteristicUuid);
        await radio.send('BluetoothEmulation.addDescriptor', {
          characteristicId,
          descriptorUuid: CLIENT_CONFIGURATION,
        });
      }
    }
  }

  private async onCharacteristicOperation(
    characteristicId: string,
    type: 'read' | 'write' | 'subscribe-to-notifications' | 'unsubscribe-from-notifications',
    written: Buffer,
  ): Promise<void> {
    // The feature characteristic is the only readable one, so any read gets its value.
    const data = type === 'read' ? FEATURES.toString('base64') : undefined;
    // The operation is answered before anything is notified, so the write is acknowledged ahead of
    // its result.
    await this.radio.send('BluetoothEmulation.simulateCharacteristicOperationResponse', {
      characteristicId,
      type,
      code: 0,
      data,
    });
    if (type !== 'write') return;
    this.commands.push(toHexString(written));
    // An empty write counts as op code 0.
    const [opCode = 0] = written;
    if (this.characteristics.get(characteristicId) === MAKERS_CONTROL_POINT)
      return this.notify(MAKERS_CONTROL_POINT, [0x01, opCode, 0x01]);
    // The answer repeats the op code and ends in 1 for success: a write that begins with 07 is
    // answered 80 07 01.
    this.notify(CONTROL_POINT, [0x80, opCode, 0x01]);
    if (opCode !== 0x07) return;
    // A second start replaces the timer. Otherwise two would run, and only the later one could be
    // stopped.
    clearInterval(this.reporting);
    this.reporting = setInterval(() => this.report(), REPORT_PERIOD);
  }

  private report(): void {
    const { watts, rpm, kph } = this;
    const power = asBytes(watts, 2);
    // Speed goes in hundredths of a km/h and cadence in half revolutions: 30 kph is sent as 3000
    // and 90 rpm as 180. In the flags 0x44, bits 2 and 6 announce the cadence and the power.
    this.notify(BIKE_DATA, [0x44, 0, ...asBytes(kph * 100, 2), ...asBytes(rpm * 2, 2), ...power]);
    if (!this.services.includes(CYCLING_POWER)) return;
    // Wheel revolutions per minute, for a circumference of 2096 mm: 30 kph is 500,000 mm a minute,
    // or about 238.5 revolutions.
    const wheel = this.wheel.next((kph * 1_000_000) / 60 / 2096);
    this.notify(POWER_MEASUREMENT, [0x30, 0, ...power, ...wheel, ...this.crank.next(rpm)]);
  }

  /**
   * Returns without waiting for the page. If nothing there has subscribed to the uuid, the event
   * has no listener and is lost.
   */
  private notify(uuid: string, bytes: number[]): void {
    this.page
      .evaluate(([type, detail]) => void dispatchEvent(new CustomEvent(type, { detail })), [uuid, bytes] as const)
      // The page may be reloading or closed.
      .catch(() => {});
  }
}

/**
 * Runs in the page. The emulation cannot notify, so an event on the window that is named after a characteristic is passed
 * to that characteristic, from its subscription until its connection ends.
 */
function deliverNotifications(): void {
  const prototype: BluetoothRemoteGATTCharacteristic = Reflect.get(
    window,
    'BluetoothRemoteGATTCharacteristic',
  ).prototype;
  const subscribe = prototype.startNotifications;
  // A plain function, since `this` must be the characteristic on which the page calls it.
  prototype.startNotifications = async function (this: BluetoothRemoteGATTCharacteristic) {
    // If the subscription fails, this throws and no listener is added.
    await subscribe.call(this);
    const connection = new AbortController();
    this.service.device.addEventListener('gattserverdisconnected', () => connection.abort());
    const deliver = (event: Event) => {
      if (!(event instanceof CustomEvent)) return;
      // An own property hides the inherited read-only `value`. It must be configurable, or the
      // second notification could not redefine it.
      Object.defineProperty(this, 'value', {
        value: new DataView(Uint8Array.from(event.detail).buffer),
        configurable: true,
      });
      this.dispatchEvent(new Event('characteristicvaluechanged'));
    };
    addEventListener(this.uuid, deliver, { signal: connection.signal });
    return this;
  };
}
