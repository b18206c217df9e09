import { AnnotationTypes, CustomPlanExperienceLevel, SurveyOptionKind as Answer } from '@app/core/enumerations';
import { PostWorkoutFtpDetectionAvailableReason as Reason, type ProjectedLevel } from '@app/core/training/ftpDetection';
import { calculateTss } from '@app/core/training/trainingStress';
import { addDays } from '@service/calendar/days';
import { targetsOfWorkout, workoutCatalogue } from '@service/catalogue/workouts';
import type { RunningService } from '@service/startService';
import { vi } from 'vitest';
import { intensityFactorOf } from '../assets/workouts/rateCourse';
import { ride } from './legs';
import { plannedRider } from './plannedRider';
import { robin, sentRide } from './service';

const HOUR = 3_600_000;
const FIRST_DAY = '2027-01-04T00:00:00.000Z';

/** The result of a planned workout. */
export interface Ridden {
  readonly date: string;
  readonly workoutId: number;
  /** The FTP for which it was ridden. */
  readonly ftp: number;
  readonly answer: Answer;
}

interface Season {
  readonly weeks: number;
  /** The FTP in the account when the season begins. */
  readonly ftp: number;
  /** The rider's true FTP this many days after the beginning. */
  readonly trueFtpOn: (day: number) => number;
  /** The rider's wishes for the plan. */
  readonly plan?: object;
}

/**
 * A rider who rides what the plan says, answers the survey honestly, and accepts whatever the web service offers. The
 * season begins on a Monday.
 */
export async function simulatedRider(service: RunningService, { weeks, ftp, trueFtpOn, plan }: Season) {
  const rider = plannedRider(service);
  const { send, answerSurvey } = rider;
  const presentFtp = () => service.accounts.members.get(robin.member.Id)!.Ftp;
  const setFtp = (Ftp: number) => send('PUT', 'v4/members', { Ftp, FtpUpdated: new Date().toISOString() });

  vi.setSystemTime(Date.parse(FIRST_DAY) + 8 * HOUR);
  await setFtp(ftp);
  const noGoalEvents = { end: addDays(FIRST_DAY, 7 * (weeks - 1)) };
  await rider.savePlan({ experienceLevel: CustomPlanExperienceLevel.Mid, noGoalEvents, ...plan });

  async function upload(workoutId: number, trueFtp: number) {
    const workout = workoutCatalogue().workouts.get(workoutId)!;
    const [id, start, Ftp] = [crypto.randomUUID(), Date.now(), presentFtp()];
    const toWatts = (percent: number) => (percent * Ftp) / 100;
    const { watts, answer } = ride(trueFtp, targetsOfWorkout(workout).map(toWatts));
    const intensity = intensityFactorOf(watts.map((each) => (100 * each) / Ftp));
    const Duration = `00:${new Date(1000 * watts.length).toISOString().slice(11, 23)}`;
    const course = workout.coursePoints.split(';').map((point) => point.split(',').map(Number));
    const Package = {
      WorkoutFilePoints: course.map(([T, percent]) => ({ T, V: Math.round(toWatts(percent!)) })),
      DataList: watts.map((Watts, second) => ({ _ticks: second + 1, Watts })),
    };
    const effort = { NormalizedPower: Ftp * intensity, Tss: calculateTss(intensity, watts.length) };
    const fields = { Id: id, DateTime: new Date(start).toISOString(), WorkoutId: workoutId, Ftp, OriginalFtp: Ftp };
    vi.setSystemTime(start + 1000 * watts.length);
    await send(
      'PUT',
      'v4/workoutrecords',
      sentRide({ ...fields, ...effort, Duration, ActiveDuration: Duration, Package }),
    );
    return { id, answer };
  }

  /** Accepts a new FTP that is offered after the ride, or else one that the account offers. */
  async function detectFtp(
    id: string,
    workoutId: number,
    answer: Answer,
    levels: readonly ProjectedLevel[],
  ): Promise<void> {
    const [verdict] = await send('GET', `v1/classifications?ids=${id}`);
    const { detection: found } = await send('POST', 'v1/kestrel/post-workout-detection', {
      workoutId,
      projectedRungmarks: levels,
      workoutOutcomeModel: { classificationType: verdict.Type, isCutShort: verdict.IsCutShort, surveyResponse: answer },
    });
    const isOffered = found && found.reason !== Reason.SpecialtyPhaseItWasTime;
    const { detection } = isOffered ? found : await send('GET', 'v1/kestrel/detection');
    if (!detection) return;
    await send('POST', 'v1/kestrel/answer', { accepted: true });
    if (detection.ftp !== presentFtp()) await setFtp(detection.ftp);
  }

  async function adaptPlan(): Promise<void> {
    const { AdaptationType, CustomPlanId } = await send('GET', 'v1/customplans/adapt/status');
    if (!AdaptationType) return;
    vi.setSystemTime(Date.now() + 60_000);
    await send('PUT', `v1/customplans/${CustomPlanId}/adapt`, {});
  }

  let day = 0;
  return {
    ...rider,
    ftp: presentFtp,
    /** Enters an illness that begins today, and accepts the change of plan that follows from it. */
    async fallIll(days: number): Promise<void> {
      const date = addDays(FIRST_DAY, day);
      const illness = { id: 'illness', created: date, date, duration: `${days}.00:00:00` };
      await send('PUT', 'v4/annotations', { ...illness, typeId: AnnotationTypes.Sickness });
      await adaptPlan();
    },
    /** Rides the planned workouts of so many days. With `told`, the rider gives that answer to every survey. */
    async train(days: number, told?: Answer): Promise<Ridden[]> {
      const ridden: Ridden[] = [];
      for (const end = day + days; day < end; day++) {
        const date = addDays(FIRST_DAY, day);
        for (const { workoutId } of rider.calendar().filter((planned) => planned.date === date && planned.workoutId)) {
          vi.setSystemTime(Date.parse(date) + 17 * HOUR);
          const before = presentFtp();
          const { id, answer: felt } = await upload(workoutId!, trueFtpOn(day));
          const answer = told ?? felt;
          await detectFtp(id, workoutId!, answer, await answerSurvey(id, answer));
          await adaptPlan();
          ridden.push({ date, workoutId: workoutId!, ftp: before, answer });
        }
      }
      vi.setSystemTime(Date.parse(addDays(FIRST_DAY, day)) + 8 * HOUR);
      return ridden;
    },
  };
}
