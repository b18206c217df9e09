// What the forms of events and plans refuse. Each function gives the message for the rider, or nothing.
// Dates count as the days that they show: pickers give local midnight, and stored days are midnight UTC.

import type { DateTime, Duration } from '@app/core/dates/DateTime';
import { type StoredDay, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { Intensity } from '../scheduling/effort';
import { isStageRace, type PlanEvent } from '../scheduling/PlanEvent';

type Message = string | undefined;

export interface ExistingPlan {
  readonly name: string;
  readonly start: DateTime;
  readonly end: DateTime;
}

export const WEEKS_BETWEEN_A_RACES = 8;

const daysFrom = (from: DateTime, to: DateTime) => toStoredDay(to).diff(toStoredDay(from), 'days');
const isBefore = (day: DateTime, other: DateTime) => daysFrom(day, other) > 0;
const isTooFarAhead = (day: DateTime, today: DateTime) => isBefore(today.clone().add(2, 'years'), day);

// Fields

export function validateName(name: string | undefined): Message {
  return name ? undefined : tStr('Please enter a title.');
}

export function validateDuration(duration: Duration | undefined): Message {
  return duration && duration.asMilliseconds() > 0 ? undefined : tStr('Please enter a duration.');
}

export function validateIntensity(intensity: Intensity | undefined): Message {
  return intensity ? undefined : tStr('Please select a intensity.');
}

export function validateTss(tss: number | undefined): Message {
  if (tss === undefined) return tStr('TSS cannot be empty.');
  return tss < 0 ? tStr('TSS cannot be negative.') : undefined;
}

export function earliestDay(today = todayOf()): StoredDay {
  return today.clone().subtract(2, 'years');
}

export function validateDate(date: DateTime | undefined, today = todayOf()): Message {
  if (!date) return tStr('Please select a date.');
  const earliest = earliestDay(today);
  if (isBefore(date, earliest)) {
    return tStr({ id: 'Start date cannot start before {0}', values: { 0: earliest.format('ll') } });
  }
  return isTooFarAhead(date, today) ? tStr('Cannot start this far in the future.') : undefined;
}

// Plans

/** A plan that ended before the date counts too if it ended after `rangeStart`, or in any case with `countsAfterEnd`. */
export function dateOverlapsExistingPlans(
  date: DateTime,
  plans: readonly ExistingPlan[] = [],
  rangeStart?: DateTime,
  countsAfterEnd = false,
): ExistingPlan | undefined {
  return plans.find(({ start, end }) =>
    isBefore(end, date) ? countsAfterEnd || (rangeStart && isBefore(rangeStart, end)) : !isBefore(date, start),
  );
}

/** The plan whose first week would be the rest week after an A race on this date. */
export function getEventsOneWeekBeforeExistingPlans(
  date: DateTime,
  race: RacePriority,
  plans: readonly ExistingPlan[] = [],
): ExistingPlan | undefined {
  if (race !== RacePriority.A) return undefined;
  const mondayBefore = (start: DateTime) => toStoredDay(start).startOf('isoWeek').subtract(1, 'week');
  return plans.find(({ start }) => !isBefore(start, date) && !isBefore(date, mondayBefore(start)));
}

function endsAfter(plan: ExistingPlan | undefined): Message {
  return (
    plan && tStr({ id: "This plan ends after {0} starts. Plans shouldn't run concurrently.", values: { 0: plan.name } })
  );
}

export function validateStartDate(date: DateTime | undefined, plans?: readonly ExistingPlan[]): Message {
  const plan = date && dateOverlapsExistingPlans(date, plans);
  return (
    validateDate(date) ??
    (plan &&
      tStr({
        id: 'This plan starts before your "{0}" plan ends. Plans shouldn\'t run concurrently.',
        values: { 0: plan.name },
      }))
  );
}

export function validateEndDate(end: DateTime | undefined, start: DateTime, plans?: readonly ExistingPlan[]): Message {
  if (!end) return undefined;
  if (daysFrom(start, end) < 7) return tStr("End date must be at least one week after the plan's start week.");
  return endsAfter(dateOverlapsExistingPlans(end, plans, start));
}

export function validateDateRange(start: DateTime, end: DateTime, plans: readonly ExistingPlan[] = []): Message {
  return endsAfter(plans.find((plan) => !isBefore(plan.start, start) && !isBefore(end, plan.end)));
}

// Events

export type ExistingEvent = Pick<PlanEvent, 'id' | 'race' | 'date'> & Partial<Pick<PlanEvent, 'type' | 'stages'>>;

function validateSpacing(date: DateTime, events: readonly ExistingEvent[], ownId: string | undefined): Message {
  const limit = 7 * WEEKS_BETWEEN_A_RACES;
  const isTooClose = events
    .filter(({ id, race }) => race === RacePriority.A && id !== ownId)
    .some((event) => {
      const parts = isStageRace(event.type) && event.stages?.length ? event.stages : [event];
      const distances = parts.flatMap((part) => (part.date ? [daysFrom(part.date, date)] : []));
      return distances.some((days) => days > -limit) && distances.some((days) => days < limit);
    });
  return isTooClose ? tStr('Your A races should be at least 8 weeks apart.') : undefined;
}

/** An event lies after today, and at most a week before the start of its plan. */
function validateAfterPlanStart(date: DateTime, planStart: DateTime, today: DateTime): Message {
  const isTooEarly = !isBefore(today, date) || daysFrom(date, planStart) > 7;
  return isTooEarly ? tStr('Events must be after the plan start.') : undefined;
}

/** Checks an event of a plan that is being built. */
export function validateEventDate(
  planStart: DateTime,
  date: DateTime | undefined,
  events: readonly ExistingEvent[],
  { id, race }: ExistingEvent,
): Message {
  const invalid = validateDate(date);
  if (invalid || !date) return invalid;
  if (race !== RacePriority.A) return validateAfterPlanStart(date, planStart, todayOf());
  if (isBefore(date, planStart)) return tStr('Events must be after the week of the plan start.');
  return validateSpacing(date, events, id);
}

/** What the day of an event or a stage is checked against. */
export interface EventDateRules {
  /** In the member's time zone. */
  readonly today: DateTime;
  readonly minDate: DateTime;
  readonly existingEvents: readonly ExistingEvent[];
  readonly existingPlans: readonly ExistingPlan[];
  /** An event that is being edited never collides with itself. */
  readonly editedId?: string;
}

function validateBesidePlans(date: DateTime, race: RacePriority, { existingPlans, minDate }: EventDateRules): Message {
  const following = getEventsOneWeekBeforeExistingPlans(date, race, existingPlans);
  if (following) {
    return tStr({
      id: "This event's rest week will occur during or after {0}. Choose a different date or add this event to your existing plan.",
      values: { 0: following.name },
    });
  }
  const running = dateOverlapsExistingPlans(date, existingPlans, minDate);
  if (!running) return undefined;
  return tStr({
    id: 'This event occurs during or after {0}. Choose a different date or add this event to your existing plan.',
    values: { 0: running.name },
  });
}

/** The rules are in order of importance, because the rider is told only of the first that is broken. */
export function validateEventDay(date: DateTime | undefined, race: RacePriority, rules: EventDateRules): Message {
  if (!date) return tStr('Please select a date.');
  const { today, minDate, existingEvents, editedId } = rules;
  const isMain = race === RacePriority.A;
  return (
    (isMain ? validateSpacing(date, existingEvents, editedId) : undefined) ??
    validateBesidePlans(date, race, rules) ??
    (isTooFarAhead(date, today) ? tStr('Events cannot be after two years.') : undefined) ??
    (isMain && isBefore(date, minDate)
      ? tStr('A Priority Events must be after the week of the plan start.')
      : undefined) ??
    validateAfterPlanStart(date, minDate, today)
  );
}

/** A stage may not lie before the plan's start, whatever the priority of its race. */
export function validateStageDay(date: DateTime | undefined, race: RacePriority, rules: EventDateRules): Message {
  const isTooEarly = date && isBefore(date, rules.minDate);
  return (
    validateEventDay(date, race, rules) ??
    (isTooEarly ? tStr('Events must be after the week of the plan start.') : undefined)
  );
}
