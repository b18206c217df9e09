// A draft as the wizard, the overview and the block editor read it.

import { ActivityType, OpenType, PlanItemType, WeekDay } from '@app/core/enumerations';
import { groupify } from '@app/core/tools/collections';
import { planOptionsOf } from '../../assets/plans/catalogue';
import type { CataloguePlan } from '../../assets/plans/CataloguePlan';
import { addDays } from '../calendar/days';
import { tssOfSession } from '../catalogue/planWorkouts';
import { capitaliseKeys, toPascalCase } from '../server/keyCase';
import { type Draft, isRide, type Session } from './draftPlan';
import { withoutZone } from './planEvents';
import type { EventDate, PlanInput } from './planInput';
import { weekName } from './planRows';

/**
 * Shapes a draft and its input for display, without storing anything. Sessions are grouped by date
 * and placed under the weekdays of their week, and the weeks follow the order of the blocks.
 * Phases, plan options and a short description are added beside them. The input gets a model of
 * its own, and both models write their days through withoutZone.
 */
const WEEKDAYS = [0, 1, 2, 3, 4, 5, 6];

function workoutOf(session: Session) {
  if (!isRide(session)) {
    const { name, activityType, duration, distance, intensityRating } = session.session;
    const TSS = tssOfSession(session.session);
    // A session that is not a ride has no catalogue workout behind it, hence the id 0 and the
    // missing intensity factor. Its stress is worked out by tssOfSession instead.
    const figures = { duration, distance: distance ?? 0, TSS, kj: 0, intensityFactor: null, intensityRating };
    return { id: 0, name, activityType, isOutside: false, ...figures };
  }
  const { workout, openType, minutes, wantsOutside } = session;
  // Catalogue workouts last seconds, but this is in minutes. An open ride counts the minutes
  // planned for it, any other the workout's own length.
  const duration = openType === OpenType.None ? workout.duration / 60 : minutes;
  // Stress is scaled with the unrounded duration, so a ride that is not open keeps its workout's
  // TSS. An open ride of 90 minutes on a workout of 3600 seconds and 50 TSS shows 75. The
  // intensity factor becomes a percentage: 0.85 gives 85.
  return {
    id: workout.id,
    name: workout.name,
    activityType: ActivityType.Cycling,
    // The day's switch is set from this, so it tells the rider's wish even where no outside version exists.
    isOutside: wantsOutside,
    duration: Math.round(duration),
    distance: 0,
    TSS: Math.round((workout.tss * 60 * duration) / workout.duration),
    kj: 0,
    intensityFactor: Math.round(100 * workout.intensityFactor),
    intensityRating: null,
  };
}

/**
 * A session without a weekday is an opener and has no training day to point to. The test is for
 * null because 0 is a valid weekday.
 */
const toItem = (session: Session) => ({
  Type: session.day === null ? PlanItemType.Opener : PlanItemType.PlanWorkout,
  OpenType: isRide(session) ? session.openType : OpenType.None,
  PlanSettingDay: session.day === null ? null : { DayOfWeek: session.day },
  IsHard: isRide(session) && session.isHard,
  Workout: capitaliseKeys(workoutOf(session)),
});

function describe({ weeks }: Draft, { aEvents }: PlanInput): string {
  const length = weeks.length === 1 ? 'One week' : `${weeks.length} weeks`;
  // Only A races change this sentence; a plan with just B or C races is described as one towards a
  // goal.
  const aim = aEvents.length > 0 ? 'laid back from your A races, with a taper before each' : 'towards your goal';
  return `${length} of training ${aim}. The workouts are picked at your levels and get harder from one recovery week to the next.`;
}

/** A plan without a masters version serves masters too. */
const isForMasters = ({ isMasters, mastersEquivalentId }: CataloguePlan, { useMastersPlan }: PlanInput) =>
  isMasters || (useMastersPlan && mastersEquivalentId === null);

export function toPreview(draft: Draft, input: PlanInput) {
  const { blocks, weeks } = draft;
  const sessionsOn = groupify(draft.sessions, ({ date }) => date);
  // Index 0 is the Monday itself. A day without sessions gets an empty list, so each week has all
  // seven keys.
  const daysOf = (monday: string) =>
    WEEKDAYS.map((day) => [WeekDay[day], (sessionsOn.get(addDays(monday, day)) ?? []).map(toItem)]);
  const Weeks = blocks.flatMap(({ plan, weeks: ownWeeks }) =>
    ownWeeks.map((week) => {
      // The search goes by identity, so the blocks must hold the very same week objects as the
      // draft. A copy would not be found and would be shown as week 0. Numbers run on from block
      // to block.
      const position = weeks.indexOf(week);
      return {
        WeekOf: withoutZone(week.monday),
        PlanId: plan.id,
        PlanName: plan.name,
        IsRecoveryWeek: week.kind === 'recovery',
        IsMasters: isForMasters(plan, input),
        IsPolarized: plan.isPolarized,
        Template: { Phase: plan.phase },
        Week: { Id: position + 1, Name: weekName(position, week.kind), ...Object.fromEntries(daysOf(week.monday)) },
      };
    }),
  );
  // The options are keyed by plan id, so blocks that use the same catalogue plan share one entry.
  return {
    Weeks,
    Phases: blocks.map(({ start, end, plan }) => ({
      Start: withoutZone(start),
      End: withoutZone(end),
      PlanName: plan.name,
    })),
    PlanOptions: Object.fromEntries(
      blocks.map(({ plan }) => [
        plan.id,
        planOptionsOf(plan, isForMasters(plan, input)).map(({ id, name }) => ({ id, name })),
      ]),
    ),
    Description: describe(draft, input),
  };
}

/** Devices keep the event dates as they get them, so those alone stay in camel case. */
export function toInputModel({ aEvents, bEvents, cEvents, ...input }: PlanInput) {
  const dated = <Change extends { start: string; end: string }>(change: Change) => ({
    ...change,
    start: withoutZone(change.start),
    end: withoutZone(change.end),
  });
  // Days are rewritten while the keys still have their camel case names. Both a missing
  // `noGoalEvents` and a missing end within it stay null.
  const rest = toPascalCase({
    ...input,
    startDate: withoutZone(input.startDate),
    noGoalEvents: input.noGoalEvents && { end: input.noGoalEvents.end && withoutZone(input.noGoalEvents.end) },
    vacations: input.vacations.map((each) => ({
      ...each,
      startDate: withoutZone(each.startDate),
      endDate: withoutZone(each.endDate),
    })),
    volumeChanges: input.volumeChanges.map(dated),
    trainingDayChanges: input.trainingDayChanges.map(dated),
    planChanges: input.planChanges.map(dated),
  });
  const dates = (events: readonly EventDate[]) => events.map((event) => ({ ...event, date: withoutZone(event.date) }));
  // The events were taken out of the input before toPascalCase ran and join again only here, which
  // is how their inner keys escape the conversion.
  return Object.assign({ AEvents: dates(aEvents), BEvents: dates(bEvents), CEvents: dates(cEvents) }, rest);
}
