import { toHexString } from '@app/devices/ble/gatt/bytes';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import type { ZeroconfOptions } from '@service/bridge/TrainerFinder';
import { Chance } from '@service/sample/Chance';
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { createServer, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { WahooFirmware } from './bluetooth/makersTrainers';
import { type Bytes, toByteArray } from './bluetooth/ScriptedPeripheral';

const LOOPBACK = '127.0.0.1';
export const MEASUREMENT_UUID = '00 00 2A 63 00 00 10 00 80 00 00 80 5F 9B 34 FB';
export const CONTROL_POINT_UUID = 'A0 26 E0 05 0A 7D 4A B3 97 FA F1 50 0F 9F EB 8B';

/**
 * A KICKR on the network, without leaving this machine: it answers zeroconf questions that are sent to its own UDP port,
 * and takes one TCP connection at a time. What it sends is split and joined at random, the same way in every run.
 */
export class ScriptedNetworkTrainer {
  /** What the page did that hardware would have refused. */
  readonly violations: string[] = [];
  /** The frames of the present connection, in hexadecimal. */
  frames: string[] = [];
  connections = 0;
  /** While this is false, connections are cut as soon as they are made. */
  isPluggedIn = true;
  /** The number of coming connections that bring no data at all. */
  muteConnections = 0;
  firmware = this.newFirmware();

  private readonly tcp = createServer({ noDelay: true }, (socket) => this.accept(socket));
  private readonly udp = createSocket('udp4');
  private readonly chance = new Chance(13);
  private socket: Socket | null = null;
  private enabled = new Set<string>();
  private unsent: number[] = [];
  private readonly sending = new OneAtATime();

  private constructor(readonly name: string) {}

  static async start(name = 'KICKR CORE 12AB'): Promise<ScriptedNetworkTrainer> {
    const trainer = new ScriptedNetworkTrainer(name);
    const { tcp, udp } = trainer;
    await Promise.all([once(tcp.listen(0, LOOPBACK), 'listening'), once(udp.bind(0, LOOPBACK), 'listening')]);
    udp.on('message', (question, asker) => {
      if (question.includes('_wahoo-fitness-tnp'))
        udp.send(announcement(name, trainer.port), asker.port, asker.address);
    });
    return trainer;
  }

  get port(): number {
    const address = this.tcp.address();
    return typeof address === 'object' ? (address?.port ?? 0) : 0;
  }

  /** For `startService`. */
  get zeroconf(): ZeroconfOptions {
    return { ip: LOOPBACK, port: this.udp.address().port, multicast: false, bind: false };
  }

  get isConnected(): boolean {
    return this.socket !== null;
  }

  /** Resolves when the last byte has left. */
  report(power = this.firmware.targetWatts ?? 0): Promise<void> {
    return this.notify(MEASUREMENT_UUID, [0, 0, power & 0xff, power >> 8]);
  }

  async notify(uuid: string, value: Bytes): Promise<void> {
    if (this.enabled.has(uuid)) await this.sendFrame(6, 0, [...toByteArray(uuid), ...toByteArray(value)]);
  }

  send(bytes: Iterable<number>): Promise<void> {
    this.unsent.push(...bytes);
    return this.sending.run(async () => {
      while (this.unsent.length > 0) {
        this.socket?.write(Uint8Array.from(this.unsent.splice(0, Math.ceil(this.chance.between(0, 40)))));
        // Without the pause, the pieces would arrive as one.
        await pause(1);
      }
    });
  }

  unplug(): void {
    this.isPluggedIn = false;
    this.socket?.resetAndDestroy();
  }

  async stop(): Promise<void> {
    this.unplug();
    await Promise.all([once(this.udp.close(), 'close'), once(this.tcp.close(), 'close')]);
  }

  private newFirmware(): WahooFirmware {
    return new WahooFirmware((reason) => this.violations.push(reason));
  }

  private accept(socket: Socket): void {
    socket.on('error', () => {});
    if (this.socket || !this.isPluggedIn) return void socket.destroy();
    this.socket = socket;
    this.connections++;
    this.frames = [];
    this.unsent = [];
    this.enabled = new Set();
    this.firmware = this.newFirmware();
    let pending = Buffer.alloc(0);
    socket.on('close', () => (this.socket = null));
    if (this.muteConnections-- > 0) return void socket.resume();
    socket.on('data', (chunk) => {
      pending = Buffer.concat([pending, chunk]);
      while (pending.length >= 6 && pending.length >= 6 + pending.readUInt16BE(4)) {
        const length = 6 + pending.readUInt16BE(4);
        this.obey(pending.subarray(0, length));
        pending = pending.subarray(length);
      }
    });
  }

  private obey(frame: Buffer): void {
    const [version, message, sequenceNumber, responseCode] = frame;
    const [uuid, value] = [toHexString(frame.subarray(6, 22)), frame.subarray(22)];
    const isInTurn = version === 1 && responseCode === 0 && sequenceNumber === this.frames.length % 256;
    const isEnabling = message === 5 && [MEASUREMENT_UUID, CONTROL_POINT_UUID].includes(uuid) && value[0] === 1;
    const isCommand = message === 4 && uuid === CONTROL_POINT_UUID && this.enabled.has(uuid);
    this.frames.push(toHexString(frame));
    if (!isInTurn || !(isEnabling || isCommand)) return void this.violations.push(`Refused: ${toHexString(frame)}`);
    void this.sendFrame(message, sequenceNumber, [...frame.subarray(6, 22)]);
    if (isEnabling) this.enabled.add(uuid);
    else void this.notify(uuid, this.firmware.obey(value));
  }

  private sendFrame(message: number, sequenceNumber: number, body: readonly number[]): Promise<void> {
    return this.send([1, message, sequenceNumber, 0, ...word(body.length), ...body]);
  }
}

const word = (value: number) => [value >> 8, value & 0xff];

/** A DNS answer with a pointer record and a service record. Like some real ones, it names no address. */
export function announcement(name: string, port: number): Uint8Array {
  const labels = (...texts: string[]) => [...texts.flatMap((text) => [text.length, ...Buffer.from(text)]), 0];
  const record = (owner: number[], type: number, data: number[]) => [
    ...owner,
    ...word(type),
    ...word(1),
    0,
    0,
    ...word(120),
    ...word(data.length),
    ...data,
  ];
  const serviceType = ['_wahoo-fitness-tnp', '_tcp', 'local'];
  const instance = labels(name, ...serviceType);
  return Uint8Array.of(
    ...toByteArray('0000 8400 0000 0002 0000 0000'),
    ...record(labels(...serviceType), 12, instance),
    ...record(instance, 33, [0, 0, 0, 0, ...word(port), ...labels('kickr', 'local')]),
  );
}
