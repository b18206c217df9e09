import type { Timers } from '../timers/Timers';
import { type AntFrame, encodeFrame, FrameReader } from './antFrames';
import type { UsbDevice } from './usb';

const START_UP = 0x6f;
const CAPABILITIES = 0x54;
const PACKET_SIZE = 64;
/** Milliseconds. */
const ANSWER_LIMIT = 1000;

const resetSystem = (): AntFrame => ({ id: 0x4a, data: [0] });
const requestCapabilities = (): AntFrame => ({ id: 0x4d, data: [0, CAPABILITIES] });

export interface AntStickListener {
  onFrame(frame: AntFrame): void;
  /** The stick was pulled out or has failed, and is closed. */
  onLost(failure: unknown): void;
}

/** One session with an ANT stick over WebUSB, from its reset until it is closed or lost. */
export class AntStick {
  /** How many channels the radio has. */
  channelCount = 0;

  private readonly endpoints = { in: 0, out: 0 };
  private isOpen = false;
  private listener: AntStickListener | null = null;
  private onSetupFrame: ((frame: AntFrame) => void) | null = null;

  private constructor(
    private readonly device: UsbDevice,
    private readonly timers: Timers,
  ) {}

  /** Rejects while another program or a driver of the system holds the stick. */
  static async open(device: UsbDevice, timers: Timers, listener: AntStickListener): Promise<AntStick> {
    const stick = new AntStick(device, timers);
    try {
      await stick.claim();
      await stick.reset();
    } catch (failure) {
      await stick.close();
      throw failure;
    }
    stick.listener = listener;
    return stick;
  }

  async write(frame: AntFrame): Promise<void> {
    const { status } = await this.device.transferOut(this.endpoints.out, encodeFrame(frame));
    if (status === 'stall') await this.device.clearHalt('out', this.endpoints.out);
    if (status !== 'ok') throw new Error(`The ANT stick did not take the message: ${status}`);
  }

  /** Never rejects: a stick that was pulled out has nothing left to close. */
  async close(): Promise<void> {
    this.isOpen = false;
    await this.device.close().catch(() => {});
  }

  private async claim(): Promise<void> {
    const [configuration] = this.device.configurations;
    const endpoints = configuration?.interfaces[0]?.alternates[0]?.endpoints;
    if (!endpoints) throw new Error('The ANT stick has no endpoints');
    await this.device.open();
    await this.device.selectConfiguration(configuration.configurationValue);
    await this.device.claimInterface(0);
    for (const { type, direction, endpointNumber } of endpoints) {
      if (type === 'bulk') this.endpoints[direction] = endpointNumber;
    }
    this.isOpen = true;
    void this.keepReading();
  }

  /** The reset clears what another program has configured. Some sticks do not announce their start after it. */
  private async reset(): Promise<void> {
    await this.ask(resetSystem(), START_UP);
    this.channelCount = (await this.ask(requestCapabilities(), CAPABILITIES))?.data[0] ?? 0;
    if (!this.channelCount || !this.isOpen) throw new Error('The ANT stick does not answer');
  }

  /** Null when no answer comes in time. */
  private async ask(question: AntFrame, answerId: number): Promise<AntFrame | null> {
    const answer = new Promise<AntFrame | null>((resolve) => {
      const limit = this.timers.setTimeout('ANT stick set-up', ANSWER_LIMIT, () => resolve(null));
      this.onSetupFrame = (frame) => {
        if (frame.id !== answerId) return;
        limit.dispose();
        resolve(frame);
      };
    });
    await this.write(question);
    return answer;
  }

  /** The stick's buffer is small, so a read is pending at all times. Pulling the stick out rejects that read. */
  private async keepReading(): Promise<void> {
    const reader = new FrameReader();
    try {
      while (this.isOpen) {
        const { status, data } = await this.device.transferIn(this.endpoints.in, PACKET_SIZE);
        if (status === 'stall') await this.device.clearHalt('in', this.endpoints.in);
        if (!data) continue;
        for (const frame of reader.read(new Uint8Array(data.buffer, data.byteOffset, data.byteLength))) {
          // Each frame is delivered in a microtask of its own, so that a listener's exception cannot end the reading.
          queueMicrotask(() => this.deliver(frame));
        }
      }
    } catch (failure) {
      if (!this.isOpen) return;
      await this.close();
      this.listener?.onLost(failure);
    }
  }

  private deliver(frame: AntFrame): void {
    if (!this.isOpen) return;
    if (this.listener) this.listener.onFrame(frame);
    else this.onSetupFrame?.(frame);
  }
}
