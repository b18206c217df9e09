import { utcNow } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { WorkoutRecordDetailsService } from '@app/domain/rides/WorkoutRecordDetailsService';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { RideMatchingService } from '@app/domain/scheduling/RideMatchingService';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { initControllerFactory } from '@app/player/controllerFactory';
import type { RideArgs } from '@app/player/rideArguments';
import { RideEditor } from '@app/views/activities/ride/edit/RideEditor';
import { getInitialFormValues, type RideFormValues } from '@app/views/activities/ride/edit/rideFormValues';
import { when } from 'mobx';
import { setReadings } from '../rides';
import { recordPrompts } from '../scriptedPrompts';
import type { TestDevice } from '../testDevice';
import type { Hand, Step } from './Hand';
import { entryName, rideName, WORKOUTS } from './look';

const SECOND = 1000;

const ridesOf = ({ app }: Hand) =>
  app.container.get(WorkoutRecordService).entityList.filter(({ isDeleted }) => !isDeleted);

const plannedOf = ({ app }: Hand) => app.container.get(IPlannedActivityServiceType).entityList;

/** A ride that the device shows, if it shows any. */
const anyRide = (hand: Hand): WorkoutRecord | null =>
  ridesOf(hand).length > 0 ? hand.chance.pick(ridesOf(hand)) : null;

async function openRide(app: TestDevice, args: RideArgs) {
  const prompts = recordPrompts(app.container);
  return { ride: await initControllerFactory(app.container)(args), prompts };
}

async function pedal(app: TestDevice, ride: WorkoutPlayerController, lastSecond: number): Promise<void> {
  setReadings(app, { instantaneousPower: 180, cadence: 90 });
  await when(() => ride.lastPlayedTick === lastSecond);
  setReadings(app, { instantaneousPower: 0, cadence: 0 });
}

/** Rides for a minute or two, and saves the ride or lets the device die in the middle. */
async function rideOn(hand: Hand, args: RideArgs, isSaved: boolean, planned?: PlannedActivity): Promise<string> {
  const opened = await hand.device.use((app) => openRide(app, args));
  if (!opened) return 'the ride did not open';
  const { ride, prompts } = opened;
  const name = rideName(ride.rideGuid!);
  const lastSecond = (ride.tickToDisplay || 0) + 20 + Math.floor(hand.chance.between(0, 80));
  const moved = planned && {
    [`${entryName(planned)}: ride`]: name,
    [`${entryName(planned)}: day`]: dayIdOf(toStoredDay(utcNow())),
  };
  const values = { [name]: 'there', [`${name}: seconds`]: String(lastSecond), ...moved };
  return hand.change(
    values,
    async (app) => {
      await pedal(app, ride, lastSecond);
      if (!isSaved) return;
      ride.ending.onEndWorkoutClick({ navigateAway() {} });
      prompts.press('Save & Close');
      await when(() => ride.isProcessingComplete);
      ride.dispose();
    },
    300 * SECOND,
  );
}

function editRide(
  change: (hand: Hand, values: RideFormValues) => [field: string, changes: Partial<RideFormValues>],
): Step {
  return async (hand) => {
    const ride = anyRide(hand);
    if (!ride) return null;
    const before = getInitialFormValues(ride);
    const [field, changes] = change(hand, before);
    return hand.change({ [`${rideName(ride.id)}: ${field}`]: String(Object.values(changes)[0]) }, ({ container }) =>
      container.get(RideEditor).submit(ride, { ...before, ...changes }, before),
    );
  };
}

export const rides: Readonly<Record<string, Step>> = {
  'rides a workout': (hand) =>
    rideOn(hand, { workoutId: hand.chance.pick(WORKOUTS), basedOnFtp: hand.app.members.loggedInMember.ftp }, true),

  async 'rides a planned workout'(hand) {
    const today = toStoredDay(utcNow());
    const planned = plannedOf(hand).filter(({ workoutId, workoutRecordId, isManualComplete, date }) => {
      const days = toStoredDay(date).diff(today, 'days');
      return workoutId && !workoutRecordId && !isManualComplete && days >= 0 && days <= 6;
    });
    if (planned.length === 0) return null;
    const entry = hand.chance.pick(planned);
    const basedOnFtp = hand.app.members.loggedInMember.ftp;
    const args = { workoutId: entry.workoutId!, basedOnFtp, plannedActivityIdToAssociate: entry.id };
    return rideOn(hand, args, true, entry);
  },

  async 'resumes a ride'(hand) {
    const ride = anyRide(hand);
    return ride && rideOn(hand, { workoutRecordId: ride.id }, true);
  },

  async 'dies during a ride'(hand) {
    const workoutId = hand.chance.pick(WORKOUTS);
    const result = await rideOn(hand, { workoutId, basedOnFtp: hand.app.members.loggedInMember.ftp }, false);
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

  async 'pairs a ride'(hand) {
    const ride = anyRide(hand);
    const day = ride && dayIdOf(toStoredDay(ride.renderDate));
    const sameDay = plannedOf(hand).filter(({ date, workoutRecordId }) => dayIdOf(date) === day && !workoutRecordId);
    if (!ride || sameDay.length === 0) return null;
    const [entry, matched] = [hand.chance.pick(sameDay), ride.matchedActivity];
    const freed = matched && { [`${entryName(matched)}: ride`]: '' };
    // An entry with a ride is no longer marked as done by hand.
    const paired = { [`${entryName(entry)}: ride`]: rideName(ride.id), [`${entryName(entry)}: is done`]: 'false' };
    return hand.change({ ...freed, ...paired }, async ({ container, online }) => {
      if (!online.isOnline) return false;
      const matching = container.get(RideMatchingService);
      if (matched) await matching.swapActivityMatch(entry, matched, ride.id);
      else await matching.updateActivityMatch(entry, ride.id, { appliesLevels: true });
      return true;
    });
  },

  async 're-syncs a ride'(hand) {
    const ride = anyRide(hand);
    if (!ride) return null;
    const isDone = await hand.device.use(({ sync }) => sync.resyncRide(ride.id, 2 * SECOND).catch(() => false));
    return `${rideName(ride.id)}: ${isDone}`;
  },

  async 'deletes a ride'(hand) {
    const ride = anyRide(hand);
    if (!ride) return null;
    const freed = ride.matchedActivity && { [`${entryName(ride.matchedActivity)}: ride`]: '' };
    return hand.change({ ...freed, [rideName(ride.id)]: undefined }, async ({ container }) => {
      const { matchedActivity } = ride;
      if (matchedActivity) await container.get(RideMatchingService).removeRideAssociationByActivity(matchedActivity);
      if (!(await container.get(WorkoutRecordDetailsService).deleteWorkoutRecord(ride.id)))
        throw new Error('Not deleted');
    });
  },
};
