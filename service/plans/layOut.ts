// Lays a plan out on the calendar: its draft, and what was chosen, without the days that races and time off take.

import { mapify } from '@app/core/tools/collections';
import { isDeepStrictEqual } from 'node:util';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import type { Unstamped } from '../synchronisation/rows';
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
  /** What the plan wanted then. */
  readonly drafted: Planned;
  /** Null if it was deleted. */
  readonly chosen: Planned | null;
  /** How many kept the chosen day free then: a rider may train on such a day on purpose. */
  readonly reasons: number;
}

export function draftSessions(plan: CustomPlan): DraftedSession[] {
  const { planned, dropped } = activitiesOfPlan(plan);
  const { countReasons } = dayRulesOf(plan.input);
  // An opener lies on a day that is free of other training.
  const onOwnDay = (activity: Planned) => ({
    activity,
    countReasons: (day: string) => (day === activity.date ? 0 : countReasons(day)),
  });
  // An easy day can leave a session out without being free.
  const withoutOwnDay = (activity: Planned) => ({
    activity,
    countReasons: (day: string) => countReasons(day) || (day === activity.date ? 1 : 0),
  });
  return [...planned.map(onOwnDay), ...dropped.map(withoutOwnDay)];
}

export const asDrafted = ({ activity }: DraftedSession): Choice => ({
  drafted: activity,
  chosen: activity,
  reasons: 0,
});

/** What the plan wants, with what the rider has added to the session. */
export const laidAnew = (activity: Planned, { created, timeOfDay, notes }: Planned): Planned => ({
  ...activity,
  created,
  timeOfDay,
  notes: activity.notes ?? notes,
});

/**
 * What belongs on the calendar from a day on, by session. The chosen day holds as long as the plan wants the session on
 * the same day as then, and the chosen workout as long as it wants the same workout. Both hold if the session's own day
 * has passed.
 */
export function layOut(
  sessions: readonly DraftedSession[],
  choices: ReadonlyMap<string, Choice>,
  from: string,
): Map<string, Planned> {
  const placed = sessions.flatMap((session) => {
    const { activity, countReasons } = session;
    const { drafted, chosen, reasons } = choices.get(activity.id) ?? asDrafted(session);
    if (!chosen) return [];
    const ownDay = activity.date;
    const isOver = ownDay < from;
    const wantsSameWorkout = isDeepStrictEqual({ ...drafted, date: ownDay }, activity);
    const workout = isOver || wantsSameWorkout ? chosen : laidAnew(activity, chosen);
    const [day, accepted] = isOver || drafted.date === ownDay ? [chosen.date, reasons] : [ownDay, 0];
    const canHave = (each: string, most: number) => each >= from && countReasons(each) <= most;
    const isSentBack = !canHave(day, accepted);
    if (isSentBack && !canHave(ownDay, 0)) return [];
    return {
      planned: { ...workout, date: isSentBack ? ownDay : day },
      isSentBack,
      isMoved: !isSentBack && day !== ownDay,
    };
  });
  const slotOf = ({ type, date }: Planned) => `${type} ${date}`;
  const movedTo = new Set(placed.flatMap(({ planned, isMoved }) => (isMoved ? slotOf(planned) : [])));
  return mapify(
    // The rider may have given the session's own day to another one, in exchange.
    placed.flatMap(({ planned, isSentBack }) => (isSentBack && movedTo.has(slotOf(planned)) ? [] : planned)),
    ({ id }) => id,
  );
}
