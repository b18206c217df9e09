/*
 * Turns made-up efforts into a member's stored training. A ride, run or swim starts as a list of
 * seconds, is summarised into intervals, and ends as a recording, its metrics and an activity row.
 * An indoor ride is then classified, and the outcome picks the answer to its survey. Random values
 * come from one generator seeded with the member's id, so the order of calls decides what an
 * effort looks like. The FTP is state that a caller may change between rides, and it must be right
 * before a ride is written.
 */
import {
  ActivityType,
  IntegrationTokenType,
  StressEstimateType,
  ProgressionId,
  SurveyOptionKind as Answer,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { mean } from '@app/core/tools/numbers';
import { toSurveyWorkoutType } from '@app/core/training/surveyTypes';
import { IntervalProcessor } from '@app/formats/ride-file/IntervalProcessor';
import { makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import { parseWorkoutFile } from '@app/formats/workout-file/parseWorkoutFile';
import type { CourseInterval, ParsedWorkoutFile } from '@app/formats/workout-file/WorkoutFile';
import moment from 'moment-timezone';
import type { MemberModel } from '../accounts/MemberModel';
import { annotationsOf, readAnnotation } from '../calendar/annotations';
import { dayOf } from '../calendar/days';
import { surveyOptions } from '../catalogue/surveyOptions';
import type { CatalogueWorkout } from '../catalogue/workouts';
import { DAY, record } from '../server/input';
import { inventedId } from '../store/invented';
import type { Owner } from '../store/Store';
import { classifyRide } from '../surveys/classifyRide';
import { storeRow, toTimeSpan } from '../synchronisation/rows';
import { activitiesOf, storeMetrics, type Activity, ACTIVITY_FIELDS, withEdits } from '../tables/Activity';
import { plannedActivitiesOf, type PlannedActivity, readPlannedActivity } from '../tables/PlannedActivity';
import { type Recording, storeRecording, type Second } from '../tables/Recording';
import { readSurveyResponse, surveyResponsesOf } from '../tables/Survey';
import { Chance } from './Chance';
import { rideIndoors, rideOutdoors, run, swim } from './efforts';

/**
 * An outcome without an entry here is answered by zone: Moderate for Endurance, Hard for the rest.
 */
const ANSWERS: Partial<Record<Outcome, Answer>> = {
  [Outcome.Struggle]: Answer.VeryHard,
  [Outcome.Fail]: Answer.Fatigue,
  [Outcome.CutShort]: Answer.Time,
};

type Lap = Pick<CourseInterval, 'name' | 'start' | 'end'>;

interface IndoorRide {
  /** The tick at which the rider gave up. */
  readonly until?: number;
  /** The share of the hard targets that the rider held. */
  readonly strength?: number;
  /** The course as it was ridden, where that is not the workout's. */
  readonly file?: ParsedWorkoutFile;
  /**
   * Laid over the ride's own fields, except that power, kilojoules and stress taken from the
   * recording still win.
   */
  readonly fields?: Partial<Activity>;
}

const readActivity = record(ACTIVITY_FIELDS);

export const fileOf = (workout: CatalogueWorkout) => parseWorkoutFile(workout.file.split('\r\n'));

/** Writes made-up training into a member's tables. Days count from the member's today, which is day 0. */
export class Diary {
  /**
   * Season draws its start times, routes and distances from this one too, so an added or removed
   * draw changes the values that come after it.
   */
  readonly chance: Chance;
  /**
   * The FTP of the time being written. Targets in watts, interval summaries and the stored
   * activity use it.
   */
  ftp: number;
  /**
   * A moment changes in place, so this one is cloned before days are added.
   */
  private readonly today: moment.Moment;

  constructor(
    private readonly owner: Owner,
    private readonly member: MemberModel,
  ) {
    this.chance = new Chance(member.Id);
    this.ftp = member.Ftp;
    this.today = moment.tz(member.TzdbIdentifier).startOf('day');
  }

  /** The day on which this week began. */
  get monday(): number {
    // ISO weekdays run from 1 for Monday to 7 for Sunday, so a Wednesday gives -2 and a Monday 0.
    return 1 - this.today.isoWeekday();
  }

  /** The instant of an hour on the member's own clock. */
  timeOf(day: number, hour: number): number {
    // Days are added on the calendar before the hour is set, so a change of the clocks in between
    // does not shift the hour. An hour of 9.5 becomes 9:30.
    return this.today
      .clone()
      .add(day, 'days')
      .hour(Math.floor(hour))
      .minute(Math.floor((hour % 1) * 60))
      .valueOf();
  }

  dateOf(day: number): string {
    return dayOf(this.today.clone().add(day, 'days'));
  }

  plan(day: number, fields: Partial<PlannedActivity>): void {
    // The blank entry supplies id, creation time and date; `fields` comes last and may replace
    // them, as Season does with the id.
    const blank = readPlannedActivity(this.calendarEntry(day));
    storeRow(plannedActivitiesOf(this.owner), { ...blank, ...fields });
  }

  note(day: number, days: number, fields: { typeId: number; colorId: number; title: string; text: string }): void {
    const duration = toTimeSpan((days * DAY) / 1000);
    storeRow(annotationsOf(this.owner), readAnnotation({ ...this.calendarEntry(day), duration, ...fields }));
  }

  rideIndoors(
    start: number,
    workout: CatalogueWorkout,
    { until, strength, file = fileOf(workout), fields }: IndoorRide = {},
  ): Activity {
    const course = makeCourseFromWorkoutFile(file, workout.id, this.ftp);
    // Ticks run from 0 up to and including the last one. `until` shortens only the ridden seconds;
    // the course below is still stored in full.
    const seconds = rideIndoors(this.chance, course, start, until ?? course.lastTickToDisplay, strength);
    // Course points are percentages of FTP and are stored as whole watts: 88 percent at an FTP of
    // 250 becomes 220.
    const recording: Recording = {
      course: file.sparsePoints.map(({ seconds: t, ftpPercent }) => ({
        t,
        v: Math.round((ftpPercent * this.ftp) / 100),
      })),
      extensions: [],
      intervals: this.summarise(seconds, file.realIntervals),
      seconds,
    };
    const { id: workoutId, clientSupportLevel } = workout;
    const ride = this.add(recording, {
      workoutId,
      clientSupportLevel,
      powerSource: 'Smart trainer',
      os: 'Android',
      appVersion: '1.0.0',
      ...fields,
    });
    const { type: outcome } = classifyRide(this.owner, ride.id, recording, { workoutId, ftp: this.ftp });
    if (workout.progressionId) this.answerSurvey(ride, workout.progressionId, outcome);
    return ride;
  }

  rideOutdoors(start: number, name: string, kilometres: number): Activity {
    return this.addOutside(name, rideOutdoors(this.chance, start, kilometres, this.ftp), {
      powerSource: 'Power meter',
    });
  }

  run(start: number, name: string, kilometres: number): Activity {
    return this.addOutside(name, run(this.chance, start, kilometres), { type: ActivityType.Running });
  }

  swim(start: number, name: string, sets: readonly number[]): Activity {
    const { seconds, laps } = swim(this.chance, start, sets);
    // The laps replace the single interval that addOutside makes, because `rest` is spread last
    // there.
    return this.addOutside(
      name,
      seconds,
      { type: ActivityType.Swimming },
      { intervals: this.summarise(seconds, laps), poolLength: 25 },
    );
  }

  /** None of these answers changes what the ride does to the levels. */
  private answerSurvey({ id, dateTime, duration }: Activity, zone: ProgressionId, outcome: Outcome): void {
    const survey = toSurveyWorkoutType(zone, outcome);
    const felt = ANSWERS[outcome] ?? (zone === ProgressionId.Endurance ? Answer.Moderate : Answer.Hard);
    // The kind alone is not enough: the option has to belong to the survey for this zone and
    // outcome. Without such an option the ride stays unanswered.
    const option = surveyOptions.all().find(({ type, kind }) => type === survey && kind === felt);
    if (!option) return;
    const created = new Date(Date.parse(dateTime) + duration * 1000).toISOString();
    const response = readSurveyResponse({ id, created, surveyOptionId: option.id, type: option.type });
    storeRow(surveyResponsesOf(this.owner), response);
  }

  private calendarEntry(day: number) {
    // Entries are made at eight in the evening a week before their day, but no later than a week
    // before today: day -10 gives -17, and day 30 gives -7.
    const created = new Date(this.timeOf(Math.min(day, 0) - 7, 20)).toISOString();
    return { id: inventedId(this.owner.data), created, date: this.dateOf(day) };
  }

  /** By the arithmetic with which a device ends a ride. */
  private summarise(seconds: readonly Second[], laps: readonly Lap[]): Recording['intervals'] {
    const entries = seconds.map(([, watts, targetPower, cadence, heartRate, speed]) => ({
      watts,
      targetPower,
      cadence,
      heartRate,
      speed,
      originalTargetPower: targetPower,
    }));
    const processor = new IntervalProcessor({ ftp: this.ftp }, entries);
    return laps.map(({ name, start, end }) => {
      const { startTick, endTick, averageCadence, averageHeartRate, averagePower, normalizedPower, tss, ...stats } =
        processor.buildSummaryStats(start, end);
      return {
        description: name,
        startTick,
        endTick,
        averageCadence,
        averageHeartRate,
        averagePower,
        normalizedPower,
        tss,
        averageTargetPower: stats.averageWorkoutPower,
        kj: stats.kJ,
      };
    });
  }

  private addOutside(
    workoutName: string,
    seconds: readonly Second[],
    fields: Partial<Activity>,
    rest: Partial<Recording> = {},
  ): Activity {
    const speeds = seconds.map(([, , , , , kmh]) => kmh ?? 0);
    // Index 10 is the altitude, which the seconds of a swim do not have; they count as 0 and give
    // no gain.
    const altitudes = seconds.map((second) => second[10] ?? 0);
    // Only rises count towards the gain, and the first tick is compared with itself: 610, 612, 611
    // and 614 metres give 2 + 3 = 5.
    const outsideInfo = {
      workoutName,
      source: IntegrationTokenType.Manual,
      elevationGain: Math.round(
        altitudes.reduce((gain, altitude, tick) => gain + Math.max(0, altitude - (altitudes[tick - 1] ?? altitude)), 0),
      ),
      averageSpeed: mean(speeds),
      maxSpeed: Math.max(...speeds),
    };
    const intervals = this.summarise(seconds, [{ name: 'Workout', start: 0, end: seconds.length - 1 }]);
    return this.add({ course: [], extensions: [], intervals, seconds, ...rest }, { outsideInfo, ...fields });
  }

  private add(recording: Recording, fields: Partial<Activity>): Activity {
    const { seconds, intervals } = recording;
    // `seconds` must not be empty. The last tick is the duration, so ticks 0 to 3600 make 3600
    // seconds, and the metres there are the whole distance.
    const [lastTick, , , , , , metres] = seconds.at(-1)!;
    const duration = toTimeSpan(lastTick);
    // `fields` comes last so that a run or a swim can replace the cycling type.
    const measured: Activity = {
      ...readActivity({
        id: inventedId(this.owner.data),
        dateTime: seconds[0]![7],
        duration,
        activeDuration: duration,
        ftp: this.ftp,
        originalFtp: this.ftp,
        distance: metres! / 1000,
      }),
      type: ActivityType.Cycling,
      outsideInfo: null,
      weight: this.member.WeightKg,
      updated: '',
      ...fields,
    };
    // The ride's totals are those of the first interval, so the one that spans the workout has to
    // lead the list.
    const { averagePower, normalizedPower, kj, tss } = intervals[0]!;
    // Without power, the stress comes from how hard it felt.
    const activity = averagePower
      ? { ...measured, averagePower, normalizedPower, kj, tss }
      : withEdits(measured, { stressEstimateType: StressEstimateType.Uir, stressEstimateValue: 5 });
    storeRecording(this.owner, activity.id, recording);
    storeMetrics(this.owner, activity);
    return storeRow(activitiesOf(this.owner), activity);
  }
}
