/*
 * Works out which plan, phase, FTP and weight applied in the week of a given day. Plans and phases
 * count if their span touches the week, while FTP and weight are the latest readings up to the
 * week's last day. The kilograms and FTP then go through fitnessMetricsOf, which gives the weight
 * in the member's unit and the watts per kilogram. Nothing is kept between calls and the records
 * are not changed.
 */
import { type StoredDay, dayIdOf, getStartOfWeek } from '@app/core/dates/StoredDay';
import type { Grouping } from '@app/data/context/QueryMap';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { fitnessMetricsOf } from '@app/domain/member/fitnessMetrics';
import { type CustomPlan, isAdHocPlan } from '@app/domain/plans/custom/CustomPlan';

interface Span {
  readonly start: StoredDay;
  readonly end: StoredDay;
}

/**
 * Readings grouped by day id; where a day has several, the last one counts.
 */
type ValuesByDay = Grouping<{ readonly value: number | null }, string>;

export interface TrainingRecords {
  readonly customPlans: readonly CustomPlan[];
  readonly customPlanPhases: readonly (Span & { readonly planName: string })[] | null;
  readonly annotations: readonly Pick<Annotation, 'customPlanBlockData' | 'date' | 'title'>[];
  readonly fitnessThresholds: ValuesByDay;
  /** In kilograms. */
  readonly memberWeights: ValuesByDay;
  readonly isMetric: boolean;
}

export interface HeaderContext {
  readonly customPlan: CustomPlan | null;
  readonly phase: { readonly name: string; readonly date: StoredDay } | null;
  readonly ftp: { readonly value: number; readonly dayId: string } | null;
  /** In the member's unit. */
  readonly weight: number | null;
  readonly wattsKg: number | null;
}

/** The plan, phase, FTP and weight that applied in the week of a day. */
export function headerContextAt(day: StoredDay, records: TrainingRecords): HeaderContext {
  const weekStart = getStartOfWeek(day);
  // Both ends of the week belong to it, hence 6 days and not 7. The clone keeps weekStart
  // unchanged, because add alters the date it is called on.
  const [firstDay, lastDay] = [dayIdOf(weekStart), dayIdOf(weekStart.clone().add(6, 'days'))];
  // Two spans overlap when each starts no later than the other ends. For the week of 1 to 7 April,
  // a plan that ends on 1 April still counts, and one that starts on 8 April doesn't.
  const touchesWeek = ({ start, end }: Span) => dayIdOf(start) <= lastDay && dayIdOf(end) >= firstDay;
  const latestDayOf = (values: ValuesByDay) =>
    [...values.keys()]
      .filter((id) => id <= lastDay)
      .sort()
      .at(-1) ?? '';

  const findPhase = (): HeaderContext['phase'] => {
    // Stored phases come first, and the last match in the list wins. Otherwise the plan blocks
    // among the annotations are used: sorted by date, the latest that starts by the end of the
    // week. The sort works on the array that filter made, so the records keep their order.
    const phase = records.customPlanPhases?.findLast(touchesWeek);
    if (phase) return { name: phase.planName, date: phase.start };
    const block = records.annotations
      .filter((each) => records.customPlans.some(({ id }) => id === each.customPlanBlockData?.id))
      .sort((one, other) => one.date.diff(other.date))
      .findLast(({ date }) => dayIdOf(date) <= lastDay);
    return block ? { name: block.title, date: block.date } : null;
  };

  const customPlan = records.customPlans.findLast(touchesWeek) ?? null;
  const dayId = latestDayOf(records.fitnessThresholds);
  // A missing or null reading becomes 0 for the calculation, and the result below turns each 0
  // back into null, so the header shows nothing instead of a zero.
  const ftp = records.fitnessThresholds.get(dayId)?.at(-1)?.value ?? 0;
  const weightKg = records.memberWeights.get(latestDayOf(records.memberWeights))?.at(-1)?.value ?? 0;
  const { wattsPerKg, weight } = fitnessMetricsOf({ ftp, weightKg, isMetric: records.isMetric });
  return {
    customPlan,
    phase: customPlan && !isAdHocPlan(customPlan) ? findPhase() : null,
    ftp: ftp ? { value: ftp, dayId } : null,
    weight: weight || null,
    wattsKg: wattsPerKg || null,
  };
}
