import { getStartOfWeek, type StoredDay } from '@app/core/dates/StoredDay';
import type { Annotation } from '../../calendar/Annotation';
import {
  adHocPlanVolumeFromPlanName,
  type CustomPlan,
  getFullCustomPlanVolumeName,
  isAdHocPlan,
  removeVolumeFromAdHocPlanName,
} from './CustomPlan';

interface PlanSummary {
  readonly name: string;
  readonly volume: string | null;
}

const summarizeAdHocPlan = (name: string): PlanSummary => ({
  name: removeVolumeFromAdHocPlanName(name),
  volume: adHocPlanVolumeFromPlanName(name),
});

export function summarizePlan(plan: CustomPlan): PlanSummary {
  if (isAdHocPlan(plan)) return summarizeAdHocPlan(plan.name);
  return { name: plan.name, volume: getFullCustomPlanVolumeName(plan.volume) };
}

/**
 * The plan that runs on a stored day, as far as its annotations tell: one marks its start, and one each of its weeks.
 * They are on the device, while the list of plans needs the web service.
 */
export function summarizeMarkedPlan(annotations: readonly Annotation[], day: StoredDay): PlanSummary | null {
  const monday = getStartOfWeek(day);
  const marks = annotations.filter(({ plannedActivityGroupId, isHiatus }) => plannedActivityGroupId && !isHiatus);
  const running = marks.filter(({ date }) => !date.isBefore(monday)).map((mark) => mark.plannedActivityGroupId);
  const start = marks
    .filter((mark) => (mark.isCustomPlanStart || mark.isPlanStart) && !mark.date.isAfter(day))
    .sort((one, other) => one.date.diff(other.date))
    .findLast(({ plannedActivityGroupId }) => running.includes(plannedActivityGroupId));
  if (!start) return null;
  return start.isPlanStart ? summarizeAdHocPlan(start.title) : { name: start.title, volume: null };
}
