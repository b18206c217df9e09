import { addDays } from '@service/calendar/days';
import { isDone, type PlannedActivity } from '@service/calendar/PlannedActivity';
import type { Block } from '@service/plans/blocks';
import type { CustomPlan } from '@service/plans/CustomPlan';
import type { Unstamped } from '@service/synchronisation/rows';
import { isDeepStrictEqual } from 'node:util';

export interface Session extends Unstamped<PlannedActivity> {
  /** A race or time off keeps its own day free. */
  readonly isDropped: boolean;
}

/** The rider lives in UTC, as the calendar keeps its days. */
export const today = () => addDays(new Date().toISOString(), 0);

/** A plan and its calendar. */
export interface View {
  readonly plan: CustomPlan;
  /** What the plan wants. */
  readonly sessions: readonly Session[];
  readonly calendar: ReadonlyMap<string, PlannedActivity>;
  /** How many races and breaks keep a day free. */
  readonly countReasons: (day: string) => number;
}

const isFixed = (planned: PlannedActivity) => planned.date < today() || isDone(planned);

/**
 * What riders and accepted adaptations have made of a plan's sessions. Together with the plan, that tells what the calendar
 * must hold by the rules for riders in service/plans/README.md.
 */
export class Choices {
  /**
   * By session: its own day then, the chosen one, or null if it was deleted, and how many races and breaks kept that free
   * already, since a rider may train on such a day on purpose.
   */
  private readonly days = new Map<string, { own: string; chosen: string | null; reasons: number }>();
  /** By session: the workout that the plan wanted then, and the chosen one. Null where either may hold. */
  private readonly workouts = new Map<string, { own: number | null; chosen: number | null } | null>();

  /** Sessions that the plan has moved to a day that had passed. From then on, what becomes of them is left open. */
  private readonly left = new Set<string>();

  /** Takes over what has just been changed on the calendar itself. */
  learn(before: View, { plan, sessions, calendar, countReasons }: View): void {
    // An adapted plan wants other workouts, of which the adaptation puts only some on the calendar.
    const isAdapted = !isDeepStrictEqual(before.plan.basis, plan.basis);
    for (const { id, date: own, workoutId } of sessions) {
      const [was, is] = [before.calendar.get(id), calendar.get(id)];
      const chosen = is?.date ?? null;
      if (was && was.date !== chosen) this.days.set(id, { own, chosen, reasons: countReasons(chosen ?? '') });
      if (is && was?.workoutId !== is.workoutId) this.workouts.set(id, { own: workoutId, chosen: is.workoutId });
      else if (isAdapted) this.workouts.set(id, null);
    }
  }

  /** The rider has saved a block, which leaves only the workouts that an adaptation has chosen. */
  reset({ sessions }: View, { start, end }: Block): void {
    const isReset = (day: string) => start <= day && day <= end && day >= today();
    const ownDays = new Map(sessions.map(({ id, date }) => [id, date]));
    for (const [id, { own }] of this.days) if (isReset(ownDays.get(id) ?? own)) this.days.delete(id);
    for (const id of this.workouts.keys()) if (isReset(ownDays.get(id) ?? end)) this.workouts.set(id, null);
  }

  /** What is wrong on the calendar, now that the plan has been laid out anew. */
  findFaults(before: View, view: View): string[] {
    // A race or a break that is over counts anew when it comes back.
    for (const { id } of view.sessions) {
      const day = this.days.get(id);
      if (day?.chosen) day.reasons = Math.min(day.reasons, view.countReasons(day.chosen));
    }
    const formerDays = new Map(before.sessions.map(({ id, date }) => [id, date]));
    for (const { id, date } of view.sessions) if (date < today() && formerDays.get(id) !== date) this.left.add(id);
    const changed = [...before.calendar.values()].filter(
      (planned) =>
        isFixed(planned) && !planned.racePriority && !isDeepStrictEqual(view.calendar.get(planned.id), planned),
    );
    return [
      ...changed.map(({ name, date }) => `${name} of ${date} was past or done, and has changed`),
      ...view.sessions.flatMap((session) => this.faultOf(session, view) ?? []),
    ];
  }

  private faultOf(session: Session, view: View): string | undefined {
    const { id, name, date, isDropped } = session;
    const stored = view.calendar.get(id);
    const day = this.dayOf(session, view);
    if (this.left.has(id) || (stored && isFixed(stored)) || day === undefined || (day && day < today()))
      return undefined;
    if (day !== (stored?.date ?? null))
      return `${name} of ${date} is on ${stored?.date ?? 'no day'}, and belongs on ${day ?? 'none'}`;
    // What the plan would want on a free day, or in the past, says nothing.
    const workout = isDropped || date < today() ? undefined : this.workoutOf(session);
    if (!stored || workout === undefined || stored.workoutId === workout) return undefined;
    return `${name} of ${date} is workout ${stored.workoutId}, and should be ${workout}`;
  }

  /** Null for a session that belongs on no day, undefined where it may stay as it is. */
  private dayOf(session: Session, view: View): string | null | undefined {
    const chosen = this.chosenDayOf(session, view);
    if (chosen !== undefined) return chosen;
    const { id, type, date, isDropped } = session;
    const isSentBack = this.days.get(id)?.own === date;
    if (date < today()) return isSentBack ? null : undefined;
    const isGivenAway = view.sessions.some(
      (other) => other.type === type && other.date !== date && view.calendar.get(other.id)?.date === date,
    );
    return isDropped || (isSentBack && isGivenAway) ? null : date;
  }

  /** Null if the session was deleted, undefined without a choice or while the chosen day is not to be had. */
  private chosenDayOf({ id, date }: Session, { countReasons }: View): string | null | undefined {
    const day = this.days.get(id);
    if (!day?.chosen) return day?.chosen;
    return day.own === date && countReasons(day.chosen) <= day.reasons ? day.chosen : undefined;
  }

  /** Undefined where it may be either. */
  private workoutOf({ id, workoutId }: Session): number | null | undefined {
    const workout = this.workouts.get(id);
    if (workout === null) return undefined;
    return workout?.own === workoutId ? workout.chosen : workoutId;
  }
}
