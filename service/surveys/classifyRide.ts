import { WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { sum } from '@app/core/tools/numbers';
import { toClassificationType } from '@app/core/training/surveyTypes';
import type { MemberModel } from '../accounts/MemberModel';
import type { Recording } from '../activities/Recording';
import { settingsOf } from '../settings/settings';
import type { Owner } from '../store/Store';
import { storeRow, type Unstamped } from '../synchronisation/rows';
import { type Classification, classificationsOf } from './Survey';

/** A rider who stops with less of the work done has cut the ride short. */
const FINISHED = 0.9;
/** The least share of the asked power that each outcome takes. */
const OUTCOMES = [
  { share: 1.05, outcome: Outcome.SuperPass },
  { share: 0.96, outcome: Outcome.Pass },
  { share: 0.88, outcome: Outcome.Struggle },
];

/** The straight pieces of a course, each with its mean target. */
function piecesOf(course: Recording['course']) {
  return course.slice(1).flatMap((to, position) => {
    const from = course[position]!;
    return to.t > from.t ? [{ start: from.t, end: to.t, watts: (from.v + to.v) / 2 }] : [];
  });
}

/**
 * Judges a ride by its work, which is all that the course asks at or above its own average: a lazy recovery or a
 * skipped cool-down fails no workout. The course counts as it was written, so turning the intensity down does.
 */
function judge({ course, seconds }: Recording): { readonly typeAsRidden: Outcome; readonly isCutShort: boolean } {
  const pieces = piecesOf(course);
  const average = sum(pieces.map(({ start, end, watts }) => (end - start) * watts)) / (pieces.at(-1)?.end ?? 1);
  const work = pieces.filter(({ watts }) => watts > 0 && watts >= Math.floor(average));
  const lastTick = seconds.at(-1)?.[0] ?? 0;
  if (work.length === 0 || lastTick <= work[0]!.start) return { typeAsRidden: Outcome.NotStarted, isCutShort: true };
  const isCutShort = lastTick < FINISHED * work.at(-1)!.end;
  // Without power there is nothing to hold against the rider. Such a ride moves no level.
  if (!seconds.some(([, watts]) => watts)) return { typeAsRidden: Outcome.Pass, isCutShort };

  let position = 0;
  let ridden = 0;
  for (const [tick, watts] of seconds) {
    while (position < work.length && work[position]!.end < tick) position++;
    if (tick > (work[position]?.start ?? Infinity)) ridden += watts ?? 0;
  }
  const asked = sum(work.map(({ start, end, watts }) => Math.max(0, Math.min(end, lastTick) - start) * watts));
  return { typeAsRidden: OUTCOMES.find(({ share }) => ridden >= share * asked)?.outcome ?? Outcome.Fail, isCutShort };
}

/** An administrator can choose the verdict in the settings, to reach every survey without riding for it. */
function chosenByAdministrator(owner: Owner): ReturnType<typeof judge> | undefined {
  const chosen = settingsOf(owner).get('overrideClassification')?.value;
  const isAdministrator = owner.data.table<MemberModel>('Member').get(owner.memberId)?.Roles.includes('Admin');
  const outcome = typeof chosen === 'number' ? toClassificationType(chosen) : null;
  if (!isAdministrator || outcome === null) return undefined;
  const isCutShort = outcome === Outcome.CutShort;
  return { typeAsRidden: isCutShort ? Outcome.Pass : outcome, isCutShort };
}

/** A verdict that stays the same keeps its stamp. */
export function classifyRide(owner: Owner, id: string, recording: Recording): Classification {
  const { typeAsRidden, isCutShort } = chosenByAdministrator(owner) ?? judge(recording);
  const type = isCutShort && typeAsRidden !== Outcome.NotStarted ? Outcome.CutShort : typeAsRidden;
  const stored = classificationsOf(owner).get(id);
  if (stored?.type === type && stored.typeAsRidden === typeAsRidden) return stored;
  return storeRow<Unstamped<Classification>>(classificationsOf(owner), {
    id,
    workoutRecordId: id,
    type,
    typeAsRidden,
    isCutShort,
    modelName: 'PowerAgainstTarget',
    modelVersion: 1,
  });
}
