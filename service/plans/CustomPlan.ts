import { type ProgressionId, RacePriority } from '@app/core/enumerations';
import { addDays, type Rider, todayOf } from '../calendar/days';
import { type Owner, tablePerMember } from '../store/Store';
import type { PlannedActivity } from '../tables/PlannedActivity';
import { lastWeekOf } from './phases';
import { type EventDate, eventsOf, type PlanInput } from './planInput';

/** What the workouts of a plan were picked for: they rise from these levels, beginning in the week of this day. */
export interface Basis {
  readonly day: string;
  readonly levels: Readonly<Partial<Record<ProgressionId, number>>>;
  /** The day of the last A race up to the plan's start, from which the rider may have to recover in its first days. */
  readonly raceBefore?: string | null;
}

/** A plan on a member's calendar. Its weeks are not stored, because they follow from `input` and `basis`. */
export interface CustomPlan {
  readonly id: string;
  /** The group of its workouts and annotations. Its races only carry the plan's id. */
  readonly plannedActivityGroupId: string;
  /** The member's day on which the plan was made. */
  readonly created: string;
  /** The Sunday of its last week. It begins on `input.startDate`. */
  readonly end: string;
  readonly input: PlanInput;
  readonly basis: Basis;
  /** Its rider plans swims in yards, and the calendar keeps them so. */
  readonly isInYards?: boolean;
}

export const endOf = (input: PlanInput) => addDays(lastWeekOf(input), 6);

export function withInput(plan: CustomPlan, changes: Partial<PlanInput>): CustomPlan {
  const input = { ...plan.input, ...changes };
  return { ...plan, input, end: endOf(input) };
}

export const customPlansOf = tablePerMember<CustomPlan>('CustomPlan');

/**
 * By plan: the instant after which rides, answers and missed workouts call for an adaptation. It is missing until the
 * first adaptation is accepted.
 */
export const newsBeginsOf = tablePerMember<string>('AcceptedAdaptation');

/** An ad hoc plan is one of the catalogue, put on the calendar as it stands. */
export const isAdHoc = ({ input }: CustomPlan) => input.adHocPlanId !== null;

/** The plans that have not ended, the earliest first. */
export function currentPlans(rider: Rider): CustomPlan[] {
  const today = todayOf(rider);
  return customPlansOf(rider)
    .all()
    .filter(({ end }) => end >= today)
    .toSorted((a, b) => a.input.startDate.localeCompare(b.input.startDate));
}

/** The group of the earliest plan that keeps the days of this time off free. */
export const groupAround = (rider: Rider, timeOffId: string): string | null =>
  currentPlans(rider).find(({ input }) =>
    input.vacations.some(({ id, adaptAroundVacation }) => id === timeOffId && adaptAroundVacation),
  )?.plannedActivityGroupId ?? null;

export const overlaps = ({ input, end }: CustomPlan, from: string, to: string) => input.startDate <= to && end >= from;

/** The plan that holds a race, or else the one in whose weeks it lies. An ad hoc plan takes no races. */
export function planForRace(rider: Rider, { id, date, racePriority }: PlannedActivity): CustomPlan | undefined {
  const plans = currentPlans(rider).filter((plan) => !isAdHoc(plan));
  return (
    plans.find(({ input }) => eventsOf(input).some((event) => event.id === id)) ??
    plans.find((plan) => racePriority !== RacePriority.None && overlaps(plan, date, date))
  );
}

/**
 * The id of the plan that a deleted race, or stage race, leaves with a gap. The plan knows its races until it is adapted,
 * so a deletion that is asked for again has the same answer.
 */
export function planWithout(owner: Owner, eventId: string): string | undefined {
  const isDeleted = ({ id, stageEventId }: EventDate) => id === eventId || stageEventId === eventId;
  return customPlansOf(owner)
    .all()
    .find(({ input }) => eventsOf(input).some(isDeleted))?.id;
}

/** Tells a device that has saved races whether a plan should be laid around them anew. */
export function raceOffer(rider: Rider, races: readonly PlannedActivity[]) {
  const plan = races.map((race) => planForRace(rider, race)).find((each) => each !== undefined);
  if (!plan) return {};
  const { aEvents, bEvents, cEvents } = plan.input;
  const isKnown = ({ id, date, racePriority }: PlannedActivity) =>
    [[], cEvents, bEvents, aEvents][racePriority]?.some((event) => event.id === id && event.date === date);
  const today = todayOf(rider);
  return { CustomPlanId: plan.id, CanAddToCustomPlan: races.some((race) => race.date >= today && !isKnown(race)) };
}
