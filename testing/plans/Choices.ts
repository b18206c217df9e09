import { addDays } from '@service/calendar/days';
import type { CustomPlan } from '@service/plans/CustomPlan';
import type { Unstamped } from '@service/synchronisation/rows';
import { isDone, type PlannedActivity } from '@service/tables/PlannedActivity';
import { isDeepStrictEqual } from 'node:util';

/** A plan and its calendar. */
export interface View {
  readonly plan: CustomPlan;
  readonly calendar: ReadonlyMap<string, PlannedActivity>;
  /** What the plan wants, by session. */
  readonly drafted: ReadonlyMap<string, Unstamped<PlannedActivity>>;
  /** The sessions that races, time off or easy days leave out on their own day. */
  readonly dropped: ReadonlySet<string>;
  /** How many races and breaks keep a day free. */
  readonly countReasons: (day: string) => number;
}

interface Choice {
  /** What the plan wanted then. */
  readonly own: Unstamped<PlannedActivity>;
  /** Undefined if the session was deleted. */
  readonly chosen: PlannedActivity | undefined;
  /** A rider may train on a free day on purpose. */
  reasons: number;
}

/** The rider lives in UTC, as the calendar keeps its days. */
export const today = () => addDays(new Date().toISOString(), 0);

export const isFixed = (planned: PlannedActivity) => planned.date < today() || isDone(planned);

/** Knows what has been chosen, and so what the calendar must hold by the rules for riders in service/plans/README.md. */
export class Choices {
  private readonly days = new Map<string, Choice>();
  private readonly workouts = new Map<string, Choice>();
  /** What the rules leave open for a session from now on. */
  private readonly open = { days: new Set<string>(), workouts: new Set<string>() };

  /** Takes over what was changed on the calendar itself. */
  learn(before: View, { calendar, drafted, countReasons }: View): void {
    for (const [id, own] of drafted) {
      const [was, chosen] = [before.calendar.get(id), calendar.get(id)];
      const choice = { own, chosen, reasons: countReasons(chosen?.date ?? '') };
      if (was && was.date !== chosen?.date) this.days.set(id, choice);
      // An adaptation changes what the plan wants everywhere, so what it leaves on the calendar is chosen too.
      if (chosen && chosen.workoutId !== this.wantedWorkout(own)) this.workouts.set(id, choice);
    }
  }

  /** What is wrong now that the plan was laid out anew. A saved block forgets what the rider has chosen in it. */
  findFaults(before: View, view: View, isReset: (day: string) => boolean): string[] {
    const faults = [...before.calendar.values()].flatMap((row) =>
      isFixed(row) && !row.racePriority && !isDeepStrictEqual(view.calendar.get(row.id), row)
        ? `${row.name} of ${row.date} was past or done, and has changed`
        : [],
    );
    for (const [id, { own }] of this.days) if (isReset((view.drafted.get(id) ?? own).date)) this.days.delete(id);
    for (const [id, { date, name }] of view.drafted) {
      if (isReset(date)) this.open.workouts.add(id);
      if (date < today() && before.drafted.get(id)?.date !== date) this.open.days.add(id);
      const stored = view.calendar.get(id);
      if (this.open.days.has(id) || (stored && isFixed(stored))) continue;
      const days = this.daysOf(id, view);
      if (!days.includes(stored?.date)) faults.push(`${name} of ${date} is on ${stored?.date}, not on ${days[0]}`);
      else if (stored && !this.hasWorkout(stored, view)) faults.push(`${name} of ${date} is ${stored.name}`);
    }
    return faults;
  }

  /** The days on which a session may be. Undefined stands for none. */
  private daysOf(id: string, { drafted, dropped, countReasons }: View): (string | undefined)[] {
    const { date } = drafted.get(id)!;
    const choice = this.days.get(id);
    if (choice && !choice.chosen) return [undefined];
    const isMoved = choice?.own.date === date;
    if (choice) {
      const { date: chosen } = choice.chosen!;
      const isFree = countReasons(chosen) > choice.reasons;
      // Reasons that are over count anew when they come back.
      choice.reasons = Math.min(choice.reasons, countReasons(chosen));
      if (isMoved && !isFree) return chosen < today() ? [chosen, date, undefined] : [chosen];
    }
    if (dropped.has(id)) return [undefined];
    // Its own day may have passed, or hold the session with which it was exchanged.
    return isMoved || date < today() ? [date, undefined] : [date];
  }

  private hasWorkout({ id, workoutId }: PlannedActivity, { drafted, dropped }: View): boolean {
    const own = drafted.get(id)!;
    const isOpen = this.open.workouts.has(id) || dropped.has(id) || own.date < today();
    return isOpen || workoutId === this.wantedWorkout(own);
  }

  private wantedWorkout({ id, workoutId }: Unstamped<PlannedActivity>) {
    const choice = this.workouts.get(id);
    return choice?.own.workoutId === workoutId ? choice.chosen?.workoutId : workoutId;
  }
}
