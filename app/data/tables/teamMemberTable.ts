/*
 * Links members to teams, each link under its own id.
 */
import { defineTable } from './defineTable';

export const teamMemberTable = defineTable('TeamMember', {
  id: 'number',
  memberId: 'number',
  teamId: 'number',
});
