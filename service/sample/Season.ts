/*
 * Writes a rider's past week by week and then lets the planner carry on from today. The member is
 * first set back to a lower FTP and a higher weight, and the ramp tests bring both to today's
 * values. Rides are made at the FTP that the diary holds at that moment, so the weeks must be
 * written in order. Past workouts carry the ids of a plan that is built only at the end, which
 * joins the two halves. The workouts chosen on the way also feed the favourites and a team's list.
 */
import {
  ActivityType,
  AnnotationTypes,
  CustomPlanDiscipline,
  CustomPlanExperienceLevel,
  CustomPlanVolume,
  FitnessThresholdSource,
  FtpEvaluationMode,
  OpenType,
  ProgressionId,
  RacePriority,
  StressEstimateType,
} from '@app/core/enumerations';
import { sum } from '@app/core/tools/numbers';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import type { ParsedWorkoutFile } from '@app/formats/workout-file/WorkoutFile';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import type { Accounts } from '../accounts/Accounts';
import type { MemberModel } from '../accounts/MemberModel';
import { type CatalogueWorkout, targetsOfWorkout, workoutCatalogue } from '../catalogue/workouts';
import { updateLevels } from '../levels/updateLevels';
import { basisOf } from '../plans/basis';
import { changePlan } from '../plans/changePlan';
import { type CustomPlan, endOf } from '../plans/CustomPlan';
import { sessionKey } from '../plans/draftPlan';
import { claimEvents, timeOffSince } from '../plans/planEvents';
import { readPlanInput } from '../plans/planInput';
import { idIn } from '../plans/planRows';
import { inventedId, inventedTime } from '../store/invented';
import type { Owner } from '../store/Store';
import { storeRow } from '../synchronisation/rows';
import { planWorkout } from '../tables/PlannedActivity';
import { recordMeasurements } from '../tables/recordMeasurements';
import { teamTable } from '../workouts/teams';
import { favoritesOf } from '../workouts/workoutFavorites';
import { Diary, fileOf } from './Diary';

const { Endurance, Tempo, SweetSpot, Threshold, VO2Max, Anaerobic, Sprint } = ProgressionId;
const { RollingRoadRace } = CustomPlanDiscipline;
const [MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY, SUNDAY] = [0, 1, 2, 3, 4, 5, 6];

// Weeks count from the present one.
const FIRST_WEEK = -16;
const ILL_WEEK = -7;
const CUT_SHORT_WEEK = -3;
/**
 * Has to follow the ill week, as the note on the ride speaks of the cold.
 */
const STRUGGLE_WEEK = -6;
const MISSED_WEEK = -2;
const RACE_WEEK = 11;
/**
 * Each comes just before a week with a test or, for -1, before the present week.
 */
const RECOVERY_WEEKS = [-13, -9, -5, -1];

/** By week: what a test found, as shares of today's FTP. The rider had guessed the first. */
const FIRST_FTP = 0.89;
/**
 * For a rider with an FTP of 200 today, the guess of 178 is followed by 184, 190, 195 and 200. The
 * last share has to be 1, or the rider would not end at today's FTP.
 */
const TESTS = new Map([
  [-16, 0.92],
  [-12, 0.95],
  [-8, 0.975],
  [-4, 1],
]);

const ROUTES = [
  'Round the lake',
  'Club ride',
  'Over the ridge',
  'Coffee at the mill',
  'Valley roads',
  'The long way home',
];

/** Sixteen weeks of training up to yesterday, in a plan that goes on from today up to a race. */
export class Season {
  private readonly diary: Diary;
  private readonly workouts = workoutCatalogue().workouts;
  private readonly chosen: CatalogueWorkout[] = [];
  /**
   * Made up front, since the past workouts carry them before the plan itself exists.
   */
  private readonly ids: Pick<CustomPlan, 'id' | 'plannedActivityGroupId'>;
  private member: MemberModel;

  constructor(
    private readonly owner: Owner,
    private readonly accounts: Accounts,
    private readonly today: MemberModel,
  ) {
    this.member = today;
    this.diary = new Diary(owner, today);
    this.ids = { id: inventedId(owner.data), plannedActivityGroupId: inventedId(owner.data) };
  }

  write(): void {
    const signedUp = new Date(this.diary.timeOf(this.dayOf(FIRST_WEEK, MONDAY), 19)).toISOString();
    // The extra 2.4 kg are lost again in four tests of 0.6 kg each.
    this.member = {
      ...this.member,
      SignupDate: signedUp,
      DobAssertion: signedUp,
      HasPlannedTraining: true,
      Ftp: Math.round(this.today.Ftp * FIRST_FTP),
      FtpUpdated: signedUp,
      FtpSource: FitnessThresholdSource.ManualOnboarding,
      WeightKg: this.today.WeightKg + 2.4,
      WeightUpdated: signedUp,
    };
    recordMeasurements(this.owner, null, this.member);
    // The diary starts with today's FTP, which would make the rides before the first test too
    // hard.
    this.diary.ftp = this.member.Ftp;

    // The present week is included; the methods that write its days skip today and what follows.
    for (let week = FIRST_WEEK; week <= 0; week++) {
      if (week === ILL_WEEK) this.fallIll(week);
      else this.train(week);
    }
    this.planAhead();
    this.shareFavorites();
    this.accounts.members.set(this.member.Id, this.member);
  }

  private train(week: number): void {
    const isEasy = RECOVERY_WEEKS.includes(week);
    // The remainder of a negative odd week is -1, so a comparison with 1 would miss it.
    const isOdd = week % 2 !== 0;
    const isBuilding = week > -9;
    const zones = isBuilding
      ? [week > -4 && isOdd ? Anaerobic : VO2Max, Threshold, isOdd ? Endurance : SweetSpot]
      : [isOdd ? Tempo : Threshold, SweetSpot, Endurance];
    const [tuesday, thursday, sunday] = isEasy ? [Endurance, isBuilding ? Sprint : Tempo, Endurance] : zones;
    // Outside recovery weeks the level rises by 0.2 a week: 2.2 in week -16, 4.2 in week -6 and
    // 5.4 in the present one.
    const level = isEasy ? 2.5 : 2.2 + (week - FIRST_WEEK) * 0.2;

    if (TESTS.has(week)) this.test(week);
    else this.workOut(week, TUESDAY, this.choose(tuesday!, level));
    this.crossTrain(week);
    this.workOut(week, THURSDAY, this.choose(thursday!, level));
    this.goOutside(week, isEasy ? 38 : 52 + (week - FIRST_WEEK) * 1.5);
    this.workOut(week, SUNDAY, this.choose(sunday!, level));
  }

  /** The workout near this level that fits an evening and was not ridden of late. */
  private choose(zone: ProgressionId, level: number): CatalogueWorkout {
    const recent = this.chosen.slice(-12);
    // A workout among the last twelve counts as a whole level further off. At level 3, a recent
    // one of 3.0 scores 1 and loses to a fresh one of 3.6, which scores 0.6.
    const distance = (workout: CatalogueWorkout) =>
      Math.abs(workout.rungmark! - level) + (recent.includes(workout) ? 1 : 0);
    const [workout] = this.workouts
      .all()
      .filter(
        ({ type, progressionId, duration }) =>
          type === WorkoutType.Regular && progressionId === zone && duration >= 2700 && duration <= 5400,
      )
      .toSorted((a, b) => distance(a) - distance(b));
    // The catalogue has to hold a regular workout of 45 to 90 minutes in each zone asked for.
    this.chosen.push(workout!);
    return workout!;
  }

  private workOut(week: number, weekday: number, workout: CatalogueWorkout): void {
    const day = this.dayOf(week, weekday);
    // From today on the planner decides. The workout was chosen before this check, so it still
    // counts as recent.
    if (day >= 0) return;
    const is = (thatWeek: number, thatDay: number) => week === thatWeek && weekday === thatDay;
    // A workout of 3600 seconds is broken off at tick 1692. The strength of 0.92 applies only to
    // targets above 85 percent of FTP, so the easy parts are ridden as planned.
    const how = is(CUT_SHORT_WEEK, THURSDAY)
      ? { until: Math.round(workout.duration * 0.47), fields: { notes: 'Called away in the middle of it.' } }
      : is(STRUGGLE_WEEK, THURSDAY)
        ? { strength: 0.92, fields: { notes: 'Too soon after the cold. No legs.' } }
        : {};
    const isRidden = !is(MISSED_WEEK, SUNDAY);
    const ride = isRidden ? this.diary.rideIndoors(this.startOf(day, weekday === SUNDAY ? 9 : 18), workout, how) : null;
    this.record(week, weekday, workout, ride?.id ?? null);
  }

  /** Enters a past workout as the plan's own for that day. */
  private record(week: number, weekday: number, workout: CatalogueWorkout, workoutRecordId: string | null): void {
    // The id is derived from the plan's ids, the week's Monday, the weekday and the sport, and
    // replaces the one that the diary invents.
    this.diary.plan(this.dayOf(week, weekday), {
      ...planWorkout(workout),
      id: idIn(this.ids, sessionKey(this.dateOf(week, MONDAY), weekday, ActivityType.Cycling)),
      customPlanId: this.ids.id,
      plannedActivityGroupId: this.ids.plannedActivityGroupId,
      originalDayOfWeek: weekday,
      isRecoveryWeek: RECOVERY_WEEKS.includes(week),
      workoutRecordId,
    });
  }

  /** The rider lasts until the best minute is a third above the new FTP. */
  private test(week: number): void {
    const day = this.dayOf(week, TUESDAY);
    const workout = this.workouts.get(RAMP_TEST_ID)!;
    const Ftp = Math.round(this.today.Ftp * TESTS.get(week)!);
    const targets = targetsOfWorkout(workout);
    // Targets are percentages, one for each second, so the sum of sixty divided by 6000 is the
    // mean share of FTP: 7800 at an FTP of 200 gives 260 watts. The first seconds are divided as a
    // full minute too, which keeps their average low.
    const bestMinute = (tick: number) => (sum(targets.slice(Math.max(0, tick - 60), tick)) / 6000) * this.member.Ftp;
    // The ramp has to reach the new FTP, as findIndex gives -1 otherwise. With a multiplier of
    // 0.75, 260 watts are enough for 195.
    const end = targets.findIndex((_, tick) => bestMinute(tick) * workout.ftpMultiplier! >= Ftp);

    const start = this.startOf(day, 18);
    const ride = this.diary.rideIndoors(start, workout, {
      file: endedAt(fileOf(workout), end, targets[end]!),
      fields: { recommendedFtp: Ftp, postRideFtp: Ftp },
    });
    this.record(week, TUESDAY, workout, ride.id);
    const after = inventedTime(start + (ride.duration + 60) * 1000);
    const WeightKg = Number((this.member.WeightKg - 0.6).toFixed(1));
    this.change({
      Ftp,
      FtpUpdated: after,
      FtpSource: FitnessThresholdSource.AcceptedRampTestResult,
      WeightKg,
      WeightUpdated: after,
    });
    // The diary has its own FTP, and Thursday's ride already needs the new one.
    this.diary.ftp = Ftp;
  }

  private crossTrain(week: number): void {
    const day = this.dayOf(week, WEDNESDAY);
    if (day >= 0) return;
    // Runs fall in weeks -15, -12, -9, -6, -3 and 0, swims in -14, -10 and -2. Week -6 fits both
    // conditions, and the run wins.
    if (week % 3 === 0) this.diary.run(this.startOf(day, 7), 'Morning run', this.diary.chance.between(5, 9));
    else if (week % 4 === -2) this.diary.swim(this.startOf(day, 19), 'Evening swim', [200, 400, 400, 300, 200]);
  }

  private goOutside(week: number, kilometres: number): void {
    const day = this.dayOf(week, SATURDAY);
    const { diary } = this;
    if (day < 0)
      diary.rideOutdoors(
        this.startOf(day, 9.5),
        diary.chance.pick(ROUTES),
        kilometres * diary.chance.between(0.85, 1.1),
      );
  }

  private fallIll(week: number): void {
    this.diary.note(this.dayOf(week, MONDAY), 7, {
      typeId: AnnotationTypes.Sickness,
      colorId: 9,
      title: 'A heavy cold',
      text: 'Fever until Thursday. No training.',
    });
  }

  /**
   * The planner takes over from today, at the levels that the rides have led to. Saturday is kept for the club ride.
   */
  private planAhead(): void {
    const rider = { ...this.owner, accounts: this.accounts };
    // The id is made here because the plan's event and the race's entry in the calendar have to
    // share it.
    const race = { id: inventedId(this.owner.data), date: this.dateOf(RACE_WEEK, SUNDAY), discipline: RollingRoadRace };
    const clubRide = { day: SATURDAY, activityType: ActivityType.Cycling, openType: OpenType.GroupRide };
    const input = readPlanInput({
      name: 'Road to Three Ridges',
      startDate: this.dateOf(FIRST_WEEK, MONDAY),
      discipline: race.discipline,
      aEvents: [race],
      useOpeners: true,
      experienceLevel: CustomPlanExperienceLevel.Mid,
      defaultVolume: CustomPlanVolume.Mid,
      defaultTrainingDays: [[], [], [], [], [], [clubRide], []],
      vacations: timeOffSince(rider, ''),
      ftpEvaluationMode: FtpEvaluationMode.Automatic,
    });
    updateLevels(rider);
    const plan = { ...this.ids, created: input.startDate, end: endOf(input), input, basis: basisOf(rider, input) };
    const { saved } = changePlan(rider, null, plan);
    // Whatever the weekday of the first start, there is a workout to ride on it.
    if (!saved.some(({ date, workoutId }) => date === plan.basis.day && workoutId)) {
      this.diary.plan(0, planWorkout(this.choose(Endurance, 2)));
    }
    this.race(RACE_WEEK, race.id);
    claimEvents(rider, plan);
  }

  private race(week: number, id: string): void {
    this.diary.note(this.dayOf(week, FRIDAY), 1, {
      typeId: AnnotationTypes.Note,
      colorId: 1,
      title: 'Pick up the race number',
      text: 'Town hall, until six.',
    });
    this.diary.plan(this.dayOf(week, SUNDAY), {
      id,
      name: 'Three Ridges Road Race',
      type: ActivityType.Cycling,
      racePriority: RacePriority.A,
      discipline: RollingRoadRace,
      timeOfDay: 9 * 3600,
      duration: 3 * 3600,
      distance: 105_000,
      stressEstimateType: StressEstimateType.Tss,
      stressEstimateValue: 220,
    });
  }

  private shareFavorites(): void {
    const ids = [...new Set(this.chosen.map(({ id }) => id))];
    // Favourites take positions 1, 7, 13 and so on, the team 0, 4, 8 and so on. The former are odd
    // and the latter even, so the two lists share no workout.
    for (const id of ids.filter((_, position) => position % 6 === 1))
      storeRow(favoritesOf(this.owner), { id, value: true });
    teamTable(this.owner.data).set(1, {
      id: 1,
      name: 'Lakeside Wheelers',
      description: 'The winter workouts of the Saturday group.',
      isPrivate: true,
      memberIds: [this.member.Id],
      workoutIds: ids.filter((_, position) => position % 4 === 0),
    });
  }

  private change(changes: Partial<MemberModel>): void {
    const before = this.member;
    this.member = { ...before, ...changes };
    recordMeasurements(this.owner, before, this.member);
  }

  private dayOf(week: number, weekday: number): number {
    // On a Wednesday, Monday is day -2, so Friday of week -1 is -2 - 7 + 4 = -5.
    return this.diary.monday + 7 * week + weekday;
  }

  private dateOf(week: number, weekday: number): string {
    return this.diary.dateOf(this.dayOf(week, weekday));
  }

  private startOf(day: number, hour: number): number {
    // Up to 42 minutes either way. Each call draws anew, so a caller that needs the time twice has
    // to keep it, as `test` does.
    return this.diary.timeOf(day, hour + this.diary.chance.between(-0.7, 0.7));
  }
}

const COOL_DOWN = { seconds: 300, ftpPercent: 40 };

/** The course of a ramp test that the rider ended at `end`, where the target was `percent`. */
function endedAt(file: ParsedWorkoutFile, end: number, percent: number): ParsedWorkoutFile {
  // With an end at 1200, the course drops to 40 percent at that same second and stays there until
  // 1500. The workout's own interval is set to end at 1500, so its totals include the cool-down,
  // while the others stop at 1200 at the latest.
  const last = end + COOL_DOWN.seconds;
  return {
    ...file,
    sparsePoints: [
      ...file.sparsePoints.filter(({ seconds }) => seconds < end),
      { seconds: end, ftpPercent: percent },
      ...[end, last].map((seconds) => ({ seconds, ftpPercent: COOL_DOWN.ftpPercent })),
    ],
    realIntervals: file.realIntervals
      .filter(({ start }) => start < end)
      .map((interval) => ({ ...interval, end: isWorkoutInterval(interval) ? last : Math.min(interval.end, end) })),
  };
}
