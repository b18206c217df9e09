// This file also runs inside Chromium, so it imports nothing of Node or of the test runner. It shares no code with the
// application's side of the protocol, so that a mistake there is not repeated here.

import type { Usb, UsbDevice } from '@platform/ant/usb';
import { Chance } from '@service/sample/Chance';
import type { ScriptedAntSensor } from './sensors';

/** Not the key of ANT+: scripted sensors broadcast on a network of their own. */
export const TEST_NETWORK_KEY = '01 23 45 67 89 AB CD EF';

/**
 * The form in which keys and ids are compared: [1, 171] gives "01 AB".
 */
export const hex = (bytes: readonly number[]) =>
  bytes.map((byte) => byte.toString(16).padStart(2, '0').toUpperCase()).join(' ');

/**
 * Milliseconds between two runs of passPeriod, so a sensor is asked for four pages a second.
 */
const PERIOD = 250;
/**
 * The period that a channel must have set, by type of sensor, to hear it. A scan is not held to
 * it.
 */
const PERIODS = new Map([
  [0x0b, 8182],
  [0x11, 8192],
  [0x78, 8070],
  [0x79, 8086],
  [0x7a, 8102],
  [0x7b, 8118],
]);
/** An ordinary channel closes by itself after searching for half a minute. */
const SEARCH_PERIODS = 120;
const [OK, SEARCH_TIMEOUT, TX_COMPLETED, TX_FAILED, CLOSED, GO_TO_SEARCH] = [0, 1, 5, 6, 7, 8];
const [WRONG_STATE, NOT_OPENED, ID_NOT_SET, IN_PROGRESS, INVALID] = [0x15, 0x16, 0x18, 0x1f, 0x28];
const [IN, OUT] = [3, 2];

interface Channel {
  state: 'assigned' | 'open' | 'closing';
  readonly isScan: boolean;
  /**
   * The stick's key at the moment of assignment. A key set later does not reach a channel that
   * exists already, so the host must send the key first.
   */
  readonly key: string | null;
  id?: string;
  frequency?: number;
  period?: number;
  transfer?: number[];
  /**
   * Periods in a row without a page from the sensor.
   */
  missedPeriods: number;
}

const domError = (name: string, message: string) => new DOMException(message, name);
/**
 * The low byte of the number comes first: number 0x1234 of type 0x0b gives 34 12 0B 05 in
 * hexadecimal.
 */
const idOf = ({ number, type }: ScriptedAntSensor) => [number & 0xff, number >> 8, type, 5];

/**
 * `navigator.usb` with one ANT stick, as strict as the hardware: it refuses messages in the wrong state, hears nothing
 * without the right key, frequency and period, and takes one transfer a channel. Its answers are split and joined at random.
 */
export class ScriptedStick implements Usb, UsbDevice {
  readonly vendorId = 0x0fcf;
  readonly productId = 0x1009;
  readonly configurations = [
    {
      configurationValue: 1,
      interfaces: [
        {
          alternates: [
            {
              endpoints: [
                { type: 'bulk', direction: 'out', endpointNumber: OUT, packetSize: 64 },
                { type: 'bulk', direction: 'in', endpointNumber: IN, packetSize: 64 },
              ] as const,
            },
          ],
        },
      ],
    },
  ];

  readonly sensors: ScriptedAntSensor[] = [];
  /** Every frame that the host wrote. */
  readonly written: string[] = [];
  /** The messages that were answered with an error. */
  readonly refusals: string[] = [];
  readonly channels = new Map<number, Channel>();
  channelCount = 8;
  announcesStartUp = true;
  isHeldByAnotherProgram = false;
  riderCancels = false;
  /** How many of the next transfers the sensor misses. */
  transfersToLose = 0;

  /**
   * The host goes from closed through open and configured to claimed, one step at a time;
   * expectLink refuses a step taken out of order. The radio is heard only while claimed.
   */
  private link: 'unplugged' | 'closed' | 'open' | 'configured' | 'claimed' = 'closed';
  private isGranted = false;
  private key: string | null = null;
  /** What another program left behind: it appends the signal strength too, until the stick is reset. */
  private extensionFlag: number | null = 0xe0;
  /**
   * Bytes on their way to the host. They wait here until a read takes them, and are dropped when
   * the device closes or is unplugged.
   */
  private output: number[] = [];
  /**
   * The one transferIn that still waits for bytes.
   */
  private read: { resolve(result: USBInTransferResult): void; reject(failure: Error): void } | null = null;
  private readonly connectListeners: (() => void)[] = [];
  private readonly chance: Chance;
  private isClockRunning = false;

  constructor(seed = 1) {
    this.chance = new Chance(seed);
  }

  add<Sensor extends ScriptedAntSensor>(sensor: Sensor): Sensor {
    this.sensors.push(sensor);
    return sensor;
  }

  unplug(): void {
    this.link = 'unplugged';
    // The channels vanish without a CLOSED message; the host learns of it from the failed read.
    this.channels.clear();
    this.failRead(domError('NetworkError', 'A transfer error has occurred.'));
  }

  plugIn(): void {
    this.link = 'closed';
    // A device that the rider has not granted yet comes back without an event.
    if (this.isGranted) for (const listener of this.connectListeners) listener();
  }

  /** Puts bytes into the stream as they are. */
  emitBytes(bytes: readonly number[]): void {
    this.output.push(...bytes);
    // Waiting for a microtask lets frames emitted in the same turn gather, so that one read can
    // carry several.
    queueMicrotask(() => this.answerRead());
  }

  emit(id: number, data: readonly number[]): void {
    const frame = [0xa4, data.length, id, ...data];
    // The last byte is the XOR of those before it, which makes the XOR of a whole frame 0.
    // emit(0x6f, [0x20]) puts out A4 01 6F 20 EA.
    this.emitBytes([...frame, frame.reduce((sum, byte) => sum ^ byte)]);
  }

  // navigator.usb

  async getDevices(): Promise<UsbDevice[]> {
    return this.isGranted && this.link !== 'unplugged' ? [this] : [];
  }

  async requestDevice({ filters }: USBDeviceRequestOptions): Promise<UsbDevice> {
    // Only a plain false refuses. Where there is no userActivation, the value is undefined and the
    // request goes on.
    if (globalThis.navigator?.userActivation?.isActive === false)
      throw domError('SecurityError', 'Must be handling a user gesture.');
    const isListed = filters.some(
      ({ vendorId, productId }) => vendorId === this.vendorId && productId === this.productId,
    );
    if (!isListed || this.riderCancels || this.link === 'unplugged')
      throw domError('NotFoundError', 'No device selected.');
    this.isGranted = true;
    return this;
  }

  addEventListener(_: 'connect', listener: () => void): void {
    this.connectListeners.push(listener);
  }

  // The USB device

  async open(): Promise<void> {
    this.expectLink('closed');
    this.link = 'open';
    // The clock starts this late so that it is one of the test's fake timers.
    if (!this.isClockRunning) setInterval(() => this.passPeriod(), PERIOD);
    // Stays true after close, so opening again does not start a second clock that would double the
    // pace.
    this.isClockRunning = true;
  }

  async selectConfiguration(value: number): Promise<void> {
    this.expectLink('open', value === 1);
    this.link = 'configured';
  }

  async claimInterface(number: number): Promise<void> {
    this.expectLink('configured', number === 0);
    if (this.isHeldByAnotherProgram) throw domError('NetworkError', 'Unable to claim interface.');
    this.link = 'claimed';
  }

  async close(): Promise<void> {
    if (this.link === 'unplugged') throw domError('NotFoundError', 'The device was disconnected.');
    this.link = 'closed';
    this.failRead(domError('AbortError', 'The transfer was cancelled.'));
  }

  async clearHalt(): Promise<void> {}

  async transferIn(endpoint: number, length: number): Promise<USBInTransferResult> {
    // Only one read may wait at a time, since there is room for one in this.read.
    this.expectLink('claimed', endpoint === IN && length === 64 && !this.read);
    return new Promise((resolve, reject) => {
      this.read = { resolve, reject };
      this.answerRead();
    });
  }

  async transferOut(endpoint: number, bytes: Uint8Array): Promise<USBOutTransferResult> {
    this.expectLink('claimed', endpoint === OUT);
    const [sync, length, id = 0, ...rest] = bytes;
    this.written.push(hex([...bytes]));
    // The length counts the data without the checksum. In A4 01 4A 00 EF the rest is 00 EF, so 1
    // fits, and the XOR of all five bytes is 0.
    const isIntact = sync === 0xa4 && length === rest.length - 1 && bytes.reduce((sum, byte) => sum ^ byte) === 0;
    const code = isIntact ? this.obey(id, rest.slice(0, -1)) : INVALID;
    if (code !== null) this.emit(0x40, [rest[0] ?? 0, id, code]);
    // OK is 0 and null has no code, so only errors are kept.
    if (code) this.refusals.push(hex([...bytes]));
    // The transfer succeeds even if the message was refused; the refusal reaches the host through
    // transferIn.
    return { status: 'ok', bytesWritten: bytes.length };
  }

  private expectLink(link: typeof this.link, isValid = true): void {
    // Comes first, so that a missing device gives NotFoundError whatever step was expected.
    if (this.link === 'unplugged') throw domError('NotFoundError', 'The device was disconnected.');
    if (this.link !== link || !isValid) throw domError('InvalidStateError', `Not possible while ${this.link}.`);
  }

  private answerRead(): void {
    const { read } = this;
    if (!read || !this.output.length) return;
    // Cleared before the answer, so that the host can start its next read.
    this.read = null;
    // A small size cuts a frame in pieces and a large one joins several. The remainder waits for
    // the next read.
    const size = Math.ceil(this.chance.between(0, this.chance.pick([4, 20, 64])));
    // The bytes lie inside a larger buffer, as a view's may.
    const bytes = Uint8Array.of(0xa4, ...this.output.splice(0, size));
    // Offset 1 skips the extra byte in front, which a reader that ignores byteOffset would take
    // for data.
    read.resolve({ status: 'ok', data: new DataView(bytes.buffer, 1) });
  }

  private failRead(failure: Error): void {
    this.output = [];
    this.read?.reject(failure);
    this.read = null;
  }

  // The radio

  /** Gives the code of the answer, or null for a message that is answered in another way. */
  private obey(id: number, [number = 0, ...data]: number[]): number | null {
    if (id === 0x4a) return this.reset();
    if (id === 0x4d && data[0] === 0x54) {
      this.emit(0x54, [this.channelCount, 3, 0, 0xba, 0x36, 0, 0xdf]);
      return null;
    }
    if (id === 0x46 && number === 0 && data.length === 8) {
      this.key = hex(data);
      return OK;
    }
    if (id === 0x66) {
      // Switching on keeps a flag that is there: 0xe0 stays 0xe0. After a reset or a switch to off
      // it is null, and switching on gives 0x80.
      this.extensionFlag = data[0] ? (this.extensionFlag ?? 0x80) : null;
      return OK;
    }
    const channel = this.channels.get(number);
    if (number >= this.channelCount) return INVALID;
    // Only 0x42 makes a channel. It needs a free number, and every other message that gets this
    // far needs a number in use.
    if (id !== 0x42) return channel ? this.obeyOnChannel(id, number, channel, data) : WRONG_STATE;
    if (channel) return WRONG_STATE;
    this.channels.set(number, {
      state: 'assigned',
      isScan: data[2] === 1,
      key: data[1] === 0 ? this.key : null,
      missedPeriods: 0,
    });
    return OK;
  }

  private obeyOnChannel(id: number, number: number, channel: Channel, data: number[]): number | null {
    const [low = 0, high = 0] = data;
    switch (id) {
      case 0x41:
        // An open channel must be closed first, and counts as closed only once closeChannel has
        // put it back to "assigned".
        if (channel.state !== 'assigned') return WRONG_STATE;
        this.channels.delete(number);
        return OK;
      case 0x43:
        // Low byte first: F6 1F gives 246 + 256 × 31 = 8182.
        channel.period = low + 256 * high;
        return OK;
      case 0x44:
      case 0x63:
        return OK;
      case 0x45:
        channel.frequency = low;
        return OK;
      case 0x51:
        channel.id = hex(data);
        return OK;
      case 0x4b:
        if (channel.state !== 'assigned') return WRONG_STATE;
        // Only the id is required for opening. With a wrong key, frequency or period the channel
        // opens all the same, but hears nothing.
        if (!channel.id) return ID_NOT_SET;
        Object.assign(channel, { state: 'open', missedPeriods: 0 });
        return OK;
      // The scan takes the whole radio.
      case 0x5b:
        if (channel.state !== 'assigned' || number !== 0 || this.channels.size > 1) return WRONG_STATE;
        Object.assign(channel, { state: 'open', isScan: true });
        return OK;
      case 0x4c:
        if (channel.state !== 'open') return WRONG_STATE;
        // Just a mark: the next passPeriod does the closing and sends CLOSED.
        channel.state = 'closing';
        return OK;
      case 0x4f:
        // A scan is refused too, as passPeriod does not call track for it and the transfer would
        // never end.
        if (channel.state !== 'open' || channel.isScan) return NOT_OPENED;
        if (channel.transfer) return IN_PROGRESS;
        if (data.length !== 8) return INVALID;
        channel.transfer = data;
        // The outcome follows from track, as TX_COMPLETED or TX_FAILED.
        return null;
      default:
        return INVALID;
    }
  }

  private reset(): null {
    this.channels.clear();
    // The host has to set the key again before it assigns channels.
    this.key = this.extensionFlag = null;
    if (this.announcesStartUp) this.emit(0x6f, [0x20]);
    return null;
  }

  private passPeriod(): void {
    // Taken before the check of the link, so the sensors move on while nobody listens. One page
    // per sensor serves all channels of this period.
    const pages = this.sensors.map((sensor) => ({ sensor, page: sensor.nextPage(PERIOD / 1000) }));
    if (this.link !== 'claimed') return;
    for (const [number, channel] of this.channels) {
      if (channel.state === 'closing') this.closeChannel(number, channel);
      if (channel.state !== 'open') continue;
      const heard = pages.filter(({ sensor }) => hears(channel, sensor));
      for (const { sensor, page } of heard) {
        // The flag and the sensor's id follow the page only while the extension is switched on.
        this.emit(0x4e, [number, ...page, ...(this.extensionFlag ? [this.extensionFlag, ...idOf(sensor)] : [])]);
      }
      if (!channel.isScan) this.track(number, channel, heard[0]?.sensor);
    }
  }

  private track(number: number, channel: Channel, sensor: ScriptedAntSensor | undefined): void {
    if (channel.transfer) {
      // With no sensor in hearing the transfer fails as well.
      const arrives = sensor && this.transfersToLose === 0;
      if (arrives) sensor.receive(channel.transfer);
      else this.transfersToLose = Math.max(0, this.transfersToLose - 1);
      channel.transfer = undefined;
      this.emit(0x40, [number, 1, arrives ? TX_COMPLETED : TX_FAILED]);
    }
    channel.missedPeriods = sensor ? 0 : channel.missedPeriods + 1;
    // 8 periods are 2 seconds. Testing for equality sends this once for each silence, not in every
    // period after it.
    if (channel.missedPeriods === 8) this.emit(0x40, [number, 1, GO_TO_SEARCH]);
    if (channel.missedPeriods < SEARCH_PERIODS) return;
    this.emit(0x40, [number, 1, SEARCH_TIMEOUT]);
    this.closeChannel(number, channel);
  }

  private closeChannel(number: number, channel: Channel): void {
    // The id, frequency, period and key stay, so the host can open the channel again without
    // setting them anew.
    Object.assign(channel, { state: 'assigned', transfer: undefined });
    this.emit(0x40, [number, 1, CLOSED]);
  }
}

function hears(channel: Channel, sensor: ScriptedAntSensor): boolean {
  if (!sensor.isInRange || channel.key !== TEST_NETWORK_KEY || channel.frequency !== 57) return false;
  // A scan hears sensors of any number and type, provided that the host has set an id of zeros.
  if (channel.isScan) return channel.id === '00 00 00 00';
  return channel.id === hex(idOf(sensor)) && channel.period === PERIODS.get(sensor.type);
}
