/*
 * Drives the plan wizard's view model from an empty form to a saved plan. makePlan fills the form
 * from the goal and the rider's chance, submits it, and then lets either beginHard or arrangeWeek
 * change the draft, depending on the goal and on what the wizard allows. All of them work on the
 * one wizard, whose `plan` is the draft that is reviewed and saved at the end. What goes wrong is
 * told to the rider as a complaint, not thrown.
 */
import { ModalService } from '@app/components/modal/ModalService';
import { durationOf } from '@app/core/dates/DateTime';
import {
  ActivityType,
  CustomPlanDiscipline as Discipline,
  CustomPlanVolume as Volume,
  FtpEvaluationMode,
  OpenType,
  RacePriority,
} from '@app/core/enumerations';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import type { SchedulingActivity, WeekdayKey } from '@app/domain/plans/custom/SchedulingBlock';
import { convertFetchedPlanToSchedulingBlocks } from '@app/domain/plans/custom/weeklyTemplates';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { PlanExperienceLevel } from '@app/views/plans/wizard/BlueprintForm';
import { BlueprintViewModel } from '@app/views/plans/wizard/BlueprintViewModel';
import { EVENTS_STEP_INDEX, START_DATE_STEP_INDEX } from '@app/views/plans/wizard/WizardSteps';
import type { Rider } from './Rider';

/**
 * makePlan compares these texts literally, so a new wording has to be changed there too. The last
 * one has no branch of its own and takes the plain path.
 */
export const GOALS = ['a triathlon beside a race', 'a hard beginning', 'to get fitter'] as const;

/** Builds a plan of about half a year with the wizard, beginning today. */
export async function makePlan(rider: Rider, goal: (typeof GOALS)[number]): Promise<void> {
  const { app, chance, today } = rider;
  const wizard = app.container.build(BlueprintViewModel);
  await wizard.init({ startDate: today });
  for (const plan of wizard.form.values.existingPlans) await wizard.deleteExistingPlan(plan);
  // A hard beginning must not start at High: beginHard raises the first block to High and later
  // looks for exactly that, which would prove nothing if the whole plan had it already.
  const volume = goal === 'a triathlon beside a race' ? Volume.High : chance.pick([Volume.Low, Volume.Mid]);
  const experience = chance.pick([PlanExperienceLevel.Low, PlanExperienceLevel.Mid, PlanExperienceLevel.High]);
  const discipline = chance.pick([Discipline.RollingRoadRace, Discipline.Criterium, Discipline.GranFondo]);
  rider.note(`wants ${goal}: ${Volume[volume]}, ${PlanExperienceLevel[experience]}, ${Discipline[discipline]}`);
  wizard.form.updateValues({ name: 'Season', volume, experience, ftpEvaluationMode: FtpEvaluationMode.Automatic });
  wizard.form.setDiscipline(discipline);
  if (goal === 'a triathlon beside a race') {
    wizard.form.setEvent(race(rider, RacePriority.B, 6, discipline));
    wizard.form.setEvent(race(rider, RacePriority.A, 24, Discipline.OlympicTriathlon));
  }
  wizard.steps.startAt(EVENTS_STEP_INDEX);
  await wizard.submitGoal();
  wizard.enterSchedule();
  // It explains how to drag.
  app.container.get(ModalService).close();
  if (!wizard.plan) return rider.complain('The wizard makes no plan');

  const { customizeBlocks } = wizard.form.values;
  // A rider with another goal whose blocks can be edited, and who has customizeBlocks set, matches
  // no branch and keeps the proposed weeks.
  if (goal === 'a hard beginning' && wizard.canEditBlocks) await beginHard(rider, wizard);
  else if (customizeBlocks && !wizard.canEditBlocks) return rider.complain('The wizard shows no week to arrange');
  else if (!customizeBlocks) arrangeWeek(wizard);
  // The plan is read from the wizard only here, because beginHard has it made anew for another
  // start date.
  await wizard.review(wizard.plan.Input);
  await wizard.save();
  // The plan gives a new rider levels.
  await app.sync.syncFull();
}

/** Saturdays are for the road, and Thursdays for the club if the rider may plan open rides. */
function arrangeWeek(wizard: BlueprintViewModel): void {
  // The filter gives a list of its own, so the loop does not depend on the week that it changes. A
  // weekday without cycling stays as it is.
  const change = (weekday: WeekdayKey, props: Partial<SchedulingActivity>) => {
    const rides = wizard.defaultSchedulingBlock.weekdays[weekday].filter(({ type }) => type === ActivityType.Cycling);
    for (const { id: schedulingActivityId } of rides)
      wizard.changeDefaultWeek({ type: 'update-scheduling-activity', weekday, schedulingActivityId, props });
  };
  change('saturday', { isOutside: true });
  if (!wizard.canEditBlocks) change('thursday', { openType: OpenType.GroupRide });
}

/** Wants more in the first block, and only then notices that the plan begins in the wrong week. */
async function beginHard({ app, today, complain }: Rider, wizard: BlueprintViewModel): Promise<void> {
  // A function and not a value, since each goTo submits the goal again and the blocks have to come
  // from the plan of that moment.
  const blocksOf = () => convertFetchedPlanToSchedulingBlocks(wizard.plan!);
  // Walks back one step at a time, so goBack has to lower the index or the loop never ends. Start
  // date and goal are then submitted again in that order.
  const goTo = async (startDate: typeof today) => {
    while (wizard.steps.currentStepIndex > START_DATE_STEP_INDEX) wizard.goBack();
    wizard.form.setStartDate(startDate);
    await wizard.submitStartDate();
    await wizard.submitGoal();
    wizard.form.updateValues({ customizeBlocks: true });
  };
  await goTo(today.clone().add(1, 'week'));
  const changes = { volume: Volume.High };
  const { customPlanId } = wizard;
  const blockStart = blocksOf()[0]!.dates.from;
  const edit = { customPlanId, plan: wizard.plan!, blocks: blocksOf(), changes, blockStart };
  const { plan } = await app.container.get(BlueprintService).previewCustomPlanAndBlockWithChanges(edit);
  // Hands the changed plan to the wizard before the start date moves, as this change is what has
  // to survive the move.
  await wizard.review(plan.Input);
  await goTo(today);
  // Both the block and the name of its first week must show the volume; one without the other
  // counts as lost.
  const isHard = blocksOf()[0]!.volume === Volume.High && wizard.plan!.Weeks[0]!.PlanName.includes('High Volume');
  if (!isHard) complain('The first block has lost its volume with another start date');
}

/**
 * The race falls on the day before a full number of weeks has passed: 6 weeks give 42 - 1 = 41
 * days from today, 24 weeks give 167. Only the triathlon gets stages, one each for swimming,
 * cycling and running.
 */
function race({ today }: Rider, priority: RacePriority, weeks: number, type: Discipline): PlanEvent {
  const legs = [ActivityType.Swimming, ActivityType.Cycling, ActivityType.Running];
  const toStage = (leg: ActivityType) => ({ id: crypto.randomUUID(), type: leg, name: '', tss: 50, description: '' });
  return {
    id: crypto.randomUUID(),
    name: Discipline[type],
    type,
    targetDiscipline: type,
    race: priority,
    date: today.clone().add(weeks, 'weeks').subtract(1, 'day'),
    stages: type === Discipline.OlympicTriathlon ? legs.map(toStage) : [],
    duration: durationOf(3_600_000),
    intensity: 'hard',
  };
}
