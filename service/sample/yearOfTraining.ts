/*
 * Fills a member's diary with a chosen amount of training, using regular catalogue workouts of
 * 3600 seconds. One loop serves both counts: its first turns make past rides, the later ones only
 * plans, and the levels are updated once at the end.
 */
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import type { Accounts } from '../accounts/Accounts';
import { workoutCatalogue } from '../catalogue/workouts';
import { updateLevels } from '../levels/updateLevels';
import type { Store } from '../store/Store';
import { planWorkout } from '../tables/PlannedActivity';
import { Diary } from './Diary';

/** For measuring: rides of an hour, spread over the last `days` and each planned, and further workouts from today on. */
export function giveYearOfTraining(
  { data, accounts }: { readonly data: Store; readonly accounts: Accounts },
  memberId: number,
  { rides = 300, plannedActivities = 400, days = 365 } = {},
): void {
  const owner = { data, memberId };
  const diary = new Diary(owner, accounts.members.get(memberId)!);
  const workouts = workoutCatalogue()
    .workouts.all()
    .filter(({ type, duration }) => type === WorkoutType.Regular && duration === 3600);
  data.transaction(() => {
    for (let count = 0; count < Math.max(rides, plannedActivities); count++) {
      const workout = diary.chance.pick(workouts);
      // With 3 rides in 365 days, rides fall on days -365, -244 and -122. From the fourth turn on,
      // days count up from 0, which is today.
      const day = count < rides ? Math.floor((days * count) / rides) - days : count - rides;
      // The ride comes first because the planned activity stores its id.
      const ride = count < rides ? diary.rideIndoors(diary.timeOf(day, diary.chance.between(17, 19)), workout) : null;
      if (count < plannedActivities) diary.plan(day, { ...planWorkout(workout), workoutRecordId: ride?.id ?? null });
    }
    updateLevels(owner);
  });
}
