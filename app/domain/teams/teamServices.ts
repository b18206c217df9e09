import { inject } from '@app/core/container/inject';
import type { SqlRow } from '@app/data/connection/IDbConnection';
import { TeamMemberRepository, TeamRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { type DbTeam, teamMemberTable } from '@app/data/tables/memberTables';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';
import { Team } from './Team';

type MembershipRow = RowOf<typeof teamMemberTable>;

/** The teams of all riders on this device. A rider's own are those that `TeamMemberService` links to. */
export class TeamService extends DomainService<Team, DbTeam> {
  static readonly singleton = true;

  constructor(repository = inject(TeamRepository)) {
    super(repository);
  }

  createDomainEntity(row: DbTeam): Team {
    return new Team(row);
  }
}

/** One rider's membership in a team. */
export class TeamMember extends observableRow(teamMemberTable) {
  declare readonly service: TeamMemberService;

  constructor(row: MembershipRow, service: TeamMemberService) {
    super(row, {}, service);
  }

  /** Null unless the team is cached. */
  get team(): Team | null {
    return this.service.teamService.entities.get(this.teamId) ?? null;
  }
}

export class TeamMemberService extends MemberOwnedService<TeamMember, MembershipRow> {
  constructor(
    repository = inject(TeamMemberRepository),
    readonly teamService = inject(TeamService),
  ) {
    super(repository);
  }

  /** Also takes rows that are joined with their team, in which `id` is the team's. */
  override insertEntitiesFromDB(rows: Iterable<SqlRow>): TeamMember[] {
    return super.insertEntitiesFromDB(Array.from(rows, (row) => ({ ...row, id: row.teamMemberId ?? row.id ?? null })));
  }

  createDomainEntity(row: MembershipRow): TeamMember {
    return new TeamMember(row, this);
  }
}

export const ITeamMemberServiceType = TeamMemberService;
