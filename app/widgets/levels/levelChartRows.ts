/*
 * Builds the rows that the level charts draw, from a workout's levels, a scored ride or the
 * projected result of a workout. Each of the three makers picks its zones and its levels before
 * and after, then passes them to rideRow, which does the rounding, the naming and the delta. If
 * their source is missing, they return placeholder rows at level 0 instead. The functions are
 * pure, and the caller supplies the order of the zones.
 */
import { ProgressionId } from '@app/core/enumerations';
import { getRungmarkDelta, roundRungmark } from '@app/core/training/levels';
import type { CyclingRungmarkSnapshot } from '@app/domain/levels/CyclingRungmarkService';
import { getProgressionNameFromId } from './zones';

export interface LabelledLevel {
  readonly label: string;
  readonly value: number;
}

/** A row of the chart of the member's levels. */
export interface ZoneLevelRow {
  readonly id: ProgressionId;
  readonly current: LabelledLevel;
  /** The level before the last change. */
  readonly initial?: LabelledLevel | null;
  readonly projected?: LabelledLevel | null;
  readonly changeEvent?: CyclingRungmarkSnapshot | null;
  readonly highlighted?: boolean;
  readonly workoutTarget?: number | null;
}

/** A row of the chart of what one ride did, or of what one workout would do. */
export interface RideLevelRow {
  readonly progressionId: ProgressionId;
  readonly zoneName: string;
  /** The level at which the ride was scored. */
  readonly keyLevel: number;
  readonly levelBeforeActivity: number;
  readonly levelAfterActivity: number;
  readonly delta: number;
  /** The workout's level in this zone, or 0. */
  readonly workoutTarget: number;
}

type Zones = readonly ProgressionId[];
type WorkoutLevels = readonly { readonly progressionId: ProgressionId; readonly value: number }[] | null;
type ScoredZone = Pick<RideLevelRow, 'progressionId' | 'keyLevel' | 'levelBeforeActivity' | 'levelAfterActivity'>;

const isCharted = ({ progressionId }: Pick<ScoredZone, 'progressionId'>) => progressionId !== ProgressionId.Sprint;
/**
 * Walks the order and collects the matching rows, so a zone that is not in the order is dropped
 * and an empty order gives no rows.
 */
const inOrder = <Row extends Pick<ScoredZone, 'progressionId'>>(order: Zones, rows: readonly Row[]) =>
  order.flatMap((zone) => rows.filter(({ progressionId }) => progressionId === zone));

/**
 * The defaults serve the placeholders and also turn an undefined workout target into 0. The delta
 * is worked out from the levels as they were passed in, not from the rounded ones in the row.
 */
function rideRow(zone: ProgressionId, before = 0, after = 0, keyLevel = 0, workoutTarget = 0): RideLevelRow {
  return {
    progressionId: zone,
    zoneName: getProgressionNameFromId(zone) ?? '',
    keyLevel,
    levelBeforeActivity: roundRungmark(before),
    levelAfterActivity: roundRungmark(after),
    delta: getRungmarkDelta(before, after),
    workoutTarget,
  };
}

const placeholderRows = (order: Zones) => order.map((zone) => rideRow(zone)).filter(isCharted);

/** Where the member would stand after passing the workout, in each zone that it trains. */
export function makeWorkoutProgressionChartData(
  order: Zones,
  workoutLevels: WorkoutLevels,
  memberLevels: readonly Pick<CyclingRungmarkSnapshot, 'id' | 'rungmark'>[],
): RideLevelRow[] {
  // Only null leads to placeholders; an empty list gives an empty chart.
  if (!workoutLevels) return placeholderRows(order);
  return inOrder(order, workoutLevels).map(({ progressionId, value }) => {
    const current = memberLevels.find(({ id }) => id === progressionId)?.rungmark ?? 0;
    // Passing a workout cannot lower a level, hence the maximum. A member at 3.4 rises to 4.4 with
    // a workout of 4.4 and stays at 3.4 with one of 2. A zone in which the member has no level
    // starts from 0.
    return rideRow(progressionId, current, Math.max(current, value), value, value);
  });
}

/** The ride's own zone comes first. */
export function makeRideProgressionChartData(
  order: Zones,
  workoutLevels: WorkoutLevels,
  scored: (ScoredZone & { readonly secondaryProgressions: readonly ScoredZone[] | null }) | null | undefined,
): RideLevelRow[] {
  if (!scored) return placeholderRows(order);
  // Ordering and the Sprint filter apply to the secondary zones alone, so the ride's own zone
  // stays first and is kept whichever zone it is.
  return [scored, ...inOrder(order, scored.secondaryProgressions ?? []).filter(isCharted)].map((zone) => {
    const target = workoutLevels?.find(({ progressionId }) => progressionId === zone.progressionId)?.value;
    return rideRow(zone.progressionId, zone.levelBeforeActivity, zone.levelAfterActivity, zone.keyLevel, target);
  });
}

export interface PostWorkoutLevel {
  readonly progressionId: ProgressionId;
  readonly previousDisplayLevel: number;
  readonly displayFinalLevel: number;
  readonly workoutTarget?: number | null;
  readonly keyLevel?: number | null;
}

/** These rows are projections, which never show a loss. */
export function makePostWorkoutProgressionChartData(
  order: Zones,
  levels: readonly PostWorkoutLevel[] | null | undefined,
): RideLevelRow[] {
  if (!levels?.length) return placeholderRows(order);
  // The rows keep the sequence in which the levels came; the order argument serves the
  // placeholders only.
  return levels.filter(isCharted).map((level) => {
    const { progressionId, previousDisplayLevel, displayFinalLevel, keyLevel, workoutTarget } = level;
    const row = rideRow(progressionId, previousDisplayLevel, displayFinalLevel, keyLevel ?? 0, workoutTarget ?? 0);
    // Only the delta is held at 0 or above. The levels before and after stay as rideRow rounded
    // them.
    return { ...row, delta: Math.max(0, row.delta) };
  });
}
