// What races and time off leave of a day's training. The README states the rules.

import { AnnotationTypes } from '@app/core/enumerations';
import { addDays, daysBetween } from '../calendar/days';
import type { Basis } from './CustomPlan';
import { racesOf } from './phases';
import { eventsOf, type PlanInput, type Vacation } from './planInput';

/** The days before and after a race that are free, and those that hold nothing hard or long. */
const AROUND_RACES = {
  aEvents: { free: [1, 2], easy: [3, 6] },
  bEvents: { free: [1, 1], easy: [2, 2] },
  cEvents: { free: [0, 0], easy: [1, 1] },
} as const;

const LONG_BREAK = 5;
const EASY_DAYS_AFTER_BREAK = 2;
const MOST_EASY_DAYS_AFTER_ILLNESS = 5;

interface Days {
  readonly first: string;
  readonly last: string;
}

const widen = ({ first, last }: Days, [before, after]: readonly [number, number]): Days => ({
  first: addDays(first, -before),
  last: addDays(last, after),
});

const holds =
  (day: string) =>
  ({ first, last }: Days): boolean =>
    first <= day && day <= last;

const daysOf = ({ startDate, endDate }: Vacation): Days => ({ first: startDate, last: endDate });

const lengthOf = ({ startDate, endDate }: Vacation) => daysBetween(startDate, endDate) + 1;

export const isLongBreak = (timeOff: Vacation) => lengthOf(timeOff) >= LONG_BREAK;

function easyDaysAfter(timeOff: Vacation): number {
  if (timeOff.typeId !== AnnotationTypes.TimeOff) return Math.min(lengthOf(timeOff), MOST_EASY_DAYS_AFTER_ILLNESS);
  return isLongBreak(timeOff) ? EASY_DAYS_AFTER_BREAK : 0;
}

/** The last day of the time off if none has to be easy after it. */
export const lastEasyDayAfter = (timeOff: Vacation) => addDays(timeOff.endDate, easyDaysAfter(timeOff));

export function dayRulesOf(input: PlanInput, { raceBefore }: Pick<Basis, 'raceBefore'>) {
  const breaks = input.vacations.filter(({ adaptAroundVacation }) => adaptAroundVacation);
  const around = (rule: 'free' | 'easy') => [
    ...(raceBefore ? [widen({ first: raceBefore, last: raceBefore }, AROUND_RACES.aEvents[rule])] : []),
    ...(['aEvents', 'bEvents', 'cEvents'] as const).flatMap((priority) =>
      racesOf(input[priority]).map((race) => widen(race, AROUND_RACES[priority][rule])),
    ),
  ];
  const taken = [...breaks.map(daysOf), ...racesOf(eventsOf(input))];
  const free = [...taken, ...around('free')];
  const easy = [...around('easy'), ...breaks.map((each) => widen(daysOf(each), [0, easyDaysAfter(each)]))];
  const countReasons = (day: string) => (day < input.startDate ? 1 : 0) + free.filter(holds(day)).length;
  const isFree = (day: string) => countReasons(day) > 0;
  const isOpen = (day: string) => day >= input.startDate && !taken.some(holds(day));
  const eves = racesOf([...input.aEvents, ...input.bEvents]).map(({ first }) => addDays(first, -1));
  return {
    isFree,
    isTimeOff: (day: string) => breaks.map(daysOf).some(holds(day)),
    /** How many reasons there are to keep the day free. */
    countReasons,
    /** A free day is not easy: what the rider has moved away from it stays as hard as it was. */
    isEasy: (day: string) => easy.some(holds(day)) && !isFree(day),
    openerDays: input.useOpeners ? [...new Set(eves)] : [],
    /** Whether an opener has a place there: it may lie on a day that a race keeps free. */
    isOpen,
  };
}

export type DayRules = ReturnType<typeof dayRulesOf>;
