/*
 * Plays a rider's season on two simulated devices and collects a diary and complaints. The rider
 * acts on the phone alone: each day has a calendar reading, perhaps a surprise, and training. Then
 * the inspection runs, both devices rest, and their contents are compared. All steps share one
 * `Rider`, whose `reasons`, `adapted` and `complaints` carry the day's events to the checks. The
 * season ends early once there is a complaint, and an empty list means that it went well.
 */
import { ModalService } from '@app/components/modal/ModalService';
import { CyclingRungmarkChangeReasonSimplified as Reason } from '@app/core/enumerations';
import { delay } from '@app/core/tools/timing';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import {
  AdaptationCheckNotification,
  PlanAdaptationViewModel,
} from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { Chance } from '@service/sample/Chance';
import { sampleRiders } from '@service/sample/sampleRiders';
import { inWorld } from '../simulation/inWorld';
import { SimulatedDevice } from '../simulation/SimulatedDevice';
import { MINUTE } from '../simulation/World';
import { differences } from './contents';
import { Inspection } from './inspection';
import { reschedule, tickOff } from './planned';
import { GOALS, makePlan } from './planning';
import { nameOf, Rider } from './Rider';
import { surprises } from './surprises';
import { rideWorkout } from './training';
import '@app/domain/ftp-detection/KestrelService';

const DAY = 24 * 60 * MINUTE;

export interface Season {
  readonly diary: readonly string[];
  readonly complaints: readonly string[];
}

/** Lives so many weeks with a plan, against the real web service. The seed decides who rides and what happens. */
export function liveSeason(seed: number, weeks: number): Promise<Season> {
  // The rider's choices and the world draw from separate sequences, both fixed by the seed. An
  // additional choice by the rider therefore does not shift what the world draws.
  const chance = new Chance(Math.imul(seed, 0x9e3779b1));
  return inWorld(new Chance(seed), undefined, async (world, service) => {
    const phone = await SimulatedDevice.buy('phone', world, service);
    // Seed 1 takes the first rider, and seeds beyond the end of the list start over. The goals
    // below are chosen in the same way.
    await phone.signIn(sampleRiders[(seed - 1) % sampleRiders.length]!);
    await world.pass(5 * MINUTE);
    // The tablet starts from what the phone's disk exports after signing in, not from an empty
    // disk.
    const tablet = await SimulatedDevice.buy('tablet', world, service, await phone.disk.handle.export());
    await tablet.signIn(phone.rider);
    const diary: string[] = [phone.rider.member.Username];
    // Uses the world's clock, in UTC and cut to the minute: "2024-03-05T17:00:00.000Z" becomes
    // "2024-03-05T17:00".
    const note = (text: string) => void diary.push(`${new Date(world.now).toISOString().slice(0, 16)} ${text}`);
    const rider = (await phone.use((app) => Rider.takeUp(app, chance, note)))!;
    const inspection = new Inspection(rider);
    try {
      await phone.use(() => makePlan(rider, GOALS[(seed - 1) % GOALS.length]!), DAY);
      // Complaints are looked at between days only, so a day that has gone wrong is still
      // finished, inspected and compared.
      for (let day = 0; day < 7 * weeks && rider.complaints.length === 0; day++) {
        await phone.use(() => liveDay(rider), 2 * DAY);
        await phone.use(() => inspection.run());
        // The first to synchronise has the levels decay, so the phone comes last.
        for (const device of [tablet, phone]) await device.rest(25 * MINUTE);
        await world.pass(5 * MINUTE);
        // Compares only after both devices have rested and five more minutes have gone by.
        // Earlier, one could still lack what the other has just stored.
        rider.complaints.push(...(await differences(phone.app, tablet.app)));
      }
    } catch (failure) {
      // A thrown failure becomes a complaint, so the diary is kept and the devices and the service
      // are still shut down below.
      rider.complain(`This cannot go on: ${failure instanceof Error ? failure.stack : String(failure)}`);
    }
    for (const device of [phone, tablet]) device.end();
    await service.stop();
    return { diary, complaints: [...rider.complaints, ...world.faults] };
  });
}

/**
 * The hours must rise within a day. `waitUntil` goes on to the next day when the hour has passed,
 * which is how 7 o'clock after an evening means the next morning.
 */
async function liveDay(rider: Rider): Promise<void> {
  await rider.waitUntil(7);
  await readCalendar(rider);
  await meetSurprise(rider);
  await rider.waitUntil(17);
  // `due` is read after the morning's surprise and so reflects what that did to the calendar. An
  // illness that began today cancels the training.
  for (const planned of rider.due) if (!rider.isIll) await train(rider, planned);
  await readCalendar(rider);
  await rider.waitUntil(22);
}

async function train(rider: Rider, planned: PlannedActivity): Promise<void> {
  const { chance, note, today } = rider;
  const workout = await planned.loadWorkout();
  // Four of six choices ride, one skips and one moves. Without a workout the last becomes a skip
  // as well, making two of six.
  const choice = chance.pick(['rides', 'rides', 'rides', 'rides', 'skips', workout ? 'moves' : 'skips'] as const);
  note(`${choice} ${nameOf(planned)}`);
  if (choice === 'skips') return;
  if (choice === 'moves') return reschedule(rider, planned, { date: today.clone().add(1, 'day') });
  // Noted only for training that is done, since skipping and moving have returned by now. Without
  // it, the evening's check would complain about a level that moved because of the ride.
  rider.reasons.add(Reason.WorkoutOutcome);
  if (!workout || workout.isOutside || planned.isOpenRide) await tickOff(rider, planned);
  else await rideWorkout(rider, planned, chance.pick([1, 1, 1, 0.9, 0.75]));
}

/**
 * Opens the calendar and answers a pending adaptation: on average two of four are accepted, one is
 * refused and one is left for a later reading.
 */
async function readCalendar(rider: Rider): Promise<void> {
  const { container } = rider.app;
  const adaptation = container.get(PlanAdaptationViewModel);
  await rider.screen.viewModel.init();
  // Nobody decides at once.
  await delay(MINUTE);
  const { isOpen, props } = container.get(ModalService);
  if (isOpen) rider.complain(`The application asks about something: ${Object.values(props)[0]}`);
  if (adaptation.status !== AdaptationCheckNotification.AdaptationsPending) return;
  const decision = rider.chance.pick(['accepts', 'accepts', 'refuses', 'puts off'] as const);
  rider.note(`${decision} an adapted plan`);
  if (decision === 'puts off') return;
  if (decision === 'refuses') return adaptation.dismissAdaptation();
  // Taken before accepting, because afterwards the old workouts can no longer be read from
  // `planned`.
  const before = new Map(rider.planned.map(({ id, workoutId }) => [id, workoutId]));
  if (!(await adaptation.acceptAdaptation())) rider.complain('The plan was not adapted');
  // Records activities whose workout has changed, and also new ones, for which the earlier map
  // gives undefined.
  for (const { id, workoutId } of rider.planned) if (before.get(id) !== workoutId) rider.adapted.set(id, workoutId);
}

/** The surprises take turns, so that a few weeks hold them all. */
async function meetSurprise(rider: Rider): Promise<void> {
  if (rider.isIll || rider.chance.pick([true, false])) return;
  const turns = Object.entries(surprises);
  // The counter rises only when a surprise is met, so quiet days and days of illness do not use up
  // a turn.
  const [name, meet] = turns[rider.surprisesMet++ % turns.length]!;
  rider.note(name);
  await meet(rider);
}
