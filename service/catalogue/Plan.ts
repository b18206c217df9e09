// The catalogue of training plans as devices get it.

import type { ProgressionId } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { planById, planCatalogue } from '../../assets/plans/catalogue';
import type { CataloguePlan } from '../../assets/plans/CataloguePlan';
import { found } from '../server/Resource';
import { fixedRows, type Rows } from '../synchronisation/rows';
import { type ChosenRide, tssOf, tssOfSession, workoutsOfPlan } from './planWorkouts';
import { PACKAGED } from './workouts';

/** A plan with its workouts. `week` is the `sortOrder` of one of its weeks, and `dayOfWeek` is 0 on Monday. */
export type Plan = ReturnType<typeof toPlan>;

const asHtml = (text: string) => `<p>${text}</p>`;

function toPlan(plan: CataloguePlan, weeksOfRides: readonly ChosenRide[][]) {
  const rides = weeksOfRides.flat();
  const sessions = plan.weeks.flatMap((week) => week.sessions);
  const seconds = [...rides.map(({ workout }) => workout), ...sessions].map(({ duration }) => duration);
  return {
    id: plan.id,
    updated: PACKAGED,
    name: plan.name,
    shortName: plan.shortName,
    description: asHtml(plan.description),
    color: null,
    sortOrder: plan.sortOrder,
    planCategoryId: plan.categoryId,
    isTriathlonPlan: plan.isTriathlon,
    mastersEquivalentId: plan.mastersEquivalentId,
    totalTss: tssOf(rides) + sumBy(sessions, tssOfSession),
    /** In milliseconds. */
    totalDuration: 1000 * sumBy(seconds, (each) => each),
    weeks: plan.weeks.map(({ id, name, tips }, position) => ({
      planWeekId: id,
      name,
      description: null,
      tips,
      sortOrder: position + 1,
    })),
    workouts: weeksOfRides.flatMap((week, position) =>
      week.map(({ day, workout: { id, updated, clientSupportLevel } }) => ({
        id,
        week: position + 1,
        dayOfWeek: day,
        updated,
        clientSupportLevel,
      })),
    ),
    planActivities: plan.weeks.flatMap(({ id, sessions }, position) =>
      sessions.map(({ day, ...session }, index) => ({
        ...session,
        planItemId: 100 * id + index,
        week: position + 1,
        dayOfWeek: day,
      })),
    ),
  };
}

let stock: Rows<Plan> | undefined;

/** Every plan as the catalogue shows it, with workouts for the level that it is made for. */
export const stockPlans = () =>
  (stock ??= fixedRows(planCatalogue.plans.map((plan) => toPlan(plan, workoutsOfPlan(plan)))));

/**
 * A plan with workouts at the levels of a rider. Its totals stay those of the catalogue: riders choose a plan by the hours
 * and the stress on its card, and must find the same in its details.
 */
export function adaptedPlan(planId: number, levelIn: (zone: ProgressionId) => number): Plan {
  const plan = found(planById(planId), 'plan');
  const adapted = toPlan(plan, workoutsOfPlan(plan, levelIn));
  const { totalTss, totalDuration } = stockPlans().get(planId)!;
  return { ...adapted, totalTss, totalDuration };
}

export const toPlanModel = ({ updated, ...plan }: Plan) => ({ ...plan, lastUpdate: updated });
