/*
 * Plays riders who change something that the plan has already dealt with: a moved workout, a
 * rearranged block, a ride that was recorded. Each entry of secondThoughts takes the rider, acts
 * through the application's services or view models, and complains if the plan or the ride is not
 * as expected afterwards. An entry returns quietly when the rider has nothing to try it on. The
 * helpers above the record choose the coming workouts, measure how hard one is, and enter a day
 * off.
 */
import { dayIdOf, type StoredDay } from '@app/core/dates/StoredDay';
import {
  ActivityType,
  AnnotationTypes,
  CyclingRungmarkChangeReasonSimplified as Reason,
  ProgressionId,
} from '@app/core/enumerations';
import { delay } from '@app/core/tools/timing';
import { AnnotationEditingService } from '@app/domain/annotations/AnnotationEditingService';
import { TimeOffAdaptation } from '@app/domain/annotations/TimeOffAdaptation';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { WEEKDAY_KEYS } from '@app/domain/plans/custom/SchedulingBlock';
import { convertFetchedPlanToSchedulingBlocks } from '@app/domain/plans/custom/weeklyTemplates';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { CalendarCompletedWorkoutDetailsViewModel } from '@app/views/activities/ride/CalendarCompletedWorkoutDetailsViewModel';
import { customPlanBlockAnnotationReducer } from '@app/views/plans/block/blockEdits';
import { workoutCatalogue } from '@service/catalogue/workouts';
import { MINUTE } from '../simulation/World';
import { reschedule } from './planned';
import { nameOf, type Rider } from './Rider';

/**
 * Object.values of a numeric enum gives the names of its members as well as their values, and the
 * filter keeps the values.
 */
export const EVERY_REASON = Object.values(Reason).filter((value) => typeof value === 'number');

/** The training of the plan from tomorrow on, race days left aside. */
const comingWorkouts = ({ planned, today }: Rider) =>
  planned.filter(
    ({ customPlanId, workoutId, racePriority, date }) =>
      customPlanId && workoutId && !racePriority && date.isAfter(today),
  );

/** An endurance ride is never too hard. */
function levelOf(workoutId: number | null): number {
  // A workout that is not in the catalogue counts as 0, like endurance. A change to either can
  // therefore never look harder than what was there before.
  const workout = workoutCatalogue().workouts.get(workoutId ?? 0);
  return workout?.progressionId === ProgressionId.Endurance ? 0 : (workout?.rungmark ?? 0);
}

/** Enters a day off and has the plan adapted to it. Gives the annotation. */
async function takeDayOff({ app, complain }: Rider, date: StoredDay) {
  const form = { id: crypto.randomUUID(), name: 'Away', typeId: AnnotationTypes.TimeOff, description: '' };
  const saved = await app.container.get(AnnotationEditingService).addAnnotation({ ...form, date, endDate: date });
  // A day off that was not saved skips the adaptation and brings the same complaint. One that was
  // saved but not adapted is still returned, so that the caller can go on to cancel it.
  const isAdapted = saved && (await app.container.get(TimeOffAdaptation).followEdit(saved.annotation, 'adapt'));
  if (!isAdapted) complain('The plan was not adapted to a day off');
  return saved?.annotation;
}

/** What riders do who combine things, and change their minds. */
export const secondThoughts: Readonly<Record<string, (rider: Rider) => Promise<void>>> = {
  // The workout goes to the next day, and its old day becomes time off. It must stay on the new
  // day both after the adaptation and after the time off is cancelled, and the old day must get
  // back as many other workouts as it had.
  async 'moves a workout out of the way of time off, and stays at home after all'(rider) {
    const { app, complain } = rider;
    const coming = comingWorkouts(rider);
    // Takes the first workout with no other on the day after it, so that the move does not put two
    // on one day.
    const moved = coming.find(({ date }) => !coming.some((other) => other.date.isSame(date.clone().add(1, 'day'))));
    if (!moved) return;
    const own = moved.date.clone();
    const elsewhere = own.clone().add(1, 'day');
    // Counts afresh at each call. The moved workout is left out by its id, so its own departure
    // does not change the number.
    const others = () => comingWorkouts(rider).filter(({ id, date }) => id !== moved.id && date.isSame(own)).length;
    const before = others();
    await reschedule(rider, moved, { date: elsewhere });
    const timeOff = await takeDayOff(rider, own);
    const isKept = () => rider.planned.some(({ id, date }) => id === moved.id && date.isSame(elsewhere));
    if (!isKept()) complain(`${nameOf(moved)} was moved out of the way of time off, and is gone`);
    await delay(MINUTE);
    if (!timeOff) return;
    const adaptation = app.container.get(TimeOffAdaptation);
    if (!adaptation.isWorthAsking(timeOff, 'revert')) complain('Nobody asks what becomes of the days of time off');
    await adaptation.revertDeleted(timeOff);
    if (!isKept()) complain(`${nameOf(moved)} does not stay where it was moved once the time off is cancelled`);
    if (others() !== before) complain(`Cancelled time off leaves ${dayIdOf(own)} without its training`);
  },

  async 'moves a training day of the block'({ app, today, adapted, planned, complain, note }) {
    const { container } = app;
    const customPlanId = container.get(CustomPlansService).currentPlan?.id;
    if (!customPlanId) return;
    const blueprint = container.get(BlueprintService);
    const plan = await blueprint.fetchLatestPlan(customPlanId);
    const blocks = convertFetchedPlanToSchedulingBlocks(plan);
    // The brackets include both ends, so the first and the last displayed day belong to the block.
    const block = blocks.find(({ dates }) => today.isBetween(dates.from, dates.displayedToDate, 'day', '[]'));
    // Without a block the comparison is with undefined and no day is found, so the check below
    // ends the visit.
    const free = WEEKDAY_KEYS.find((key) => block?.weekdays[key].length === 0);
    // Saturday is only the fallback, and there the first activity is taken whatever its type.
    const ride =
      block?.weekdays.sunday.find(({ type }) => type === ActivityType.Cycling) ?? block?.weekdays.saturday[0];
    if (!block || !free || !ride) return;
    // Only workouts that still are what the adaptation made them count; one that was changed again
    // since then is left out.
    const accepted = planned.filter(({ id, date, workoutId }) => date.isAfter(today) && adapted.get(id) === workoutId);

    const blockStart = block.dates.from;
    const action = { type: 'move-scheduling-activity', schedulingActivityId: ride.id, to: free } as const;
    const edited = customPlanBlockAnnotationReducer(
      { plan, blocks },
      { type: 'update-block-scheduling', action, blockStart },
    );
    // The levels are noted before the plan is updated, for comparison afterwards.
    const former = new Map(accepted.map(({ id, workoutId }) => [id, levelOf(workoutId)]));
    await blueprint.updateCustomPlan({ customPlanId, plan: edited.plan, editPhaseDate: blockStart });
    note(`has ${former.size} adapted workouts before them`);
    // Only a clear rise counts: from level 4, a workout of 4.1 passes and one of 4.5 is reported.
    // Easier ones pass as well.
    const undone = accepted.filter(({ id, workoutId }) => levelOf(workoutId) > former.get(id)! + 0.2);
    if (undone.length > 0) complain(`The plan is no longer adapted: ${undone.map(nameOf).join(', ')}`);
    // New adaptations are looked for only after the comparison, or they could cover up what the
    // update undid.
    await container.get(PlanAdaptationViewModel).checkForAdaptations(true);
  },

  async 'deletes the last ride'({ app, screen, reasons, complain }) {
    // The later date sorts first, so index 0 is the latest ride.
    const rides = app.container.get(WorkoutRecordService).entityList.toSorted((a, b) => b.dateTime.diff(a.dateTime));
    if (!rides[0]) return;
    const details = screen.scope.build(CalendarCompletedWorkoutDetailsViewModel);
    await details.init(rides[0]);
    // The reasons are added before the deletion, so they are already there when levels change
    // because of it.
    for (const reason of EVERY_REASON) reasons.add(reason);
    if (!(await details.deleteRide())) complain('A ride cannot be deleted');
  },
};
