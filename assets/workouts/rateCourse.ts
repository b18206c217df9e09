import { ProgressionId } from '@app/core/enumerations';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';

/** The target of every second in percent of FTP. */
export function targetsOf(points: readonly CoursePoint[]): number[] {
  const targets: number[] = [];
  for (let index = 0; index < points.length; index += 2) {
    const [from, to] = [points[index]!, points[index + 1]!];
    const length = to.seconds - from.seconds;
    const slope = (to.ftpPercent - from.ftpPercent) / length;
    for (let second = 0; second < length; second++) targets.push(from.ftpPercent + slope * second);
  }
  return targets;
}

const SMOOTHING = 30;

/** The steady effort, as a share of FTP, that costs a rider as much as the targets do. */
export function intensityFactorOf(targets: readonly number[]): number {
  let window = 0;
  let total = 0;
  targets.forEach((target, second) => {
    window += target - (targets[second - SMOOTHING] ?? 0);
    total += (window / Math.min(second + 1, SMOOTHING)) ** 4;
  });
  return (total / targets.length) ** 0.25 / 100;
}

/** Rounds of work and rest, each as seconds and percent of FTP. */
type Rounds = readonly [count: number, work: number, workPercent: number, rest: number, restPercent: number];

interface Zone {
  /** Percent of FTP. */
  readonly from: number;
  readonly to: number;
  /** How many seconds of effort in the zone it takes until fatigue makes each further second count for much more. */
  readonly wearsAfter: number;
  /** Work that a rider of level 1 can do well, and work that takes a rider of level 10. */
  readonly easiest: Rounds;
  readonly hardest: Rounds;
}

/** An effort outside a zone still counts for it a little, up to this many percent of FTP away. */
const EDGE = 8;

const ZONES: ReadonlyMap<ProgressionId, Zone> = new Map([
  [
    ProgressionId.Endurance,
    { from: 56, to: 75, wearsAfter: 3600, easiest: [1, 1500, 58, 0, 0], hardest: [1, 10_200, 74, 0, 0] },
  ],
  [
    ProgressionId.Tempo,
    { from: 76, to: 87, wearsAfter: 1500, easiest: [2, 360, 77, 240, 50], hardest: [2, 4200, 86, 300, 50] },
  ],
  [
    ProgressionId.SweetSpot,
    { from: 88, to: 94, wearsAfter: 900, easiest: [3, 240, 88, 240, 50], hardest: [3, 2100, 93, 300, 50] },
  ],
  [
    ProgressionId.Threshold,
    { from: 95, to: 105, wearsAfter: 480, easiest: [3, 180, 96, 240, 50], hardest: [3, 1200, 101, 300, 50] },
  ],
  [
    ProgressionId.VO2Max,
    { from: 106, to: 120, wearsAfter: 120, easiest: [4, 60, 108, 120, 50], hardest: [7, 240, 118, 240, 50] },
  ],
  [
    ProgressionId.Anaerobic,
    { from: 121, to: 155, wearsAfter: 40, easiest: [4, 30, 125, 180, 50], hardest: [12, 60, 150, 150, 45] },
  ],
  [
    ProgressionId.Sprint,
    { from: 156, to: 400, wearsAfter: 10, easiest: [4, 8, 160, 180, 50], hardest: [20, 20, 210, 160, 45] },
  ],
]);

const SCALES = [...ZONES].map(([id, zone]) => ({
  id,
  zone,
  easiest: strainOf(targetsOfRounds(zone.easiest), zone),
  hardest: strainOf(targetsOfRounds(zone.hardest), zone),
}));

/** How hard a course is in each zone that it works in: 1 to 10, to one decimal. */
export function levelsOf(targets: readonly number[]): Map<ProgressionId, number> {
  const levels = new Map<ProgressionId, number>();
  for (const { id, zone, easiest, hardest } of SCALES) {
    const level = 1 + (9 * Math.log(strainOf(targets, zone) / easiest)) / Math.log(hardest / easiest);
    if (level >= 1) levels.set(id, Math.min(10, Math.round(level * 10) / 10));
  }
  return levels;
}

/** The least percentage of FTP that belongs to the zone. */
export const zoneStart = (id: ProgressionId): number => ZONES.get(id)!.from;

/** The percentage of the seconds that lie in the zone. */
export function percentInZone(targets: readonly number[], id: ProgressionId): number {
  const { from, to } = ZONES.get(id)!;
  const seconds = targets.filter((target) => Math.round(target) >= from && Math.round(target) <= to).length;
  return targets.length && Math.round((100 * seconds) / targets.length);
}

/**
 * Time in the zone. A second counts for more the harder it is, and the more work in the zone came shortly before it.
 */
function strainOf(targets: readonly number[], { from, to, wearsAfter }: Zone): number {
  const middle = Math.min((from + to) / 2, 200);
  let wear = 0;
  let strain = 0;
  for (const target of targets) {
    const share = belonging(target, from, to);
    const effort = share && share * (target / middle) ** 5;
    wear += (effort - wear) / wearsAfter;
    strain += effort * (1 + 3 * wear);
  }
  return strain;
}

/**
 * 1 within the zone, falling to 0 a little outside. So an effort that alternates around the edge of the zone counts as
 * one.
 */
function belonging(target: number, from: number, to: number): number {
  const outside = Math.max(from - target, target - to, 0);
  return Math.max(0, 1 - outside / EDGE);
}

function targetsOfRounds([count, work, workPercent, rest, restPercent]: Rounds): number[] {
  const round = [...Array<number>(work).fill(workPercent), ...Array<number>(rest).fill(restPercent)];
  return Array.from({ length: count }, () => round).flat();
}
