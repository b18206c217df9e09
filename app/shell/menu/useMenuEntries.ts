/*
 * Decides which main entries a member sees and whether the ride sync link appears. It combines
 * roles, two member settings and the recorded rides into a table of conditions, then filters the
 * fixed list of sections by it.
 */
import { useContainer } from '@app/core/container/useContainer';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { checkHasInternalActivity } from '@app/domain/rides/internalActivity';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { ROUTES, type RouteName } from '@app/navigation/routes';
import { type PrimaryEntry, primaryEntries } from './primaryEntries';

/** What this member's menu holds. */
export function useMenuEntries(): { readonly entries: readonly PrimaryEntry[]; readonly isRideSyncShown: boolean } {
  const { roles, current } = useContainer(MemberService);
  const rides = useContainer(WorkoutRecordService);
  const [showsChecklist] = useMemberSetting(MemberSettingKey.ShowOnboardingNotification);
  const [hasInternalActivity] = useMemberSetting(MemberSettingKey.HasInternalActivity);
  // A route without a condition is shown: Devices is not in this table, gives undefined and falls
  // back to true. The settings are compared with true, so a value that is still undefined counts
  // as no. For Career, one of the three conditions is enough. Without a current member, the rides
  // are checked for the id -1.
  const shown: Partial<Record<RouteName, boolean>> = {
    [ROUTES.GETTING_STARTED]: showsChecklist === true,
    [ROUTES.CAREER]:
      hasInternalActivity === true ||
      roles.has(Roles.AutomatedTestAgent) ||
      checkHasInternalActivity(rides.entityList, current?.id ?? -1),
  };
  return {
    entries: primaryEntries.filter(({ route }) => shown[route] ?? true),
    isRideSyncShown: roles.has(Roles.Admin),
  };
}
