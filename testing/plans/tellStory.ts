import { CustomPlanDiscipline as Discipline } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import { addDays } from '@service/calendar/days';
import { plannedActivitiesOf } from '@service/calendar/PlannedActivity';
import { customPlansOf } from '@service/plans/CustomPlan';
import { dayRulesOf } from '@service/plans/dayRules';
import { activitiesOfPlan } from '@service/plans/planRows';
import { Chance } from '@service/sample/Chance';
import { DAY } from '@service/server/input';
import { type RunningService, startService } from '@service/startService';
import { vi } from 'vitest';
import { plannedRider } from '../plannedRider';
import { robin } from '../service';
import { Choices, today, type View } from './Choices';
import { possibleEdits } from './possibleEdits';

const FIRST_DAY = '2027-01-04T00:00:00.000Z';
const EDITS = 20;

/** Lets a rider edit a plan and its calendar until what was chosen before is lost. The seed decides what happens. */
export async function tellStory(seed: number): Promise<{ steps: string[]; faults: string[] }> {
  vi.setSystemTime(FIRST_DAY);
  const service = await startService({ riderZone: 'UTC' });
  const { send } = plannedRider(service);
  const chance = new Chance(Math.imul(seed, 0x9e3779b1));
  const choices = new Choices();
  const steps: string[] = [];
  try {
    const discipline = chance.pick([Discipline.RollingRoadRace, Discipline.OlympicTriathlon]);
    const input = {
      startDate: FIRST_DAY,
      noGoalEvents: { end: addDays(FIRST_DAY, 7 * 7) },
      discipline,
      useOpeners: true,
    };
    await send('POST', 'v2/blueprint/custom-plan/', { customPlanId: chance.id(), input });
    let view = look(service);
    while (steps.length < EDITS) {
      vi.setSystemTime(Date.now() + chance.pick([0, 0, 0, DAY]));
      const { step, requests, laysOut, block } = chance.pick(possibleEdits(view, chance));
      steps.push(`${today().slice(0, 10)} ${step}`);
      for (const [method, path, body = {}] of requests) {
        vi.setSystemTime(Date.now() + 1000);
        await send(method, path, body);
      }
      const before = view;
      view = look(service);
      if (!laysOut) choices.learn(before, view);
      if (block) choices.reset(view, block);
      const faults = laysOut ? choices.findFaults(before, view) : [];
      if (faults.length > 0) return { steps, faults };
    }
    return { steps, faults: [] };
  } catch (failure) {
    return { steps, faults: [String(failure)] };
  } finally {
    await service.stop();
  }
}

function look({ data }: RunningService): View {
  const owner = { data, memberId: robin.member.Id };
  const plan = customPlansOf(owner).all()[0]!;
  const { planned, dropped } = activitiesOfPlan(plan);
  return {
    plan,
    sessions: [
      ...planned.map((session) => ({ ...session, isDropped: false })),
      ...dropped.map((session) => ({ ...session, isDropped: true })),
    ],
    calendar: mapify(plannedActivitiesOf(owner).all(), ({ id }) => id),
    countReasons: dayRulesOf(plan.input).countReasons,
  };
}
