/*
 * Turns a ride's projected levels and the levels before it into what the completion screens show,
 * and decides which screen an answer leads to. The functions are pure and match the two lists by
 * zone id, through levelIn and projectedIn. A missing zone is null there, and each caller settles
 * what that means: left out, unchanged or passed on as null. The last part maps the reason given
 * in a survey to a piece of advice.
 */
import type { UrlService } from '@app/api/UrlService';
import { type ProgressionId, SurveyOptionKind as Kind } from '@app/core/enumerations';
import type { ProjectedLevel } from '@app/core/training/ftpDetection';
import { getRungmarkDelta, roundRungmark, shouldHighlightChartRMInPostWorkout } from '@app/core/training/levels';
import { SurveyType } from '@app/core/training/surveyTypes';
import type { CyclingRungmarkSnapshot } from '@app/domain/levels/CyclingRungmarkService';
import type { ProjectedChanges } from '@app/domain/levels/PostWorkoutRungmarkChangeService';
import type { ZoneLevelRow } from '@app/widgets/levels/levelChartRows';
import { getProgressionNameFromId } from '@app/widgets/levels/zones';

/**
 * Only the two fields that the comparisons need, so that adjusted or sample levels can stand in
 * for full snapshots.
 */
export type InitialLevel = Pick<CyclingRungmarkSnapshot, 'id' | 'rungmark'>;
type Projections = readonly ProjectedLevel[];

export interface CelebrationData {
  readonly mainProgressionZone: string;
  readonly mainProgressionFinal: number;
  readonly mainProgressionIncrease: number;
  /** The other zones that rise. */
  readonly secondaryProgressions: readonly {
    readonly title: string;
    readonly finalNumber: number;
    readonly increase: number;
  }[];
  readonly celebrate: boolean;
}

/**
 * Replaces only a missing level, so a level of 0 would still count as a level.
 */
export const levelIn = (levels: readonly InitialLevel[], zone: ProgressionId) =>
  levels.find(({ id }) => id === zone)?.rungmark ?? null;
export const projectedIn = (projections: Projections, zone: ProgressionId) =>
  projections.find(({ id }) => id === zone)?.value ?? null;
const nameOf = (zone: ProgressionId) => getProgressionNameFromId(zone) ?? '';

/** The web service scores a ride when it is uploaded, so its gain may reach the device before the rider answers. */
export function levelsBefore(rideId: string | null, levels: readonly CyclingRungmarkSnapshot[]): InitialLevel[] {
  // Where this ride set the current level, the comparison has to start from the one before. If it
  // moved a zone from 2 to 3, that zone gives 2; a zone last set by another ride keeps its current
  // level. Without a previous level the current one is used, so the ride then shows no gain from
  // it.
  return levels.map(({ id, rungmark, previousLevel, workoutRecordId }) => ({
    id,
    rungmark: workoutRecordId === rideId ? (previousLevel ?? rungmark) : rungmark,
  }));
}

export function getSurveyConfirmationType(survey: SurveyType | null, kind: Kind): 'celebration' | 'education' {
  // A ride that was cut short but passed is celebrated only if time was the reason. Any other
  // reason falls through to education, as does a survey type of null.
  if (survey === SurveyType.CutShortPass && kind === Kind.Time) return 'celebration';
  const isDone = survey === SurveyType.Pass || survey === SurveyType.SuperPass || survey === SurveyType.Struggle;
  return isDone ? 'celebration' : 'education';
}

/** Null unless the main zone has a level and a projection. */
export function getCelebrationData(
  zone: ProgressionId,
  projections: Projections,
  levels: readonly InitialLevel[],
): CelebrationData | null {
  // A zone with a projection but no level has nothing to be compared with, so the empty array
  // drops it from the result.
  const changes = projections.flatMap(({ id, value }) => {
    const level = levelIn(levels, id);
    return level === null
      ? []
      : { id, title: nameOf(id), finalNumber: value, increase: getRungmarkDelta(level, value) };
  });
  const main = changes.find(({ id }) => id === zone);
  if (!main) return null;
  // The main zone is excluded by object identity, which works because main was found in this same
  // array. Losses in other zones are left out without notice, and a gain in another zone alone
  // does not set celebrate.
  return {
    mainProgressionZone: main.title,
    mainProgressionFinal: main.finalNumber,
    mainProgressionIncrease: main.increase,
    secondaryProgressions: changes.filter((change) => change !== main && change.increase > 0),
    celebrate: main.increase > 0,
  };
}

/** An answer that is followed by advice leaves every level as it was. */
export function getProgressionChangesFromSurveyStubs(
  zone: ProgressionId,
  projections: Projections,
  levels: readonly InitialLevel[],
  isEducation: boolean,
): ProjectedChanges {
  // Either side can be null: a zone without a level has no start, and one without a projection has
  // no end.
  const changeIn = (progressionId: ProgressionId) => {
    const fromRungmark = levelIn(levels, progressionId);
    const toRungmark = isEducation ? fromRungmark : projectedIn(projections, progressionId);
    return { progressionId, fromRungmark, toRungmark };
  };
  // A pair, with the main zone first and the others second. The main zone is present even if it
  // has no projection, while the others come only from the projections.
  return [changeIn(zone), projections.filter(({ id }) => id !== zone).map(({ id }) => changeIn(id))];
}

export function fromSurveyOptionProjectedToChartData(
  projections: Projections,
  levels: readonly InitialLevel[],
  order: readonly ProgressionId[],
  mainZone: ProgressionId,
): ZoneLevelRow[] {
  // The given order decides which zones appear and in what sequence. Zones without a level are
  // skipped; one without a projection is drawn as unchanged.
  return order.flatMap((id) => {
    const [level, projected] = [levelIn(levels, id), projectedIn(projections, id)];
    if (level === null) return [];
    // Only the displayed values are rounded. The highlight is decided on the unrounded ones.
    return {
      id,
      initial: { label: nameOf(id), value: roundRungmark(level) },
      current: { label: nameOf(id), value: roundRungmark(projected ?? level) },
      highlighted: shouldHighlightChartRMInPostWorkout(projected, level),
      workoutTarget: id === mainZone ? projected : null,
    };
  });
}

/** A gain in one zone outweighs a loss in another. */
export function getChangeType(projections: Projections, levels: readonly InitialLevel[]) {
  // A zone without an earlier level is compared with its own projection, so it counts as unchanged
  // and not as a gain.
  const deltas = projections.map(({ id, value }) => getRungmarkDelta(levelIn(levels, id) ?? value, value));
  // Gains are tested first: changes of +0.2 and -0.5 together give 'increase'.
  if (deltas.some((delta) => delta > 0)) return 'increase';
  return deltas.some((delta) => delta < 0) ? 'decrease' : 'none';
}

type EducationalContent = UrlService['educationalContent'];
/**
 * The shape of one topic stands for all of them, so each topic listed below must fit it.
 */
export type Advice = EducationalContent['sleep'];

const TOPICS: Partial<Record<Kind, keyof EducationalContent>> = {
  [Kind.Time]: 'time',
  [Kind.Intensity]: 'intensity',
  [Kind.Fatigue]: 'trainingFatigue',
  [Kind.Nutrition]: 'nutrition',
  [Kind.Stress]: 'stressMotivation',
  [Kind.Sick]: 'sick',
  [Kind.Injured]: 'injured',
  [Kind.DeviceIssue]: 'deviceIssue',
  [Kind.Other]: 'other',
};

/**
 * An omitted reason becomes None, which has no entry in TOPICS, so it gets the advice on sleep
 * like any other reason that is not listed.
 */
export function getEducationalContent(content: EducationalContent, kind = Kind.None): Advice {
  return content[TOPICS[kind] ?? 'sleep'];
}
