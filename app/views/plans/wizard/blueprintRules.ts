// What the wizard refuses and recommends. A check gives the message for the rider, or nothing.

import { type StoredDay, earliestOf, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { CustomPlanVolume, RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { validateDate, WEEKS_BETWEEN_A_RACES } from '@app/domain/events/eventValidation';
import { isStageRace, type PlanEvent } from '@app/domain/scheduling/PlanEvent';

const MAX_NAME_LENGTH = 100;

export function validatePlanName(name: string): string | undefined {
  if (name.length === 0) return tStr('Please enter a plan name at least one character long.');
  return name.length > MAX_NAME_LENGTH ? tStr('Plan name cannot be more than 100 characters.') : undefined;
}

export function isPlanNameValid(name: string): boolean {
  return validatePlanName(name) === undefined;
}

/** The hours a week that the rider has trained recently. */
export type PlanHoursSelection = '0-3' | '4-5' | '6-9' | '10+';

/** A rider who changes a plan has not been asked for the load, and may take any volume. */
export function getRecommendedVolume(load: PlanHoursSelection | undefined): CustomPlanVolume {
  if (load === '0-3' || load === '4-5') return CustomPlanVolume.Low;
  return load === '6-9' ? CustomPlanVolume.Mid : CustomPlanVolume.High;
}

/** The stored days on which the event takes place: one, or one for each stage of a stage race. */
export function daysOfEvent(event: PlanEvent): StoredDay[] {
  const parts = isStageRace(event.type) ? event.stages : [event];
  return parts.flatMap(({ date }) => (date ? [toStoredDay(date)] : []));
}

export function validateEvents(
  events: readonly PlanEvent[],
  startDate: StoredDay,
  { needsMainRace = true } = {},
): string | undefined {
  if (events.length === 0) return undefined;
  const mainRaces = events.filter(({ race }) => race === RacePriority.A);
  const mainDays = mainRaces.map((event) => earliestOf(...daysOfEvent(event)));
  const areTooClose = (one: StoredDay, other: StoredDay) =>
    one !== other && Math.abs(one.diff(other, 'weeks')) < WEEKS_BETWEEN_A_RACES;
  if (mainDays.some((one) => mainDays.some((other) => areTooClose(one, other)))) {
    return tStr('Your A races should be at least 8 weeks apart.');
  }
  if (mainRaces.length === 0 && needsMainRace) return tStr('Please add an A race.');

  const goalDays = [...mainDays, ...events.filter(({ type }) => isStageRace(type)).flatMap(daysOfEvent)];
  if (goalDays.length === 0) return undefined;
  const firstGoal = earliestOf(...goalDays);
  if (firstGoal.diff(startDate, 'weeks') < 1) return tStr('An event must be after one week from the start date.');
  return firstGoal.isBefore(todayOf()) ? validateDate(firstGoal) : undefined;
}
