import { clamp } from '@app/core/tools/numbers';

const STEP = 0.1;
const USUAL_CADENCE = 90;
/** What the flywheel holds at that cadence, in joules. A rider of 30 kg at 36 km/h has as much. */
const USUAL_ENERGY = 1500;
/** A brake grips less the slower it turns. Below this cadence it cannot take 200 W. */
const CADENCE_FOR_200_WATTS = 30;
const DEAD_SECONDS = 0.3;
/** How many more watts a rider gives for each turn a minute that the pedals are too slow. */
const DETERMINATION = 15;
/** Who cannot turn the pedals faster than this for some seconds gives up, and tries again after a rest. */
const HOPELESS_CADENCE = 30;
const STRUGGLE_SECONDS = 6;
const REST_SECONDS = 5;
const KILOMETRES_PER_HOUR = 36 / USUAL_CADENCE;

/** What a brake takes: a target in watts, or watts that follow the speed in km/h, as on a road. */
export type Brake = number | ((speed: number) => number);

export interface Physique {
  /** What the rider can hold for an hour, in watts. */
  readonly strength: number;
  /** What the rider can give beyond that before tiring, in joules. */
  readonly reserve: number;
  /** The seconds in which the brake gets over two thirds of the way to a new target. */
  readonly lag: number;
  /** By how many seconds readings come late. */
  readonly lateness: number;
}

/**
 * A rider on a trainer, as physics has it: a flywheel between the legs and a brake that follows its target late. Every
 * change of trainer control is judged by what these legs feel. Scripted devices report its readings.
 */
export class RiderOnTrainer {
  isPedalling = true;
  /** The watts that the rider wants to give, as in a sprint or a test. Without any, the legs follow the trainer. */
  ambition: number | null = null;
  /** What the brake takes from the flywheel, in watts. The trainer reports this. */
  load = 0;
  /** What the legs give to the flywheel, in watts. */
  effort = 0;
  /** How often the rider had to give up. */
  stalls = 0;

  private readonly body: Physique;
  private reserve: number;
  private energy = 0;
  private strugglesFor = 0;
  private restsFor = 0;
  private readonly targets: number[] = [];
  private readonly past: { load: number; effort: number; cadence: number; speed: number }[] = [];

  constructor(body: Partial<Physique> = {}) {
    this.body = { strength: 250, reserve: 12_000, lag: 1, lateness: 1, ...body };
    this.reserve = this.body.reserve;
  }

  /** The pedals may stand still while the flywheel coasts. */
  get cadence(): number {
    return this.isPushing ? this.wheelCadence : 0;
  }

  get trainerReadings() {
    const [{ load, cadence, speed } = this.now] = this.past;
    return { power: Math.round(load), cadence: Math.round(cadence), speed };
  }

  /** The meter on the cranks reads 8 % less than the trainer. */
  get meterReadings() {
    const [{ effort, cadence } = this.now] = this.past;
    return { power: Math.round(0.92 * effort), cadence: Math.round(cadence) };
  }

  /** Lets a tenth of a second pass. */
  step(brake: Brake): void {
    this.past.push(this.now);
    if (this.past.length > this.body.lateness / STEP) this.past.shift();
    this.brake(typeof brake === 'number' ? brake : brake(this.now.speed));
    this.pedal();
    this.energy = Math.max(0, this.energy + (this.effort - this.load) * STEP);
  }

  private get wheelCadence(): number {
    return USUAL_CADENCE * Math.sqrt(this.energy / USUAL_ENERGY);
  }

  private get isPushing(): boolean {
    return this.isPedalling && this.restsFor <= 0;
  }

  private get now() {
    const { load, effort, cadence } = this;
    return { load, effort, cadence, speed: this.wheelCadence * KILOMETRES_PER_HOUR };
  }

  private brake(target: number): void {
    this.targets.push(target);
    const grip = 200 * (this.wheelCadence / CADENCE_FOR_200_WATTS) ** 2;
    const due = this.targets.length > DEAD_SECONDS / STEP ? this.targets.shift()! : this.load;
    this.load = Math.min(grip, this.load + ((due - this.load) * STEP) / this.body.lag);
  }

  private pedal(): void {
    const { strength, reserve } = this.body;
    const cadence = Math.max(this.wheelCadence, 10);
    // Legs are strongest near the usual cadence: whoever is slowed down has less power to get out of it.
    const strongest = ((strength + this.reserve / 20) * cadence * (200 - cadence)) / (USUAL_CADENCE * 110);
    const wanted = this.ambition ?? this.load + DETERMINATION * (USUAL_CADENCE - cadence);
    this.effort = this.isPushing ? clamp(wanted, 0, strongest) : 0;

    const spare = strength - this.effort;
    this.reserve += (spare > 0 ? spare * (1 - this.reserve / reserve) : spare) * STEP;
    this.restsFor -= STEP;
    this.strugglesFor = this.isPushing && this.wheelCadence < HOPELESS_CADENCE ? this.strugglesFor + STEP : 0;
    if (this.strugglesFor < STRUGGLE_SECONDS) return;
    this.stalls++;
    this.restsFor = REST_SECONDS;
  }
}
