import {
  ActivityType,
  GroupWorkoutSchedulingOption,
  OpenType,
  RacePriority,
  StressEstimateType,
} from '@app/core/enumerations';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import { type CatalogueWorkout, insideVersionOf } from '../catalogue/workouts';
import {
  calendarTime,
  flag,
  integer,
  number,
  or,
  orNull,
  type ReadersOf,
  record,
  seconds,
  text,
  textId,
} from '../server/input';
import { tablePerMember } from '../store/Store';
import type { Activity } from './Activity';

const distance = orNull(number(0, 1e7));
const stress = number(0, 10_000);

export const readPlannedActivity = record({
  id: textId,
  created: calendarTime,
  /** The planned day at midnight UTC. */
  date: calendarTime,
  timeOfDay: orNull(seconds(1)),
  type: or(integer(), ActivityType.Cycling),
  name: or(text(500), ''),
  notes: orNull(text(20_000)),
  duration: or(seconds(31), 0),
  distance,
  stressEstimateType: or(integer(0, 3), StressEstimateType.None),
  stressEstimateValue: or(stress, 0),
  workoutId: orNull(integer()),
  originalWorkoutId: orNull(integer()),
  openType: or(integer(0, 2), OpenType.None),
  racePriority: or(integer(0, 3), RacePriority.None),
  discipline: orNull(integer(-1)),
  workoutRecordId: orNull(textId),
  isManualComplete: or(flag, false),
  actualDistance: distance,
  actualDuration: orNull(seconds(31)),
  actualNotes: orNull(text(20_000)),
  actualStressEstimateType: orNull(integer(0, 3)),
  actualStressEstimateValue: orNull(stress),
  plannedActivityGroupId: orNull(textId),
  customPlanId: orNull(textId),
  originalDayOfWeek: orNull(integer(0, 7)),
  isRecoveryWeek: or(flag, false),
  groupWorkoutRoomId: orNull(text()),
  groupWorkoutSchedulingOption: or(integer(), GroupWorkoutSchedulingOption.ScheduleGroupWorkout),
} satisfies ReadersOf<DbPlannedActivity & { groupWorkoutSchedulingOption: number }>);

export type PlannedActivity = ReturnType<typeof readPlannedActivity> & { readonly updated: string };

export const plannedActivitiesOf = tablePerMember<PlannedActivity>('PlannedActivity');

/** By planned activity: when it was marked as done. Its own stamp also moves with what the rider notes on it later. */
export const markedAtOf = tablePerMember<string>('MarkedAsDone');

export const OPEN_RIDE_NAMES = { [OpenType.GroupRide]: 'Group Ride', [OpenType.SoloRide]: 'Solo Ride' };

/** The workout that is to be ridden. An open ride only remembers the one that it replaced. */
export const plannedWorkoutId = (planned?: Pick<PlannedActivity, 'workoutId' | 'openType'>) =>
  planned?.openType === OpenType.None ? planned.workoutId : null;

/** The workout that a ride counts as. An outside ride has that of the planned activity with which it is matched. */
export const countedWorkoutId = (ride: Pick<Activity, 'workoutId' | 'outsideInfo'>, planned?: PlannedActivity) =>
  ride.outsideInfo ? plannedWorkoutId(planned) : ride.workoutId;

type Completion = Pick<PlannedActivity, 'workoutRecordId' | 'isManualComplete'>;

export const isDone = ({ workoutRecordId, isManualComplete }: Completion) => !!workoutRecordId || isManualComplete;

/** Many riders record nothing outside, and only mark it as done. */
export const isOnlyMarked = ({ workoutRecordId, isManualComplete }: Completion) => isManualComplete && !workoutRecordId;

/** The fields of a planned activity that its workout decides. */
export function planWorkout(workout: CatalogueWorkout) {
  const { id, name, duration, tss } = workout;
  return {
    workoutId: id,
    originalWorkoutId: insideVersionOf(workout)?.id ?? null,
    name,
    duration,
    stressEstimateType: StressEstimateType.Tss,
    stressEstimateValue: tss,
  };
}
