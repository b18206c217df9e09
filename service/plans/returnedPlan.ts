import type { Annotation } from '../calendar/annotations';
import { beginAt } from '../levels/updateLevels';
import { flag, isObject, number, or, type Reader, record, refuse, textId } from '../server/input';
import type { Owner } from '../store/Store';
import { blocksOf } from './blocks';
import { customPlansOf, isAdHoc } from './CustomPlan';
import { readPlanInput, writtenDay } from './planInput';

const level = number(1, 10);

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
  basis: record({ day: writtenDay, levels: readLevels }),
  isInYards: or(flag, false),
});

/** The first week of a plan carries the plan itself. When that week comes back to new data, so does the plan. */
export function takePlanBack(owner: Owner, { data, created }: Pick<Annotation, 'created' | 'data'>): void {
  if (!isObject(data) || !data.plan) return;
  const plan = readPlan(data.plan);
  // One that cannot be laid out would fail every later request that looks at the rider's plans.
  blocksOf(plan.input);
  const isNew = !customPlansOf(owner).get(plan.id);
  customPlansOf(owner).set(plan.id, plan);
  if (isNew && !isAdHoc(plan)) beginAt(owner, plan.basis.levels, created);
}
