import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { SlidingDrawer } from '@app/components/drawer/SlidingDrawer';
import { ModalService } from '@app/components/modal/ModalService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { UIStore } from '@app/components/screen-info/UIStore';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { LoginService } from '@app/domain/session/LoginService';
import { OnboardingService } from '@app/domain/session/OnboardingService';
import { NavigationService } from '@app/navigation/NavigationService';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback } from 'react';
import { Keyboard } from 'react-native';
import { MenuView } from './MenuView';

const MENU_WIDTH = 300;

/** The main menu's drawer around the screens of the stack. */
export const DrawerLayout = observer(function DrawerLayout({ children }: { readonly children: ReactNode }) {
  const navigation = useContainer(NavigationService);
  const { isLoggedIn } = useContainer(LoginService);
  const { onboardingStatus } = useContainer(OnboardingService);
  const { current: member, roles } = useContainer(MemberService);
  const { screenInfo } = useContainer(UIStore);
  const isCovered = useIsCovered();

  const isAccountUnfinished = roles.has(Roles.InAppOnboardingFlow) && !member?.isOnboardingComplete;
  const isLocked = navigation.isDrawerLocked || !isLoggedIn || onboardingStatus !== 'complete' || isAccountUnfinished;
  const { width } = screenInfo.dimensions;

  const takeRef = useCallback((drawer: Parameters<NavigationService['setDrawerRef']>[0]) => navigation.setDrawerRef(drawer), [navigation]);
  const onSettled = (isOpen: boolean) => {
    if (isOpen) Keyboard.dismiss();
    navigation.setIsDrawerOpen(isOpen);
  };
  return (
    <SlidingDrawer
      ref={takeRef}
      drawer={<MenuView />}
      width={screenInfo.breakpoint === 'xs' ? width * 0.8 : MENU_WIDTH}
      edgeWidth={width / 3}
      minSwipeDistance={5}
      isLocked={isLocked}
      isCovered={isCovered}
      closeLabel={tStr('Close Menu')}
      onProgress={(progress) => navigation.setIsDrawerOpen(progress > 0.5)}
      onSettled={onSettled}
    >
      {children}
    </SlidingDrawer>
  );
});

/** A layer over the whole screen keeps the keyboard and the screen reader away from what lies under it. */
function useIsCovered(): boolean {
  const sidePanels = useContainer(SidePanelService);
  const bottomSheet = useContainer(BottomSheetService);
  const modal = useContainer(ModalService);
  const { isOpen: isOverlayOpen } = useOverlayContext();
  return sidePanels.mobileSidePanelIsOpen || bottomSheet.isOpen || modal.isOpen || isOverlayOpen === true;
}
