import { Analytics } from '@app/components/analytics/Analytics';
import { BannerService } from '@app/components/banners/BannerService';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { LoginService } from '@app/domain/session/LoginService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';

/** Opens the login screen at once. If the credentials cannot be removed, a banner says so there. */
export function useLogOut(): () => void {
  const navigation = useContainer(NavigationService);
  const analytics = useContainer(Analytics);
  const login = useContainer(LoginService);
  const banners = useContainer(BannerService);
  return () => {
    void analytics.logClickEvent('log_out');
    login.logout().catch((failure: unknown) => {
      logFailure('Logging out was not completed', failure);
      banners.error.show(tStr('Logging out was not completed. Please try again.'));
    });
    navigation.navigateToRootRoute(ROUTES.LOGIN);
  };
}
