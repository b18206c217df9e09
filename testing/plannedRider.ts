import { CustomPlanDiscipline, ProgressionId, type SurveyOptionKind as Answer } from '@app/core/enumerations';
import type { ProjectedLevel } from '@app/core/training/ftpDetection';
import { addDays, mondayOf } from '@service/calendar/days';
import { surveyOptions } from '@service/catalogue/surveyOptions';
import { workoutCatalogue } from '@service/catalogue/workouts';
import type { RunningService } from '@service/startService';
import { plannedActivitiesOf } from '@service/tables/PlannedActivity';
import { robin, sentRide, tokenOf } from './service';

interface Stub {
  readonly id: number;
  readonly children: readonly Stub[];
  readonly projections: readonly ProjectedLevel[];
}

/** What is ridden against a target of 200 W. */
export const WATTS = { passes: 200, fails: 150 };

/** A sample rider who follows a plan, acting on the web service from another device. */
export function plannedRider(service: RunningService, { member, password } = robin) {
  async function send(method: string, path: string, body?: object) {
    const headers = { Authorization: `Basic ${tokenOf(member.Username, password)}` };
    const response = await fetch(service.apiAddress + path, { method, headers, body: JSON.stringify(body) });
    if (!response.ok) throw new Error(`${method} ${path} answered ${response.status}`);
    return response.status === 204 ? undefined : JSON.parse(await response.text());
  }

  /** The planned activities in the order of their days, with the zone and the level of their workouts. */
  const calendar = () =>
    plannedActivitiesOf({ data: service.data, memberId: member.Id })
      .all()
      .toSorted((a, b) => a.date.localeCompare(b.date))
      .map((activity) => {
        const workout = workoutCatalogue().workouts.get(activity.workoutId ?? 0);
        return { ...activity, zone: workout?.progressionId, level: workout?.rungmark ?? 0 };
      });
  const firstHardWorkout = () => calendar().find(({ zone }) => zone && zone !== ProgressionId.Endurance)!;

  /** Gives the levels to which the answer leads. `updated` is when it was chosen, by default now. */
  async function answerSurvey(id: string, answer: Answer, updated?: string): Promise<readonly ProjectedLevel[]> {
    const stubs: Stub[] = await send('GET', `v1/surveyresponses/options/${id}`);
    const optionOf = (stub: Stub) => surveyOptions.get(stub.id)!;
    const stub = stubs.flatMap((each) => [each, ...each.children]).find((each) => optionOf(each).kind === answer)!;
    const { id: surveyOptionId, type } = optionOf(stub);
    const created = new Date().toISOString();
    await send('PUT', 'v1/surveyresponses', { id, created, updated, surveyOptionId, type });
    return stub.projections;
  }

  return {
    send,
    calendar,
    answerSurvey,
    firstHardWorkout,
    /** Saves a plan of about twelve weeks that begins on Monday, so that its workouts are the same on any date. */
    async savePlan(fields: object = {}): Promise<void> {
      const startDate = mondayOf(addDays(new Date().toISOString(), 6));
      const noGoalEvents = { end: addDays(startDate, 7 * 11) };
      const input = {
        name: 'Spring',
        startDate,
        noGoalEvents,
        discipline: CustomPlanDiscipline.RollingRoadRace,
        ...fields,
      };
      await send('POST', 'v2/blueprint/custom-plan/', { input });
    },
    /** Uploads a ride that starts now, by default of the plan's first hard workout. */
    async ride(watts: number, answer?: Answer, fields: object = {}): Promise<void> {
      const [Id, DateTime] = [crypto.randomUUID(), new Date().toISOString()];
      const ride = { Id, DateTime, MemberId: member.Id, WorkoutId: firstHardWorkout().workoutId, ...fields };
      await send('PUT', 'v4/workoutrecords', sentRide(ride, { watts }));
      if (answer) await answerSurvey(Id, answer);
    },
  };
}
