import { ModalService } from '@app/components/modal/ModalService';
import { useContainer } from '@app/core/container/useContainer';
import { ApplePlatformType } from '@app/core/system/platformTokens';
import { LoginService } from '@app/domain/session/LoginService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { AppleSyncIntro } from '@app/slots/watch';
import { isMinIOSVersion } from '@platform/apple/ApplePlatform';
import { useCallback } from 'react';

/** Screens ask this before they render anything of the watch, so that other platforms never load its code. */
export function useCanUseWorkoutKit(): boolean {
  return isMinIOSVersion(useContainer(ApplePlatformType));
}

/** The introduction opens once for each member on a device. The function keeps its identity between renders. */
export function useAppleSyncIntroModal(): { readonly openAppleIntroModal: () => void } {
  const canUseWorkoutKit = useCanUseWorkoutKit();
  const settings = useContainer(IMemberSettingServiceType);
  const login = useContainer(LoginService);
  const modals = useContainer(ModalService);
  const openAppleIntroModal = useCallback(() => {
    if (!canUseWorkoutKit || !login.isLoggedIn || !settings.value(MemberSettingKey.ShowWorkoutKitIntro)) return;
    // A survey or a question that is open stays. The introduction comes at the next visit.
    if (!modals.isOpen) modals.open({ component: AppleSyncIntro, props: {}, config: { fullscreen: true } });
  }, [canUseWorkoutKit, login, settings, modals]);
  return { openAppleIntroModal };
}
