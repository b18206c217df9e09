import { Chance } from '@service/sample/Chance';
import { noor, robin, sentRide } from '../service';
import { calendar } from './calendar';
import { choices } from './choices';
import { Hand, type Step } from './Hand';
import { inWorld } from './inWorld';
import { look, rideName, WORKOUTS } from './look';
import { rides } from './rides';
import { type Rider, SimulatedDevice } from './SimulatedDevice';
import type { SimulatedService } from './SimulatedService';
import { Told, type View } from './Told';
import { trouble } from './trouble';
import { MINUTE, type World } from './World';

const DAY = 24 * 60 * MINUTE;
const ROUNDS = 2;
const STEPS_PER_ROUND = 20;
/** A device tries again what has failed, and waits this long at most. */
const LONGEST_RETRY = 5 * MINUTE;
const STEPS: Readonly<Record<string, Step>> = { ...choices, ...rides, ...calendar, ...trouble };

export interface Story {
  readonly steps: readonly string[];
  /** What was wrong after all devices had synchronised. */
  readonly faults: readonly string[];
}

/** Lets two riders use three devices, against the real web service. The seed decides what they do. */
export async function simulate(seed: number): Promise<Story> {
  const chance = new Chance(Math.imul(seed, 0x9e3779b1));
  const { database, data } = await beginning();
  return inWorld(chance, data, async (world, service) => {
    try {
      return await new Simulation(chance, world, service, database).run();
    } finally {
      await service.stop();
    }
  });
}

let made: Promise<{ readonly database: Uint8Array; readonly data: Uint8Array }> | undefined;

/**
 * The database of a device on which both riders have signed in once, and the data of its web service. Starting from them
 * saves the first synchronisation, which takes far longer than later ones.
 */
function beginning() {
  return (made ??= inWorld(new Chance(0), undefined, async (world, service) => {
    const device = await SimulatedDevice.buy('a device', world, service);
    for (const rider of [robin, noor]) {
      await device.signIn(rider);
      await world.pass(5 * MINUTE);
    }
    const database = await device.disk.handle.export();
    for (const rider of [robin, noor]) {
      await device.signIn(rider);
      await device.use(({ client }) => client.put('v4/workoutrecords', passedRide(rider, world.now)));
    }
    device.end();
    return { database, data: await service.stop() };
  }));
}

/** Gives the rider a level that can be lost. */
function passedRide({ member }: Rider, now: number) {
  const DateTime = new Date(now - DAY).toISOString();
  return sentRide({ Id: crypto.randomUUID(), MemberId: member.Id, DateTime, WorkoutId: WORKOUTS[0] });
}

class Simulation {
  private readonly steps: string[] = [];
  private readonly faults: string[] = [];
  private readonly told = new Map<Rider, Told>([
    [robin, new Told()],
    [noor, new Told()],
  ]);
  private devices: SimulatedDevice[] = [];

  constructor(
    private readonly chance: Chance,
    private readonly world: World,
    private readonly service: SimulatedService,
    private readonly database: Uint8Array,
  ) {}

  async run(): Promise<Story> {
    await this.begin();
    for (let round = 0; round < ROUNDS && this.faults.length === 0; round++) {
      const loss = this.chance.pick([null, 'no data', 'a backup'] as const);
      if (loss) await this.loseData(loss);
      for (let step = 1; step <= STEPS_PER_ROUND; step++) await this.goOn(round * STEPS_PER_ROUND + step);
      await this.calmDown();
      // A backup has forgotten what was deleted since.
      for (const rider of this.told.keys()) await this.compare(rider, await this.takeUpAll(rider), loss === 'a backup');
    }
    // A device that was not used in between gets everything from the web service.
    const oldPhone = await this.takeDevice('old phone', robin);
    for (const rider of this.told.keys()) {
      if (oldPhone.rider !== rider) await oldPhone.signIn(rider);
      await this.world.pass(5 * MINUTE);
      await this.compare(rider, [oldPhone]);
    }
    oldPhone.end();
    for (const device of this.devices) device.end();
    return { steps: this.steps, faults: [...this.faults, ...this.world.faults] };
  }

  private async begin(): Promise<void> {
    const owners = { phone: robin, tablet: robin, laptop: noor };
    for (const [name, rider] of Object.entries(owners)) this.devices.push(await this.takeDevice(name, rider));
    for (const [rider, told] of this.told) {
      const device = this.devices.find((each) => each.rider === rider)!;
      told.agreeOn((await device.use(look))!);
    }
  }

  private async takeDevice(name: string, rider: Rider): Promise<SimulatedDevice> {
    const device = await SimulatedDevice.buy(name, this.world, this.service, this.database);
    await device.signIn(rider);
    await this.world.pass(5 * MINUTE);
    return device;
  }

  private async goOn(number: number): Promise<void> {
    const device = this.chance.pick(this.devices);
    const name = this.chance.pick(Object.keys(STEPS));
    if (!device.isOn) await device.start();
    if (!device.isSignedIn) await device.signIn(device.rider);
    if (!device.isSignedIn && !(name in trouble)) return;

    const whose = `${device.name} (${device.rider.member.Username})`;
    const shown = device.isSignedIn ? await device.use(look) : undefined;
    const hand = new Hand(device, this.told.get(device.rider)!, shown ?? new Map(), this.chance, number);
    const result = await STEPS[name]!(hand);
    if (result === null) return;
    this.note(`${whose} ${name}: ${result}`);
    await this.world.pass(this.chance.pick([0, 0, 1, 5]) * MINUTE);
  }

  /**
   * The devices in use bring the data back. Until then, a change on a device that was never up to date would make its old
   * copy the latest.
   */
  private async loseData(left: 'no data' | 'a backup'): Promise<void> {
    await this.service.loseData(left === 'a backup');
    this.note(`The web service starts with ${left}.`);
    for (const device of this.devices.filter(({ isSignedIn }) => isSignedIn)) await device.rest(25 * MINUTE);
    await this.world.pass(5 * MINUTE);
  }

  /** Ends every fault, starts every device and connects it. They must send their rides without the riders' help. */
  private async calmDown(): Promise<void> {
    for (const device of this.devices) {
      // A fault that is still due could stop the device again while it starts.
      device.line.trouble = null;
      if (!device.isOn) await device.start();
      device.setConnected(true);
    }
    await this.world.pass(LONGEST_RETRY + 5 * MINUTE);
    this.note('All is quiet.');
    for (const device of this.devices.filter(({ isSignedIn }) => isSignedIn)) {
      const unsent = (await device.unsentRides()).filter(({ memberId }) => memberId === device.rider.member.Id);
      for (const { id } of unsent) this.faults.push(`The ${device.name} keeps ${rideName(id)} to itself`);
    }
  }

  /** The rider uses every device on which they have signed in, so that all devices receive each other's changes. */
  private async takeUpAll(rider: Rider): Promise<SimulatedDevice[]> {
    const devices = this.devices.filter(({ riders }) => riders.has(rider));
    // The last device already has the changes of all others.
    for (const device of [...devices, ...devices.slice(0, -1)]) {
      if (device.isSignedIn && device.rider === rider) await device.rest(25 * MINUTE);
      else await device.signIn(rider);
      await this.world.pass(5 * MINUTE);
    }
    return devices;
  }

  /** Every device must show what the rider was told, and the same as the other devices. */
  private async compare(rider: Rider, devices: readonly SimulatedDevice[], mayReturn = false): Promise<void> {
    const name = rider.member.Username;
    const told = this.told.get(rider)!;
    let first: View | undefined;
    for (const device of devices) {
      const view = (await device.use(look))!;
      this.faults.push(...told.findFaults(view, mayReturn).map((fault) => `${name}, ${device.name}: ${fault}`));
      first ??= view;
      for (const field of new Set([...first.keys(), ...view.keys()])) {
        if (first.get(field) === view.get(field)) continue;
        const values = `${first.get(field)} on the ${devices[0]!.name}, and ${view.get(field)} on the ${device.name}`;
        this.faults.push(`${name}: ${field} is ${values}`);
      }
    }
    told.agreeOn(first!);
  }

  private note(text: string): void {
    this.steps.push(`${new Date(this.world.now).toISOString().slice(5, 16)} ${text}`);
  }
}
