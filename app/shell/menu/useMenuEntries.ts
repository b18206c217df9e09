import { useContainer } from '@app/core/container/useContainer';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { ROUTES, type RouteName } from '@app/navigation/routes';
import { type PrimaryEntry, primaryEntries } from './primaryEntries';

/** What this member's menu holds. */
export function useMenuEntries(): { readonly entries: readonly PrimaryEntry[]; readonly isRideSyncShown: boolean } {
  const { roles } = useContainer(MemberService);
  const [showsChecklist] = useMemberSetting<boolean>(MemberSettingKey.ShowOnboardingNotification);
  const [hasInternalActivity] = useMemberSetting<boolean>(MemberSettingKey.HasInternalActivity);
  const shown: Partial<Record<RouteName, boolean>> = {
    [ROUTES.GETTING_STARTED]: showsChecklist === true,
    [ROUTES.CAREER]: hasInternalActivity === true || roles.has(Roles.AutomatedTestAgent),
  };
  return {
    entries: primaryEntries.filter(({ route }) => shown[route] ?? true),
    isRideSyncShown: roles.has(Roles.Admin),
  };
}
