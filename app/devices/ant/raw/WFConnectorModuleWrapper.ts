import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { TimerFactoryType, UsbType } from '@app/core/system/platformTokens';
import { AntStick } from '@platform/ant/AntStick';
import { chooseAntStick, knownAntSticks, type UsbDevice } from '@platform/ant/usb';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { action, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { RadioObstacle } from '../../transports/connectors';
import type { IncomingMessage, OutgoingMessage } from './antMessages';
import { AntNetworkKey } from './AntNetworkKey';

/** A stick that failed without being pulled out is opened again after this many milliseconds. */
const REOPEN_DELAY = 1000;

type StateListener = (event: { readonly isHardwareAvailable: boolean }) => void;

/**
 * The ANT hardware: the one USB stick in use, if there is any. A stick that the rider has chosen once is opened whenever
 * it is plugged in, as long as there is a network key. Observable.
 */
export class WFConnectorModuleWrapper {
  static readonly singleton = true;

  private stick: AntStick | null = null;
  private wasRefused = false;
  private readonly keyLoaded: Promise<void> | null;
  private readonly changes = new OneAtATime();
  private readonly stateListeners: StateListener[] = [];
  private readonly messageListeners: ((message: IncomingMessage) => void)[] = [];

  constructor(
    private readonly usb = inject(UsbType),
    private readonly networkKey = inject(AntNetworkKey),
    private readonly timers = inject(TimerFactoryType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'ANT'),
  ) {
    // The key is read before the radios start, so that no screen calls it missing meanwhile.
    this.keyLoaded =
      usb && networkKey.load().catch((failure: unknown) => logger.log('The network key is unreadable:', failure));
    makeObservable<this, 'stick' | 'wasRefused' | 'use'>(this, {
      stick: observableRef,
      wasRefused: observable,
      use: action,
    });
  }

  get isHardwareAvailable(): boolean {
    return this.stick !== null;
  }

  get obstacle(): RadioObstacle | null {
    if (!this.usb) return 'unsupported-browser';
    if (!this.networkKey.bytes) return 'no-network-key';
    if (this.stick) return null;
    return this.wasRefused ? 'access-denied' : 'no-hardware';
  }

  getHardwareInfo(): { maxAntConnections: number } {
    return { maxAntConnections: this.stick?.channelCount ?? 0 };
  }

  addHardwareConnectorStateChangeEventListener(listener: StateListener): void {
    this.stateListeners.push(listener);
  }

  addANTMessageReceivedEventListener(listener: (message: IncomingMessage) => void): void {
    this.messageListeners.push(listener);
  }

  /** Called once. It asks the rider for nothing. */
  async setup(): Promise<void> {
    if (!this.usb) return;
    await this.keyLoaded;
    this.usb.addEventListener('connect', () => void this.checkAgain());
    reaction(
      () => this.networkKey.bytes,
      () => void this.restart(),
    );
    await this.checkAgain();
  }

  /** Opens the browser's chooser, so nothing may be awaited before it. Rejects when the chosen stick cannot be used. */
  async choose(): Promise<void> {
    const device = this.usb && (await chooseAntStick(this.usb));
    if (device) await this.changes.run(() => this.open(device));
  }

  /** Opens a stick that was chosen before, unless one is open. Never rejects. */
  checkAgain(): Promise<void> {
    const { usb } = this;
    const report = (failure: unknown) => this.logger.log('The ANT stick cannot be opened:', failure);
    const openAny = async () => {
      const devices = usb ? await knownAntSticks(usb) : [];
      if (!devices.length) runInAction(() => (this.wasRefused = false));
      for (const device of devices) await this.open(device).catch(report);
    };
    return this.changes.run(openAny).catch(report);
  }

  async write({ messageId, data }: OutgoingMessage): Promise<void> {
    if (!this.stick) throw new Error('No ANT stick is open');
    await this.stick.write({ id: messageId, data });
  }

  private async open(device: UsbDevice): Promise<void> {
    if (this.stick || !this.networkKey.bytes) return;
    try {
      const stick = await AntStick.open(device, this.timers, {
        onFrame: (message) => this.messageListeners.forEach((listener) => listener(message)),
        onLost: (failure) => this.onLost(failure),
      });
      this.use(stick);
    } catch (failure) {
      runInAction(() => (this.wasRefused = true));
      throw failure;
    }
  }

  /** Open channels keep the key that they were assigned with, so a new key needs a reset. */
  private async restart(): Promise<void> {
    await this.changes.run(async () => {
      const { stick } = this;
      this.use(null);
      await stick?.close();
    });
    await this.checkAgain();
  }

  private onLost(failure: unknown): void {
    this.logger.log('The ANT stick is gone:', failure);
    this.use(null);
    this.timers.setTimeout('reopen ANT stick', REOPEN_DELAY, () => void this.checkAgain());
  }

  private use(stick: AntStick | null): void {
    if (stick === this.stick) return;
    this.stick = stick;
    this.wasRefused = false;
    for (const listener of this.stateListeners) listener({ isHardwareAvailable: stick !== null });
  }
}
