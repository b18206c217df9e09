/*
 * Holds one team as an observable object, filled from a plain row, so that views using MobX follow
 * changes to its fields.
 */
import type { DateTime } from '@app/core/dates/DateTime';
import { makeAutoObservable } from 'mobx';

export interface TeamRow {
  id: number;
  description: string | null;
  isPrivate: boolean;
  name: string;
  updated: DateTime;
  workoutIds: number[];
}

/** A team of riders who share workouts. */
export class Team implements TeamRow {
  id: number;
  description: string | null;
  isPrivate: boolean;
  name: string;
  updated: DateTime;
  workoutIds: number[];

  constructor(
    row: TeamRow,
    readonly service: unknown,
  ) {
    this.id = row.id;
    this.description = row.description;
    this.isPrivate = row.isPrivate;
    this.name = row.name;
    this.updated = row.updated;
    this.workoutIds = row.workoutIds;
    // Comes after the assignments, because MobX can only annotate fields that exist. `service` is
    // left out of the tracking.
    makeAutoObservable(this, { service: false });
  }
}
