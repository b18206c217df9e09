/*
 * Wraps the stack's screens in a sliding drawer that holds the main menu, and keeps the drawer and
 * NavigationService in step. The service receives the drawer's ref and its reports of opening and
 * closing; its flags in turn help decide whether the drawer is locked and the menu rendered. The
 * menu appears once the first content is shown, or earlier if the drawer is opened before that.
 */
import { SlidingDrawer } from '@app/components/drawer/SlidingDrawer';
import { ErrorBoundary } from '@app/components/failures/ErrorBoundary';
import { whenContentIsShown } from '@app/components/feedback/shownContent';
import { useIsCovered } from '@app/components/layers/useIsCovered';
import { UIStore } from '@app/components/screen-info/UIStore';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { LoginService } from '@app/domain/session/LoginService';
import { OnboardingService } from '@app/domain/session/OnboardingService';
import { NavigationService } from '@app/navigation/NavigationService';
import type { DrawerRef } from '@app/navigation/TopLevelNavigator';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { MenuView } from './MenuView';

/**
 * At the xs breakpoint the menu takes 80% of the width instead: 288 of 360.
 */
const MENU_WIDTH = 300;

/** The main menu's drawer around the screens of the stack. */
export const DrawerLayout = observer(function DrawerLayout({ children }: { readonly children: ReactNode }) {
  const navigation = useContainer(NavigationService);
  const { isLoggedIn } = useContainer(LoginService);
  const { onboardingStatus } = useContainer(OnboardingService);
  const { current: member, roles } = useContainer(MemberService);
  const { screenInfo } = useContainer(UIStore);
  const isCovered = useIsCovered();
  // The closed menu is rendered only after the first screen, which would have to wait for it.
  const [isFirstScreenShown, setIsFirstScreenShown] = useState(false);
  // Without void the effect would return the promise, and React expects a cleanup function or
  // nothing.
  useEffect(() => void whenContentIsShown().then(() => setIsFirstScreenShown(true)), []);

  // With this role, a missing member counts as unfinished too, so the drawer stays locked.
  const isAccountUnfinished = roles.has(Roles.InAppOnboardingFlow) && !member?.isOnboardingComplete;
  const isLocked = navigation.isDrawerLocked || !isLoggedIn || onboardingStatus !== 'complete' || isAccountUnfinished;
  const { width } = screenInfo.dimensions;

  // A new function at each render would make React detach and attach the ref again, passing null
  // in between.
  const takeRef = useCallback((drawer: DrawerRef | null) => navigation.setDrawerRef(drawer), [navigation]);
  const onOpenChange = (isOpen: boolean) => {
    // Read before the service is told, so the keyboard goes when a closed drawer opens, not at a
    // repeated report.
    if (isOpen && !navigation.isDrawerOpen) Keyboard.dismiss();
    navigation.setIsDrawerOpen(isOpen);
  };
  return (
    <SlidingDrawer
      ref={takeRef}
      drawer={
        (isFirstScreenShown || navigation.isDrawerOpen) && (
          <ErrorBoundary onClose={() => navigation.closeMainMenu()}>
            <MenuView />
          </ErrorBoundary>
        )
      }
      width={screenInfo.breakpoint === 'xs' ? width * 0.8 : MENU_WIDTH}
      edgeWidth={width / 3}
      isLocked={isLocked}
      isCovered={isCovered}
      closeLabel={tStr('Close Menu')}
      onOpenChange={onOpenChange}
    >
      {children}
    </SlidingDrawer>
  );
});
