import { teamTable } from '@app/data/tables/memberTables';
import { observableRow } from '../entities/observableRow';

/** A team of riders who share workouts. */
export class Team extends observableRow(teamTable) {}
