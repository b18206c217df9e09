/*
 * The columns of the member workout table as an entity, with nothing derived.
 */
import { entityOf } from '../context/DomainEntity';
import type { RowOf } from '../tables/DatabaseTable';
import type { memberWorkoutTable } from '../tables/memberWorkoutTable';

export class MemberWorkout extends entityOf<RowOf<typeof memberWorkoutTable>>() {}
