import { Bonjour, type Browser, type Service } from 'bonjour-service';
import type { EventEmitter } from 'node:events';
import { isIPv4 } from 'node:net';

const TRAINER_SERVICE = { type: 'wahoo-fitness-tnp', protocol: 'tcp' } as const;
/** A trainer announces itself only when it starts or is asked, and a question can get lost. */
const ASKING_INTERVAL = 5000;
/** Anything on the network can announce names without end. The one heard longest ago makes room. */
const MOST_TRAINERS = 64;

/** Without any of these, questions go to the multicast group of the local network. */
export interface ZeroconfOptions {
  readonly ip?: string;
  readonly port?: number;
  readonly multicast?: boolean;
  /** The address to listen on, or false for a port of the system's choice. */
  readonly bind?: string | false;
}

export interface AnnouncedTrainer {
  readonly name: string;
  readonly address: string;
  readonly port: number;
}

/** Knows the trainers that have announced themselves. It stays off the network until it is first asked. */
export class TrainerFinder {
  /** The one heard longest ago comes first. */
  private readonly trainers = new Map<string, AnnouncedTrainer>();
  private readonly listeners = new Set<(trainer: AnnouncedTrainer) => void>();
  private bonjour: Bonjour | null = null;
  private browser: Browser | null = null;
  private asking: ReturnType<typeof setInterval> | undefined;
  private hasComplained = false;

  /** Without options, it never finds anything. */
  constructor(
    private readonly options: ZeroconfOptions | undefined,
    private readonly log: (line: string) => void,
  ) {}

  isAnnounced(address: string, port: number): boolean {
    return [...this.trainers.values()].some((trainer) => trainer.address === address && trainer.port === port);
  }

  /** Reports each trainer whenever it answers, until the returned function is called. */
  watch(listener: (trainer: AnnouncedTrainer) => void): () => void {
    if (!this.listeners.size) this.asking = setInterval(() => this.ask(), ASKING_INTERVAL);
    this.listeners.add(listener);
    this.ask();
    return () => {
      this.listeners.delete(listener);
      if (!this.listeners.size) clearInterval(this.asking);
    };
  }

  /** Each question gets a new zeroconf browser, because one that knows a trainer does not notice its new address. */
  ask(): void {
    if (!this.options) return;
    this.bonjour ??= this.open(this.options);
    this.browser?.stop();
    this.browser = this.bonjour.find(TRAINER_SERVICE, (service) => this.onAnnounced(service));
    this.browser.on('down', ({ name }: Service) => this.trainers.delete(name));
  }

  stop(): void {
    clearInterval(this.asking);
    this.close();
  }

  private open(options: ZeroconfOptions): Bonjour {
    const onFailure = (failure: Error) => {
      if (!this.hasComplained) this.log(`Trainers on the local network cannot be found: ${failure.message}`);
      this.hasComplained = true;
      if (this.bonjour === bonjour) this.close();
    };
    const bonjour = new Bonjour(options, onFailure);
    // The library passes a taken port to no callback, and an error event without a listener would end the process.
    const socket: EventEmitter = bonjour['server'].mdns;
    socket.on('error', onFailure);
    return bonjour;
  }

  private close(): void {
    this.browser?.stop();
    this.bonjour?.destroy();
    this.browser = this.bonjour = null;
  }

  private onAnnounced(service: Service): void {
    const { name, port } = service;
    const address = addressOf(service);
    if (!address || !port) return;
    const trainer = { name, address, port };
    this.trainers.delete(name);
    this.trainers.set(name, trainer);
    const [oldest] = this.trainers.keys();
    if (this.trainers.size > MOST_TRAINERS) this.trainers.delete(oldest!);
    for (const listener of this.listeners) listener(trainer);
  }
}

/**
 * An announcement may hold no address, or only an IPv6 one that is useless without its interface. The sender's address
 * serves then. Another machine must not point the bridge at the ports that this one keeps to itself.
 */
export function addressOf({ addresses = [], referer }: Pick<Service, 'addresses' | 'referer'>): string | undefined {
  const usable = addresses.filter((address) => isIPv4(address) && !/^(127|0)\./.test(address));
  return usable.find((address) => address === referer?.address) ?? usable[0] ?? referer?.address;
}
