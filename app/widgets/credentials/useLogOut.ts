/*
 * Builds the click handler that logs a rider out. A click first gathers the consequences, from the
 * rides stored on the device and from the connection. With none it logs out directly, otherwise it
 * opens a confirmation that lists them and logs out only when confirmed. Both ways end in the same
 * function, which starts the logout and goes to the login screen without waiting for it.
 */
import { OnlineService } from '@app/api/OnlineService';
import { useClick } from '@app/components/analytics/useClick';
import { BannerService } from '@app/components/banners/BannerService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { MemberService } from '@app/domain/member/MemberService';
import { LoginService } from '@app/domain/session/LoginService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';

/**
 * Opens the login screen, at once unless the rider would be locked out or leave a ride behind: then it asks. If the
 * credentials cannot be removed, a banner says so there.
 */
export function useLogOut(): () => void {
  const navigation = useContainer(NavigationService);
  const click = useClick();
  const login = useContainer(LoginService);
  const banners = useContainer(BannerService);
  const overlay = useOverlayContext();
  const findConsequences = useConsequences();

  const logOut = () => {
    overlay.close();
    // The promise is not awaited, so a slow or failed logout does not hold the rider on this
    // screen. The failure is handled here because nobody else receives it.
    login.logout().catch((failure: unknown) => {
      logFailure('Logging out was not completed', failure);
      banners.error.show(tStr('Logging out was not completed. Please try again.'));
    });
    navigation.navigateToRootRoute(ROUTES.LOGIN);
  };
  const askOrLogOut = async () => {
    // This is asked at each click, not while rendering, so the answer reflects the rides and the
    // connection of that moment.
    const consequences = await findConsequences();
    if (consequences.length === 0) return logOut();
    overlay.openConfirmation({
      title: tStr('Log Out?'),
      text: consequences.join('\n\n'),
      cancelText: tStr('Stay Logged In'),
      confirmText: tStr('Log Out'),
      onConfirm: logOut,
    });
  };
  return click('log_out', askOrLogOut);
}

/** Tells what a rider should know before logging out. */
function useConsequences(): () => Promise<string[]> {
  const online = useContainer(OnlineService);
  const members = useContainer(MemberService);
  const rides = useContainer(WorkoutRecordRepository);
  return async () => {
    // Only the rides of the current member count, not those that others left on the same device.
    const filter = { memberId: members.memberId, isSynchronized: false };
    // If the rides cannot be read, the list counts as empty. The failure is logged, and the rider
    // can still log out, merely without the warning about rides.
    const unsent = await rides.all({ filter }).catch((failure: unknown) => {
      logFailure('It is not known whether all rides were sent', failure);
      return [];
    });
    const consequences: string[] = [];
    // A ride can be deleted and still be marked as not synchronized; such a ride gives no warning.
    if (unsent.some(({ isDeleted }) => !isDeleted)) {
      consequences.push(
        tStr(
          'This device has a ride that has not been uploaded yet. It stays here, and will be uploaded when you log in on this device again.',
        ),
      );
    }
    // This does not depend on the rides, so a rider who is offline with an unsent ride reads both
    // paragraphs, the ride first.
    if (!online.isOnline) {
      consequences.push(
        tStr('You are offline. Once you are logged out, you cannot log in again without a connection.'),
      );
    }
    return consequences;
  };
}
