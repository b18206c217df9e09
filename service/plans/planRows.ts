// A plan as rows of the calendar: its planned activities, its annotations and its phases.

import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { AnnotationTypes, CustomPlanPhase, OpenType, StressEstimateType } from '@app/core/enumerations';
import { yardsPerMeter } from '@app/core/units/conversions';
import { createHash } from 'node:crypto';
import type { Annotation } from '../calendar/annotations';
import { addDays } from '../calendar/days';
import { idFor } from '../store/invented';
import { type Owner, tablePerMember } from '../store/Store';
import { replaceRows, type Row, type Unstamped, withIds } from '../synchronisation/rows';
import { OPEN_RIDE_NAMES, type PlannedActivity, readPlannedActivity, planWorkout } from '../tables/PlannedActivity';
import { type Block, blocksOf } from './blocks';
import { type CustomPlan, customPlansOf, isAdHoc } from './CustomPlan';
import { dayRulesOf } from './dayRules';
import { draftPlan, isRide, type Session } from './draftPlan';
import type { WeekKind } from './phases';

/**
 * Builds what a plan puts on the calendar: activities from its drafted sessions, annotations for
 * its start, blocks and weeks, and a phase row for each block. Activities and annotations are only
 * returned, with ids derived from the plan's id and a key, and storing them is left to the caller.
 * Phases are different: updatePlanPhases works them out for all of the owner's plans and writes
 * their table itself.
 */
const WEEK_NAMES: Readonly<Record<WeekKind, string>> = {
  load: '',
  recovery: ': Recovery',
  taper: ': Taper',
  race: ': Race Week',
};

const TIME_OFF_TIPS = 'Nothing is planned for your time off. Rest well: you lose less than you fear.';

/**
 * Positions count from 0, so a recovery week at position 3 is called "Week 4: Recovery".
 */
export const weekName = (position: number, kind: WeekKind) => `Week ${position + 1}${WEEK_NAMES[kind]}`;

/** The same part of a plan gets the same GUID in every draft, so two drafts can be compared row by row. */
export function idIn({ id }: Pick<CustomPlan, 'id'>, key: string): string {
  // The plan's id is part of the hashed text, so the same key in two plans gives different digits.
  // Of the 64 hex digits, the pattern keeps the first 32, grouped as 8-4-4-4-12, and drops the
  // rest.
  const digits = createHash('sha256').update(`${id} ${key}`).digest('hex');
  return idFor(id, digits.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*$/, '$1-$2-$3-$4-$5'));
}

function contentOf(session: Session, { isInYards }: CustomPlan): Partial<PlannedActivity> {
  if (!isRide(session)) {
    const { activityType: type, name, description: notes, duration, intensityRating } = session.session;
    const { distance: metres } = session.session;
    // A distance of null or 0 passes through unconverted. For a plan in yards, 1000 metres become
    // 1094.
    const distance = metres && isInYards ? Math.round(metres * yardsPerMeter) : metres;
    const stress = { stressEstimateType: StressEstimateType.Uir, stressEstimateValue: intensityRating };
    return { type, name, notes, distance, duration, ...stress };
  }
  const { workout, openType, minutes } = session;
  if (openType === OpenType.None) return planWorkout(workout);
  // These fields must follow the spread, as they replace the workout's own. Stress grows with the
  // time: a workout of 3600 seconds and 60 TSS, ridden openly for 90 minutes, gets 5400 seconds
  // and 90.
  return {
    ...planWorkout(workout),
    openType,
    name: OPEN_RIDE_NAMES[openType],
    duration: 60 * minutes,
    stressEstimateValue: Math.round((workout.tss * 60 * minutes) / workout.duration),
  };
}

/** What the plan wants on the calendar, and what it would want there if the day were not free. */
export function activitiesOfPlan(plan: CustomPlan) {
  const { id: customPlanId, plannedActivityGroupId, created } = plan;
  // The reader turns these few fields into a whole row that each session then overlays. The
  // creation day is only there to fill `date` until the session's own replaces it.
  const blank = readPlannedActivity({ id: customPlanId, created, date: created, customPlanId, plannedActivityGroupId });
  const toActivity = (session: Session): Unstamped<PlannedActivity> => ({
    ...blank,
    id: idIn(plan, session.key),
    date: session.date,
    originalDayOfWeek: session.day,
    isRecoveryWeek: session.week.kind === 'recovery',
    ...contentOf(session, plan),
  });
  const { sessions, dropped } = draftPlan(plan);
  // Dropped sessions take the same path, so each has the id that it would have on the calendar.
  return { planned: sessions.map(toActivity), dropped: dropped.map(toActivity) };
}

const phaseName = ({ plan: { phase } }: Block) =>
  phase === CustomPlanPhase.Specialty ? 'Specialty' : phase === CustomPlanPhase.Build ? 'Build' : 'Base';

/** The start of the plan, the start of each block, and the tips of each week. */
export function annotationsOfPlan(plan: CustomPlan): Unstamped<Annotation>[] {
  const { id, plannedActivityGroupId, created, input } = plan;
  const blocks = blocksOf(input);
  const { isTimeOff } = dayRulesOf(input, plan.basis);
  // One day without time off is enough for the week to keep the tips of its pattern.
  const isWeekOff = (monday: string) => [0, 1, 2, 3, 4, 5, 6].every((day) => isTimeOff(addDays(monday, day)));
  // The date is never before the plan's start, but the id is made from the day as given. If a plan
  // starts on a Wednesday, its first week is dated that Wednesday and still identified by its
  // Monday. `fields` comes last so that it can replace the defaults.
  const mark = (typeId: AnnotationTypes, day: string, fields: Pick<Annotation, 'title'> & Partial<Annotation>) => ({
    id: idIn(plan, `${AnnotationTypes[typeId]} ${day}`),
    created,
    date: day > input.startDate ? day : input.startDate,
    duration: SINGLE_DAY_DURATION,
    timeOfDay: null,
    typeId,
    colorId: 1,
    text: null,
    plannedActivityGroupId,
    data: null,
    ...fields,
  });
  // Weeks are joined across the blocks before they are numbered, so after a block of eight weeks
  // the next one begins with week 9.
  const tips = (typeId: AnnotationTypes) =>
    blocks
      .flatMap(({ weeks }) => weeks)
      .map(({ monday, kind, pattern }, position) =>
        // Devices hold the calendar, and so with its first week the plan itself, in case this service loses it.
        mark(typeId, monday, {
          title: weekName(position, kind),
          text: isWeekOff(monday) ? TIME_OFF_TIPS : pattern.tips,
          data: position === 0 ? { plan } : null,
        }),
      );

  // An ad hoc plan has annotation types of its own and no block annotations, just as
  // updatePlanPhases gives it no phases.
  if (isAdHoc(plan)) {
    const start = mark(AnnotationTypes.PlanStart, '', { title: input.name, data: input.adHocPlanId });
    return [start, ...tips(AnnotationTypes.PlanWeek)];
  }
  const blockStarts = blocks.map((block, position) => {
    // Counts the blocks of the same name up to and including this one. Base, Base, Build, Base
    // become Base Phase 1, Base Phase 2, Build Phase 1 and Base Phase 3.
    const number = blocks.slice(0, position + 1).filter((each) => phaseName(each) === phaseName(block)).length;
    const fields = { title: `${phaseName(block)} Phase ${number}`, data: { id, start: block.start } };
    return mark(AnnotationTypes.CustomPlanBlock, block.start, fields);
  });
  const start = mark(AnnotationTypes.CustomPlanStart, '', { title: input.name, data: { id } });
  return [start, ...blockStarts, ...tips(AnnotationTypes.CustomPlanWeek)];
}

/**
 * Seven hex digits make at most 268,435,455, so the number fits a signed 32-bit integer.
 */
function phasesOfPlan({ id, input }: CustomPlan, memberId: number) {
  // Devices keep a phase's plan id as a number, and look nothing up by it.
  const customPlanId = Number.parseInt(id.slice(0, 7), 16);
  return blocksOf(input).map(({ start, end, plan }) => ({
    memberId,
    customPlanId,
    start,
    end,
    type: plan.phase,
    volume: plan.volume,
    planId: plan.id,
  }));
}

type PhaseRow = ReturnType<typeof phasesOfPlan>[number];

export const planPhasesOf = tablePerMember<PhaseRow & Row & { readonly id: number }>('CustomPlanPhase');

export function updatePlanPhases(owner: Owner): void {
  const table = planPhasesOf(owner);
  const phases = customPlansOf(owner)
    .all()
    .flatMap((plan) => (isAdHoc(plan) ? [] : phasesOfPlan(plan, owner.memberId)));
  // Volume and end are not part of the identity, so a phase that only gets longer or harder still
  // counts as the same one.
  const identityOf = ({ customPlanId, start }: PhaseRow) => `${customPlanId} ${start}`;
  replaceRows(table, withIds(owner.data, phases, table.all(), identityOf));
}
