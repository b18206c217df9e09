import { useContainer } from '@app/core/container/useContainer';
import { MemberRoles } from '@app/domain/member/MemberRoles';
import { MemberService } from '@app/domain/member/MemberService';
import type { Roles } from '@app/domain/member/Roles';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';

type RoleName = keyof typeof Roles | Roles;

export interface RequireRoleProps {
  readonly roles: RoleName | readonly RoleName[];
  /** Of several roles the member must hold every one, not just one. */
  readonly requireAll?: boolean;
  /** Shows the children only to members who would fail the check. */
  readonly isExclude?: boolean;
  readonly fallback?: ReactNode;
  readonly children?: ReactNode;
}

const nobody = new MemberRoles([]);

/** Shows its children only to members with certain roles. What they may do is checked by the web service. */
export const RequireRole = observer(function RequireRole(props: RequireRoleProps) {
  const { roles, requireAll = false, isExclude = false, fallback = null, children = null } = props;
  const { memberId, roles: lastHeld } = useContainer(MemberService);
  // The service keeps the last member after a sign-out.
  const held = memberId ? lastHeld : nobody;
  const asked = [roles].flat() as string[];
  const passes = requireAll ? held.every(asked) : held.any(asked);
  return passes === isExclude ? fallback : children;
});
