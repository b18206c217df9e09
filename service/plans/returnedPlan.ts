import { sum } from '@app/core/tools/numbers';
import type { Annotation } from '../calendar/annotations';
import { writtenDay } from '../calendar/days';
import {
  flag,
  isObject,
  number,
  or,
  orNull,
  type Reader,
  type ReadersOf,
  record,
  refuse,
  textId,
} from '../server/input';
import type { Owner } from '../store/Store';
import { beginAtExperience } from './basis';
import { blocksOf } from './blocks';
import { type Basis, type CustomPlan, customPlansOf } from './CustomPlan';
import { countWeeks, lastWeekOf } from './phases';
import { readPlanInput } from './planInput';

/** Twenty years of training. Whatever changes one plan of a rider lays all of them out, and each week takes time. */
const MOST_WEEKS = 20 * 53;

/** Wider than the levels of workouts: adaptations that made a plan's workouts easier may have lowered its own below 1. */
const level = number(-100, 100);

const readLevels: Reader<Record<string, number>> = (value, name) =>
  isObject(value)
    ? Object.fromEntries(Object.entries(value).map(([zone, each]) => [zone, level(each, zone)]))
    : refuse(name, 'the levels by zone');

const readPlan = record({
  id: textId,
  plannedActivityGroupId: textId,
  created: writtenDay,
  end: writtenDay,
  input: readPlanInput,
  basis: record({ day: writtenDay, levels: readLevels, raceBefore: orNull(writtenDay) } satisfies ReadersOf<Basis>),
  isInYards: or(flag, false),
} satisfies ReadersOf<CustomPlan>);

const weeksOf = ({ input }: Pick<CustomPlan, 'input'>) => countWeeks(input.startDate, lastWeekOf(input));

/** The first week of a plan carries the plan itself. When that week comes back to new data, so does the plan. */
export function takePlanBack(owner: Owner, { data, created }: Pick<Annotation, 'created' | 'data'>): void {
  if (!isObject(data) || !data.plan) return;
  const plan = readPlan(data.plan);
  const others = customPlansOf(owner)
    .all()
    .filter(({ id }) => id !== plan.id);
  if (sum([plan, ...others].map(weeksOf)) > MOST_WEEKS) refuse('All plans', 'at most twenty years long together');
  // One that cannot be laid out would fail every later request that looks at the rider's plans.
  blocksOf(plan.input);
  const isNew = !customPlansOf(owner).get(plan.id);
  customPlansOf(owner).set(plan.id, plan);
  if (isNew) beginAtExperience(owner, plan.input, created);
}
