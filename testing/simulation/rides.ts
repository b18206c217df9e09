/*
 * Steps in which a rider rides, resumes, edits, matches or deletes rides through the application's
 * own player and services. Riding goes through rideOn, which opens the player, pedals to a chosen
 * second and ends the ride as asked. Steps that alter something give hand.change the fields that
 * look() should show afterwards, where undefined means that the thing is gone. An action that
 * returns false has left everything as it was. A step returns null if the device has nothing that
 * suits it.
 */
import { utcNow } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { RideMatchingService } from '@app/domain/scheduling/RideMatchingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { initControllerFactory } from '@app/player/controllerFactory';
import { isWorkoutArgs, type RideArgs, type WorkoutArgs } from '@app/player/rideArguments';
import { RideEditor } from '@app/views/activities/ride/edit/RideEditor';
import { getInitialFormValues, type RideFormValues } from '@app/views/activities/ride/edit/rideFormValues';
import { when } from 'mobx';
import { onScreen } from '../onScreen';
import { setReadings } from '../rides';
import { recordPrompts, type ScriptedPrompts } from '../scriptedPrompts';
import type { TestDevice } from '../testDevice';
import type { Hand, Step } from './Hand';
import { entryName, rideName, WORKOUTS } from './look';

const SECOND = 1000;
/** All workouts here are longer, except that of the ride with which the riders begin. */
const WORKOUT_SECONDS = 600;

const ridesOf = ({ app }: Hand) =>
  app.container.get(WorkoutRecordService).entityList.filter(({ isDeleted }) => !isDeleted);

const plannedOf = ({ app }: Hand) => app.container.get(IPlannedActivityServiceType).entityList;

/** A ride that the device shows, if it shows any. */
export const anyRide = (hand: Hand): WorkoutRecord | null =>
  ridesOf(hand).length > 0 ? hand.chance.pick(ridesOf(hand)) : null;

/** A ride that the rider has saved before the end of its workout. One that has broken off is discarded altogether. */
function savedPart(hand: Hand): WorkoutRecord | null {
  const unsaved = hand.app.settings.value(MemberSettingKey.UnsavedRideId);
  const rides = ridesOf(hand).filter(({ id }) => id !== unsaved && !isOver(hand, id));
  return rides.length > 0 ? hand.chance.pick(rides) : null;
}

/**
 * Uses the view from before the step. A length "with gaps" is not a number, so such a ride never
 * counts as over.
 */
const isOver = ({ shown }: Hand, id: string) => Number(shown.get(`${rideName(id)}: seconds`)) >= WORKOUT_SECONDS;

const anyWorkout = ({ app, chance }: Hand): WorkoutArgs => ({
  workoutId: chance.pick(WORKOUTS),
  basedOnFtp: app.members.loggedInMember.ftp,
});

async function openRide(app: TestDevice, args: RideArgs) {
  // Recording starts before the player exists, so that no prompt of the player can come too early
  // for it.
  const prompts = recordPrompts(app.container);
  return { ride: await initControllerFactory(app.container)(args), prompts };
}

async function pedal(app: TestDevice, ride: WorkoutPlayerController, lastSecond: number): Promise<void> {
  setReadings(app, { instantaneousPower: 180, cadence: 90 });
  // Waits for exactly this second, so it must be a whole number that the ride has not yet passed;
  // otherwise the wait would not end.
  await when(() => ride.lastPlayedTick === lastSecond);
  setReadings(app, { instantaneousPower: 0, cadence: 0 });
}

type Ending = 'is saved' | 'is discarded' | 'dies with the device';

/** Rides for a minute or two. */
async function rideOn(hand: Hand, args: RideArgs, ending: Ending, planned?: PlannedActivity): Promise<string> {
  // The ride is opened ahead of hand.change, because the expected values need its id and the
  // second at which it resumes.
  const opened = await hand.device.use((app) => openRide(app, args));
  if (!opened) return 'the ride did not open';
  const { ride, prompts } = opened;
  const name = rideName(ride.rideGuid!);
  const today = dayIdOf(toStoredDay(utcNow()));
  // A new ride with a draw of 37.6 ends at second 57. Resumed there with a draw of 10.2, it ends
  // at 57 + 20 + 10 = 87.
  const lastSecond = (ride.tickToDisplay || 0) + 20 + Math.floor(hand.chance.between(0, 80));
  // An entry planned for a later day moves to the day on which it is ridden.
  const moved = planned && {
    [`${entryName(planned)}: ride`]: name,
    [`${entryName(planned)}: day`]: today,
  };
  // A resumed ride keeps the day on which it began, so a day is expected only for a new one.
  const begun = isWorkoutArgs(args) && { [`${name}: day`]: today };
  const values = { [name]: 'there', [`${name}: seconds`]: String(lastSecond), ...begun, ...moved };
  const result = await hand.change(
    values,
    async (app) => {
      await pedal(app, ride, lastSecond);
      // The ride is left open, yet its seconds count as told: they must survive the end of the
      // device.
      if (ending === 'dies with the device') return true;
      await end(ride, prompts, ending);
      // All is as it was before a ride that is discarded.
      return ending === 'is saved';
    },
    300 * SECOND,
  );
  return `${result}, ${ending}`;
}

async function end(ride: WorkoutPlayerController, prompts: ScriptedPrompts, ending: Ending): Promise<void> {
  // The click has to come first, as it brings up the prompts that are answered below. Discarding
  // takes two answers, the second to confirm the first.
  ride.ending.onEndWorkoutClick({ navigateAway() {} });
  if (ending === 'is saved') {
    prompts.press('Save & Close');
    // Saving goes on after the prompt is answered, so the player must not be disposed of before
    // this.
    await when(() => ride.isProcessingComplete || ride.stage === null);
  } else {
    prompts.press('Discard & Close');
    prompts.press('Discard');
  }
  ride.dispose();
}

/**
 * The first value among the changes is also the expected one, so a change should hold a single
 * value that look() shows in the same form. For step 7, the notes become "Notes 7" and the FTP
 * "157".
 */
function editRide(
  change: (hand: Hand, values: RideFormValues) => [field: string, changes: Partial<RideFormValues>],
): Step {
  return async (hand) => {
    const ride = anyRide(hand);
    if (!ride) return null;
    const before = onScreen(() => getInitialFormValues(ride));
    const [field, changes] = change(hand, before);
    return hand.change({ [`${rideName(ride.id)}: ${field}`]: String(Object.values(changes)[0]) }, ({ container }) =>
      container.get(RideEditor).submit(ride, { ...before, ...changes }, [before]),
    );
  };
}

export const rides: Readonly<Record<string, Step>> = {
  'rides a workout': (hand) => rideOn(hand, anyWorkout(hand), 'is saved'),

  async 'rides a planned workout'(hand) {
    const today = toStoredDay(utcNow());
    const planned = plannedOf(hand).filter(({ workoutId, workoutRecordId, isManualComplete, date }) => {
      // Today is 0 and is included, as is the sixth day from now; yesterday and the seventh day
      // are not.
      const days = toStoredDay(date).diff(today, 'days');
      return workoutId && !workoutRecordId && !isManualComplete && days >= 0 && days <= 6;
    });
    if (planned.length === 0) return null;
    const entry = hand.chance.pick(planned);
    // The entry's workout replaces the random one, while the rider's present FTP is kept.
    const args = { ...anyWorkout(hand), workoutId: entry.workoutId!, plannedActivityIdToAssociate: entry.id };
    return rideOn(hand, args, 'is saved', entry);
  },

  async 'resumes a ride'(hand) {
    const ride = anyRide(hand);
    // Unlike the two steps below, this one may also take up a ride that has broken off, since it
    // ends by saving.
    return ride && !isOver(hand, ride.id) ? rideOn(hand, { workoutRecordId: ride.id }, 'is saved') : null;
  },

  async 'resumes a ride in vain'(hand) {
    const ride = savedPart(hand);
    return ride && rideOn(hand, { workoutRecordId: ride.id }, 'is discarded');
  },

  async 'resumes a ride and leaves it'(hand) {
    const ride = savedPart(hand);
    if (!ride) return null;
    const ending = hand.chance.pick(['is saved', 'is discarded'] as const);
    // Nobody pedals here, so either ending should leave the ride as it was, and no change is told.
    await hand.device.use(async (app) => {
      const opened = await openRide(app, { workoutRecordId: ride.id });
      await end(opened.ride, opened.prompts, ending);
    });
    return `${rideName(ride.id)} ${ending}`;
  },

  async 'dies during a ride'(hand) {
    const result = await rideOn(hand, anyWorkout(hand), 'dies with the device');
    // Ends the device while the ride is still open, and starts it again so that later steps can
    // find the ride.
    hand.device.end();
    await hand.device.start();
    return result;
  },

  'edits the notes of a ride': editRide(({ number }) => ['notes', { notes: `Notes ${number}` }]),
  'edits the FTP of a ride': editRide(({ number }) => ['FTP', { ftp: 150 + number }]),
  'counts a ride for TSS or not': editRide((_, { useInTssScore }) => [
    'counts for TSS',
    { useInTssScore: !useInTssScore },
  ]),

  async 'matches a ride'(hand) {
    const ride = anyRide(hand);
    const day = ride && dayIdOf(toStoredDay(ride.renderDate));
    const sameDay = plannedOf(hand).filter(({ date, workoutRecordId }) => dayIdOf(date) === day && !workoutRecordId);
    if (!ride || sameDay.length === 0) return null;
    const [entry, matched] = [hand.chance.pick(sameDay), ride.matchedActivity];
    // The ride can belong to one entry at a time, so the entry that had it before should lose it.
    const freed = matched && { [`${entryName(matched)}: ride`]: '' };
    // An entry with a ride is no longer marked as done by hand.
    const taken = { [`${entryName(entry)}: ride`]: rideName(ride.id), [`${entryName(entry)}: is done`]: 'false' };
    return hand.change({ ...freed, ...taken }, async ({ container, online }) => {
      // Matching is left out without a network, and false keeps the expected values from counting.
      if (!online.isOnline) return false;
      await container.get(RideMatchingService).updateActivityMatch(entry, ride.id, { appliesLevels: true });
      return true;
    });
  },

  async 're-syncs a ride'(hand) {
    const ride = anyRide(hand);
    if (!ride) return null;
    // A failed attempt is a result like any other and must not stop the simulation.
    const isDone = await hand.device.use(({ sync }) => sync.resyncRide(ride.id, 2 * SECOND).catch(() => false));
    return `${rideName(ride.id)}: ${isDone}`;
  },

  async 'deletes a ride'(hand) {
    const ride = anyRide(hand);
    if (!ride) return null;
    const entry = ride.matchedActivity && entryName(ride.matchedActivity);
    // The entry is to be ridden again, also if another device had ticked it off.
    const freed = entry ? { [`${entry}: ride`]: '', [`${entry}: is done`]: 'false' } : {};
    return hand.change({ ...freed, [rideName(ride.id)]: undefined }, async ({ container }) => {
      const { matchedActivity } = ride;
      // The entry is released before the ride is deleted, so that it does not keep pointing to a
      // ride that is gone.
      if (matchedActivity) await container.get(RideMatchingService).removeRideAssociationByActivity(matchedActivity);
      // A refusal comes back as a value, so it is turned into an error; otherwise the deletion
      // would count as done.
      if (!(await container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(ride.id)))
        throw new Error('Not deleted');
    });
  },
};
