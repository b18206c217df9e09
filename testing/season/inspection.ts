/*
 * Checks the application each evening and turns whatever does not add up into a complaint of the
 * rider. `run` loads the calendar, opens the entries of the days around today, compares the week's
 * total with its cards, looks at the next workout and finally checks the levels. The level check
 * compares with what earlier evenings left in `levels`, so one instance has to serve the whole
 * season. It also uses up the rider's `reasons`, which the day's activities must have filled
 * before.
 */
import { CyclingRungmarkChangeReasonSimplified as Reason, ProgressionId, RacePriority } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import type { CalendarDayItem, CalendarWeekItem } from '@app/domain/calendar/calendarItems';
import { NextWorkoutService } from '@app/domain/calendar/NextWorkoutService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { CyclingRungmarksHistoryService } from '@app/domain/levels/CyclingRungmarksHistoryService';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { ISurveyResponseServiceType } from '@app/domain/surveys/rideOutcomes';
import { CalendarCompletedWorkoutDetailsViewModel } from '@app/views/activities/ride/CalendarCompletedWorkoutDetailsViewModel';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { autorun } from 'mobx';
import { onScreen } from '../onScreen';
import { nameOf, type Rider } from './Rider';

/**
 * Both ends are included: with 8 back and 28 ahead, up to 37 days are opened.
 */
const DAYS_BACK = 8;
const DAYS_AHEAD = 28;
/** A level stays for two weeks after every gain. */
const TIME_KEPT = 14 * 86_400_000;

/** Looks through the application in the evening, as a rider does who trusts nobody. */
export class Inspection {
  /**
   * The level seen last, and the floor below which decay may not take it.
   */
  private readonly levels = new Map<ProgressionId, { level: number; beginning: number }>();

  /** The page of the next workout stays open, too. */
  private next: PlannedActivity | null = null;

  constructor(private readonly rider: Rider) {
    const service = rider.app.container.get(NextWorkoutService);
    // `autorun` runs at once and again after each change, so `next` follows the service between
    // inspections as well.
    autorun(() => (this.next = service.nextWorkout));
  }

  async run(): Promise<void> {
    const { screen, today } = this.rider;
    // Must come before `weeks` is read, so that the days ahead have been loaded when they are
    // filtered.
    await screen.store.ensureLoaded(today.clone().add(DAYS_AHEAD, 'days'), 'test');
    const isNear = ({ date }: CalendarDayItem) => {
      const days = date.diff(today, 'days');
      return days >= -DAYS_BACK && days <= DAYS_AHEAD;
    };
    for (const day of screen.calendar.weeks.flatMap(({ days }) => days).filter(isNear)) await this.openEntries(day);
    this.addUp(screen.viewModel.calendar.weekItemFromDate(today));
    if (this.next?.date.isBefore(today)) this.rider.complain(`The next workout is ${nameOf(this.next)}`);
    await this.checkLevels();
  }

  private async openEntries(day: CalendarDayItem): Promise<void> {
    const { planned, rides } = onScreen(() => ({ planned: day.plannedActivities, rides: day.workoutRecords }));
    for (const entry of planned) await this.open(nameOf(entry), () => this.openPlanned(entry));
    for (const ride of rides) await this.open(`the ride of ${day.id}`, () => this.openRide(ride));
    const { illUntil, today } = this.rider;
    // Covers today up to and including the last day of illness. If today is the 10th and the
    // illness lasts until the 12th, the 10th, 11th and 12th are checked, while the 9th and 13th
    // are not.
    const isFree = illUntil && !day.date.isBefore(today) && !day.date.isAfter(illUntil);
    // Only the rider can call off a race.
    const isTraining = ({ customPlanId, racePriority }: PlannedActivity) =>
      customPlanId && racePriority === RacePriority.None;
    for (const entry of planned.filter((activity) => isFree && isTraining(activity)))
      this.rider.complain(`${nameOf(entry)} stands in the middle of an illness`);
  }

  /**
   * Turns a failure into a complaint, so that one broken entry does not keep the remaining ones
   * from being opened.
   */
  private async open(name: string, load: () => Promise<void>): Promise<void> {
    await load().catch((failure: unknown) => this.rider.complain(`${name} cannot be opened: ${String(failure)}`));
  }

  private async openPlanned(plannedActivity: PlannedActivity): Promise<void> {
    const { workoutId, customPlanId, isOpenRide } = plannedActivity;
    if (workoutId) {
      const details = this.rider.app.container.get(WorkoutDetailsService);
      // The result is dropped: what counts is whether the calculation succeeds, since a rejection
      // reaches `open`.
      await details.calculateWorkoutState({ type: 'plannedActivity', plannedActivity });
    } else if (customPlanId && isOpenRide) this.rider.complain(`${nameOf(plannedActivity)} shows no goals`);
  }

  private async openRide(ride: WorkoutRecord): Promise<void> {
    const details = this.rider.screen.scope.build(CalendarCompletedWorkoutDetailsViewModel);
    await details.init(ride);
    // Counts one sample a second including the one at zero, so 3,601 samples make 3,600 s. Without
    // data this is -1, which differs by more than the permitted second from any duration above
    // zero.
    const seconds = (details.cyclingData?.workoutData.length ?? 0) - 1;
    const shown = ride.displayDuration.asSeconds();
    if (Math.abs(seconds - shown) > 1) this.rider.complain(`A ride of ${seconds} s stands as one of ${shown} s`);
    const answer = await this.rider.app.container.get(ISurveyResponseServiceType).getSurveyResponse(ride.id);
    // Rides outside are exempt from needing an answer.
    if (!answer && !ride.isOutside) this.rider.complain(`The ride of ${ride.dateTime.toISOString()} has no answer`);
  }

  /** The week's header must show what its cards add up to. */
  private addUp(week: CalendarWeekItem): void {
    // Both figures are read in one go, so they describe the same state. Cards are the rides plus
    // the planned activities ticked off by hand, and a missing TSS counts as 0.
    const { total, cards } = onScreen(() => ({
      total: week.actualTss,
      cards: sumBy(
        week.days.flatMap((day) => [
          ...day.workoutRecords,
          ...day.plannedActivities.filter(({ isManualComplete }) => isManualComplete),
        ]),
        ({ tss }) => tss ?? 0,
      ),
    }));
    // Leaves room for rounding when fractions are added up.
    if (Math.abs(total - cards) > 0.01) this.rider.complain(`A week of ${cards} TSS stands as one of ${total}`);
  }

  /** No level may move unless something has happened that explains it. */
  private async checkLevels(): Promise<void> {
    const { app, reasons, complain } = this.rider;
    const service = app.container.get(CyclingRungmarkService);
    await service.load();
    for (const { id, rungmark: level, reason } of service.entityList) {
      // A rider who has trained before the season may have begun with less.
      const beginning = reason === Reason.Initial ? level : 1;
      // A level met for the first time is compared with itself, so the first evening only takes
      // note of it.
      const known = this.levels.get(id) ?? { level, beginning };
      const hasDecayed = reason === Reason.TimeDecay;
      // Decay leaves the floor alone, while other changes can lower it but never raise it. A level
      // that began at 3 and rose to 4.5 keeps the floor 3: a decay to 3.2 passes this check, and
      // one to 2.8 is a complaint.
      this.levels.set(id, { level, beginning: hasDecayed ? known.beginning : Math.min(known.beginning, level) });
      // The new level has been stored by now, so a move is judged once and not again on the next
      // evening.
      if (level === known.level || reasons.has(reason)) continue;
      const move = `${ProgressionId[id]} went from ${known.level} to ${level} (${Reason[reason]})`;
      if (!hasDecayed) complain(`${move} without a cause`);
      if (hasDecayed && Date.now() - (await this.lastGainIn(id)) < TIME_KEPT) complain(`${move} too soon`);
      if (hasDecayed && level < known.beginning) complain(`${move}, below ${known.beginning} where it began`);
    }
    // A reason explains only the moves found by this check. Left in place, it would excuse
    // unexplained moves on later days.
    reasons.clear();
  }

  /** From the history that the rider can read, because a changed answer gives a gain to an earlier day, or takes it back. */
  private async lastGainIn(progressionId: ProgressionId): Promise<number> {
    const history = this.rider.app.container.get(CyclingRungmarksHistoryService);
    const levels = await history.getAll({ progressionId, keepScore: true });
    levels.sort((one, other) => one.date.diff(other.date));
    // Finds the latest entry that is higher than the one before it, with 0 standing before the
    // first. For levels 3, 4, 4, 3.5 that is the first 4. Sorting by date has to come first, and
    // the assertion relies on a history with at least one rise, which a first level above 0
    // provides.
    return levels.findLast(({ rungmark }, index) => rungmark > (levels[index - 1]?.rungmark ?? 0))!.date.valueOf();
  }
}
