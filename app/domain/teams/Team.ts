import type { DateTime } from '@app/core/dates/DateTime';
import type { DbTeam } from '@app/data/tables/memberTables';
import { makeAutoObservable } from 'mobx';

/** A team of riders who share workouts. */
export class Team implements DbTeam {
  id: number;
  description: string | null;
  isPrivate: boolean;
  name: string;
  updated: DateTime;
  workoutIds: number[];

  constructor(
    row: DbTeam,
    readonly service: unknown,
  ) {
    this.id = row.id;
    this.description = row.description;
    this.isPrivate = row.isPrivate;
    this.name = row.name;
    this.updated = row.updated;
    this.workoutIds = row.workoutIds;
    makeAutoObservable(this, { service: false });
  }
}
