// The seconds of made-up rides, runs and swims.

import { clamp } from '@app/core/tools/numbers';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { Second } from '../tables/Recording';
import type { Chance } from './Chance';

const round = (value: number, places = 0) => Number(value.toFixed(places));
const timeAt = (start: number, tick: number) => new Date(start + tick * 1000).toISOString();

/** A heart follows the effort, a share of the threshold, with a lag. It rises faster than it falls, and drifts upwards. */
function heart(chance: Chance): (effort: number) => number {
  const form = chance.scatter(2);
  const unrest = chance.wander(1.2, 20);
  let rate = 84;
  let drift = 0;
  return (effort) => {
    drift += effort ** 2 / 450 - drift / 6000;
    const demand = Math.min(188, 82 + 80 * effort + drift + form);
    rate += (demand - rate) / (demand > rate ? 28 : 50);
    return Math.round(rate + unrest());
  };
}

/** A course on a trainer in ERG mode, up to `lastTick`. `strength` is the share of the hard targets that the rider holds. */
export function rideIndoors(
  chance: Chance,
  course: CourseReader,
  start: number,
  lastTick: number,
  strength = 1,
): Second[] {
  const beat = heart(chance);
  const legs = chance.wander(2.5, 60);
  const ftp = course.basedOnFtp;
  let held = 0;
  let metres = 0;
  return Array.from({ length: lastTick + 1 }, (_, tick): Second => {
    const target = course.targetPowerAtTickUnrounded(tick).rightWatts ?? 0;
    held += (target * (target > 0.85 * ftp ? strength : 1) - held) * 0.55;
    const watts = Math.max(0, Math.round(held * (1 + chance.scatter(0.028))));
    const cadence = 78 + 14 * Math.min(held / ftp, 1.8) + legs() + chance.scatter(0.8);
    const kmh = round(cadence * 0.31, 1);
    if (tick > 0) metres += kmh / 3.6;
    return [
      tick,
      watts,
      Math.round(target),
      Math.round(cadence),
      beat(watts / ftp),
      kmh,
      round(metres),
      timeAt(start, tick),
    ];
  });
}

const HOME = { latitude: 47.93, longitude: 11.32, altitude: 610 };
const METRES_PER_DEGREE = 111_200;

/** A winding, hilly round trip from the rider's door. It gives the place that lies so many metres along it. */
function roundTrip(chance: Chance, length: number, hills: number) {
  const waves = (counts: readonly number[], size: (count: number) => number) => {
    const parts = counts.map((count) => ({
      count,
      size: size(count) * chance.between(0.4, 1),
      phase: chance.between(0, 7),
    }));
    return (angle: number) =>
      parts.reduce((sum, { count, size, phase }) => sum + size * Math.sin(count * angle + phase), 0);
  };
  const bends = waves([2, 3, 5, 8, 13, 29], (count) => 0.7 / count);
  const heights = waves([1, 2, 5, 11, 23], (count) => (hills * length) / 300 / count);
  const heading = chance.between(0, 7);
  const raw = (metres: number) => {
    const angle = (2 * Math.PI * metres) / length;
    const radius = (length / 8.4) * (1 + bends(angle));
    return { north: radius * Math.cos(angle + heading), east: radius * Math.sin(angle + heading), up: heights(angle) };
  };
  const door = raw(0);
  return (metres: number) => {
    const { north, east, up } = raw(metres);
    return {
      latitude: HOME.latitude + (north - door.north) / METRES_PER_DEGREE,
      longitude: HOME.longitude + (east - door.east) / METRES_PER_DEGREE / Math.cos((HOME.latitude * Math.PI) / 180),
      altitude: HOME.altitude + up - door.up,
    };
  };
}

interface Motion {
  readonly metresPerSecond: number;
  readonly watts: number | null;
  readonly cadence: number;
  readonly effort: number;
}

/** Goes once round a trip. `move` tells what the athlete does in the next second, at that gradient. */
function goRound(
  chance: Chance,
  start: number,
  length: number,
  hills: number,
  move: (gradient: number) => Motion,
): Second[] {
  const placeAt = roundTrip(chance, length, hills);
  const beat = heart(chance);
  const seconds: Second[] = [];
  for (let tick = 0, metres = 0; metres < length; tick++) {
    const { latitude, longitude, altitude } = placeAt(metres);
    const { metresPerSecond, watts, cadence, effort } = move((placeAt(metres + 10).altitude - altitude) / 10);
    const [kmh, time] = [round(metresPerSecond * 3.6, 1), timeAt(start, tick)];
    seconds.push([
      tick,
      watts,
      null,
      Math.round(cadence),
      beat(effort),
      kmh,
      round(metres),
      time,
      round(latitude, 6),
      round(longitude, 6),
      round(altitude, 1),
    ]);
    metres += metresPerSecond;
  }
  return seconds;
}

/** Of rider and bike, in kilograms. */
const MASS = 81;
const ROLLING = 0.005;
/** Half the air's density times the drag area. */
const DRAG = 0.21;

/** The rider pushes on the climbs and coasts down steep descents. */
export function rideOutdoors(chance: Chance, start: number, kilometres: number, ftp: number): Second[] {
  const mood = chance.wander(0.08, 90);
  let speed = 3;
  return goRound(chance, start, kilometres * 1000, 1, (gradient) => {
    const wish = 0.62 + 5.5 * gradient + mood();
    const effort = wish < 0.35 ? 0 : clamp(wish + chance.scatter(0.09), 0, 1.6);
    const force = (effort * ftp) / speed - MASS * 9.81 * (ROLLING + gradient) - DRAG * speed ** 2;
    speed = clamp(speed + force / MASS, 2, 17);
    return {
      metresPerSecond: speed,
      watts: Math.round(effort * ftp),
      cadence: effort && 88 - 150 * gradient + chance.scatter(3),
      effort,
    };
  });
}

export function run(chance: Chance, start: number, kilometres: number): Second[] {
  const pace = chance.wander(0.12, 45);
  return goRound(chance, start, kilometres * 1000, 0.5, (gradient) => ({
    metresPerSecond: 3.05 - 7 * gradient + pace(),
    watts: null,
    cadence: 84 + chance.scatter(1),
    effort: 0.78 + 2.5 * gradient,
  }));
}

const REST_AT_THE_WALL = 40;

/** Sets of so many metres in a pool, with a rest after each. */
export function swim(chance: Chance, start: number, sets: readonly number[]) {
  const beat = heart(chance);
  const seconds: Second[] = [];
  const add = (speed: number, metres: number) => {
    const tick = seconds.length;
    const strokes = speed && Math.round(27 + chance.scatter(1));
    seconds.push([
      tick,
      null,
      null,
      strokes,
      beat(speed * 0.8),
      round(speed * 3.6, 2),
      round(metres),
      timeAt(start, tick),
    ]);
  };
  let swum = 0;
  const laps = sets.map((length) => {
    const startTick = seconds.length;
    const duration = Math.round(length / chance.between(0.8, 0.92));
    for (let second = 0; second <= duration; second++) add(length / duration, swum + (length * second) / duration);
    swum += length;
    for (let second = 0; second < REST_AT_THE_WALL; second++) add(0, swum);
    return { name: `${length} m`, start: startTick, end: startTick + duration };
  });
  return { seconds, laps };
}
