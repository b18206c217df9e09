import {
  CyclingRungmarkChangeReasonSimplified as Reason,
  ProgressionId,
  SurveyOptionKind as Answer,
} from '@app/core/enumerations';
import { delay } from '@app/core/tools/timing';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import type { SurveyQuestion } from '@app/domain/surveys/SurveyQuestion';
import { AccountViewModel } from '@app/views/account/AccountViewModel';
import { KestrelWorkflowViewModel } from '@app/views/ftp-detection/KestrelWorkflowViewModel';
import { SurveyFlow, SurveyFlowServices, type SurveyInfo } from '@app/views/post-ride/SurveyFlow';
import type { RideEnding } from '@app/views/workout-player/ending/RideEnding';
import { PlayerVisit } from '@app/views/workout-player/model/PlayerVisit';
import { autorun, when } from 'mobx';
import { setReadings } from '../rides';
import { MINUTE } from '../simulation/World';
import type { TestDevice } from '../testDevice';
import { nameOf, type Rider } from './Rider';

/** The longest workout takes less. */
const PATIENCE = 8 * 60 * MINUTE;
/** A little more than an untrained zone loses at a time. */
const MOST_DECAY = 0.35;

/** Rides the whole workout on the trainer, with this share of the power that it asks for, and answers the survey. */
export async function rideWorkout(rider: Rider, planned: PlannedActivity, strength: number): Promise<void> {
  const { app } = rider;
  const visit = app.container.build(PlayerVisit);
  // Staff can have all seconds before the cool-down written at once. Whoever may not, pedals through them.
  const shouldMockRide = { multiplier: strength };
  await visit.init({ id: planned.workoutId!, plannedActivityId: planned.id, shouldMockRide });
  const { controller, ending } = visit.viewModel!;
  const askedWatts = () => controller.display.targetPowerSameAsRedIve.rightWatts ?? 100;
  const rest = autorun(() => setReadings(app, { instantaneousPower: strength * askedWatts(), cadence: 90 }));
  await when(() => controller.stage === 'WorkoutComplete', { timeout: PATIENCE });
  rest();
  setReadings(app, { instantaneousPower: 0, cadence: 0 });
  await answerSurvey(rider, ending, nameOf(planned));
  visit.dispose();
}

async function answerSurvey(rider: Rider, ending: RideEnding, ride: string): Promise<void> {
  const { surveyViewModel: survey } = ending;
  const isAsked = await when(() => survey.surveySection === 'survey', { timeout: MINUTE }).then(
    () => true,
    () => false,
  );
  if (!isAsked) return rider.complain(`There was no survey after ${ride}`);
  const flow = new SurveyFlow(ending, survey, rider.app.container.build(SurveyFlowServices));
  rider.note(`answers that ${ride} was ${chooseAnswer(rider, survey)}`);
  await flow.submit();
  if (!flow.info) rider.complain(`The survey after ${ride} had no result`);
  else await considerFtp(rider, flow.info);
  flow.close();
  flow.dispose();
}

/** Picks an answer, and a reason where one is asked for. */
export function chooseAnswer({ chance }: Rider, survey: SurveyQuestion): string {
  const pick = () => survey.press(chance.pick(survey.listedOptions));
  pick();
  while (!survey.answer) pick();
  return Answer[survey.answer.kind];
}

/** Accepts or refuses an FTP that is offered after the ride. */
async function considerFtp(rider: Rider, info: SurveyInfo): Promise<void> {
  const found = info.postWorkoutDetectionCheck?.detection;
  if (!found?.detection) return;
  const { container } = rider.app;
  const orchestrator = container.get(KestrelWorkflowOrchestrator);
  orchestrator.initPostWorkoutKestrelWorkflow(found, info.postWorkoutProjectedLevels, () => {});
  const workflow = container.build(KestrelWorkflowViewModel);
  workflow.init(orchestrator.request!);
  if (workflow.step.name === 'detecting') workflow.reveal(found.detection);
  const accepts = rider.chance.pick([true, true, false]);
  rider.note(`${accepts ? 'accepts' : 'refuses'} an FTP of ${found.detection.ftp} W`);
  // The ride itself may have lowered a level, and the phone may not know that yet.
  await rider.app.sync.syncRungmarks();
  const before = { ftp: rider.app.members.loggedInMember.ftp, levels: await levelsOf(rider) };
  if (accepts) {
    rider.reasons.add(Reason.KestrelDetection);
    await workflow.accept(found.detection);
  } else workflow.keep(found.detection);
  if (workflow.step.name === 'failed') rider.complain('The new FTP was not saved');
  workflow.close();
  if (accepts && rider.chance.pick([true, false])) await takeBackFtp(rider, before);
}

/** An hour later, the rider trusts the former FTP more. */
async function takeBackFtp(rider: Rider, before: { ftp: number; levels: ReadonlyMap<number, number> }): Promise<void> {
  rider.note(`goes back to an FTP of ${before.ftp} W`);
  rider.reasons.add(Reason.ManualFtpChange);
  await delay(60 * MINUTE);
  await typeFtp(rider.app, before.ftp);
  await rider.app.sync.syncFull();
  for (const [zone, level] of await levelsOf(rider)) {
    const former = before.levels.get(zone) ?? level;
    if (level < former - MOST_DECAY)
      rider.complain(`${ProgressionId[zone]} has fallen from ${former} to ${level} with an FTP that was taken back`);
  }
}

async function levelsOf({ app }: Rider): Promise<ReadonlyMap<number, number>> {
  const service = app.container.get(CyclingRungmarkService);
  await service.load();
  return new Map(service.entityList.map(({ id, rungmark }) => [id, rungmark]));
}

/** Types the FTP into the account. */
export async function typeFtp({ container }: TestDevice, ftp: number): Promise<void> {
  const account = container.build(AccountViewModel);
  account.form.updateModel('ftp', ftp);
  await account.confirmFtp();
  await delay(MINUTE);
  account.dispose();
}
