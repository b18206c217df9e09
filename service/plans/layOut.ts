// Lays a plan out on the calendar: its draft, and what was chosen, without the days that races and time off take.

import { isDeepStrictEqual } from 'node:util';
import type { Unstamped } from '../synchronisation/rows';
import { type PlannedActivity, plannedWorkoutId } from '../tables/PlannedActivity';
import type { CustomPlan } from './CustomPlan';
import { dayRulesOf } from './dayRules';
import { activitiesOfPlan } from './planRows';

export type Planned = Unstamped<PlannedActivity>;

export interface DraftedSession {
  /** What the plan wants, on the session's own day. */
  readonly activity: Planned;
  /** How many races and breaks keep the session off a day. */
  readonly countReasons: (day: string) => number;
}

/** What the rider, or an accepted adaptation, has made of a session. */
export interface Choice {
  /**
   * What the plan wanted at the time of the choice. Day and workout can be chosen at different times: the `date` is from
   * when the day was chosen, everything else from when the workout was.
   */
  readonly drafted: Planned;
  /** Null if it was deleted. */
  readonly chosen: Planned | null;
  /** How many races and breaks kept the chosen day free then: a rider may train on such a day on purpose. */
  readonly reasons: number;
}

/** By session. */
export type Choices = ReadonlyMap<string, Choice>;

/** What a plan wants to change on the calendar. */
export interface Proposal {
  readonly saved: readonly Planned[];
  readonly deleted: readonly PlannedActivity[];
}

export function draftSessions(plan: CustomPlan): DraftedSession[] {
  const { planned, dropped } = activitiesOfPlan(plan);
  const { countReasons } = dayRulesOf(plan.input, plan.basis);
  return [...planned, ...dropped].map((activity, position) => {
    // The draft decides about a session's own day: it may put an opener on a free one, and drop others on an easy one.
    const onOwnDay = position < planned.length ? 0 : countReasons(activity.date) + 1;
    return { activity, countReasons: (day) => (day === activity.date ? onOwnDay : countReasons(day)) };
  });
}

/** The choice of a session that nobody has touched. */
export const asDrafted = (activity: Planned): Choice => ({ drafted: activity, chosen: activity, reasons: 0 });

/** What the plan wants, with what the rider has added to the session. */
export const laidAnew = (activity: Planned, { created, timeOfDay, notes }: Planned): Planned => ({
  ...activity,
  created,
  timeOfDay,
  notes: activity.notes ?? notes,
});

/**
 * Names what is to be done. A workout of the catalogue is the same one when its name or figures have been corrected
 * since; a run, a swim and an open ride have nothing else to be known by.
 */
const workoutIn = (planned: Planned) => {
  const { type, openType, workoutId, name, distance, duration, stressEstimateValue } = planned;
  return plannedWorkoutId(planned) ?? [type, openType, workoutId, name, distance, duration, stressEstimateValue];
};

/**
 * What belongs on the calendar from a day on, by session. The chosen day holds as long as the plan wants the session on
 * the same day as then, and the chosen workout as long as it wants the same workout.
 */
export function layOut(sessions: readonly DraftedSession[], choices: Choices, from: string): Map<string, Planned> {
  const placed = sessions.flatMap(({ activity, countReasons }) => {
    const { drafted, chosen, reasons } = choices.get(activity.id) ?? asDrafted(activity);
    if (!chosen) return [];
    const { date: ownDay, isRecoveryWeek } = activity;
    const canHave = (day: string, accepted = 0) => day >= from && countReasons(day) <= accepted;
    const wantsSameDay = drafted.date === ownDay;
    const keepsDay = wantsSameDay && canHave(chosen.date, reasons);
    if (!keepsDay && !canHave(ownDay)) return [];
    const keepsWorkout = isDeepStrictEqual(workoutIn(drafted), workoutIn(activity));
    const workout = keepsWorkout ? { ...chosen, isRecoveryWeek } : laidAnew(activity, chosen);
    const date = keepsDay ? chosen.date : ownDay;
    return { planned: { ...workout, date }, isSentBack: wantsSameDay && !keepsDay, isMoved: date !== ownDay };
  });
  const slotOf = ({ type, date }: Planned) => `${type} ${date}`;
  const movedTo = new Set(placed.flatMap(({ planned, isMoved }) => (isMoved ? slotOf(planned) : [])));
  // The rider may have given the session's own day to another one, in exchange.
  const laidOut = placed.filter(({ planned, isSentBack }) => !isSentBack || !movedTo.has(slotOf(planned)));
  return new Map(laidOut.map(({ planned }) => [planned.id, planned]));
}
