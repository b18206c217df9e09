/*
 * Offers components role checks on the member service's roles.
 */
import { useContainer } from '@app/core/container/useContainer';
import { MemberService } from './MemberService';
import { Roles } from './Roles';

/** For screens, which show administrators what any role would see. */
export function useMemberRoles() {
  const { roles, current } = useContainer(MemberService);
  return {
    // An administrator passes for whatever role is asked, unless the caller sets `admin` to false.
    // The two checks below add no such exception.
    has: (role: string, { admin = true }: { readonly admin?: boolean } = {}) =>
      roles.has(role) || (admin && roles.has(Roles.Admin)),
    any: (wanted: readonly string[]) => roles.any(wanted),
    every: (wanted: readonly string[]) => roles.every(wanted),
    // A fresh array, empty without a current member.
    list: () => [...(current?.roles ?? [])],
  };
}
