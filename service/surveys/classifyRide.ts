import { WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import type { Recording } from '../activities/Recording';
import type { Owner } from '../store/Store';
import { storeRow } from '../synchronisation/rows';
import { type Classification, classificationsOf } from './Survey';

/** A second counts as work when its target is at least this share of the highest one. */
const WORK = 0.7;
/** A rider who stops with less of the work done has cut the ride short. */
const FINISHED = 0.9;
/** The least share of the asked power that each outcome takes. */
const OUTCOMES = [
  { share: 1.05, outcome: Outcome.SuperPass },
  { share: 0.96, outcome: Outcome.Pass },
  { share: 0.88, outcome: Outcome.Struggle },
];

/** Judges a ride by its work alone: a lazy recovery or a skipped cool-down fails no workout. */
function judge({ course, seconds }: Recording): Outcome {
  const threshold = WORK * course.reduce((highest, { v }) => Math.max(highest, v), 0);
  const work = seconds.filter(([, , target]) => target && target >= threshold);
  if (work.length === 0) return Outcome.NotStarted;
  const workEnds = course.findLast(({ v }) => v >= threshold)?.t ?? 0;
  if (seconds.at(-1)![0] < FINISHED * workEnds) return Outcome.CutShort;
  const ridden = work.reduce((sum, [, watts]) => sum + (watts ?? 0), 0);
  const asked = work.reduce((sum, [, , target]) => sum + target!, 0);
  return OUTCOMES.find(({ share }) => ridden >= share * asked)?.outcome ?? Outcome.Fail;
}

/** A verdict that stays the same keeps its stamp. */
export function classifyRide(owner: Owner, id: string, recording: Recording): Classification {
  const type = judge(recording);
  const stored = classificationsOf(owner).get(id);
  if (stored?.type === type) return stored;
  const isCutShort = type === Outcome.CutShort || type === Outcome.NotStarted;
  return storeRow(classificationsOf(owner), {
    id,
    workoutRecordId: id,
    type,
    isCutShort,
    modelName: 'PowerAgainstTarget',
    modelVersion: 1,
  });
}
