/*
 * Draws the three banners about the connection. Offline only states the problem, while the other
 * two offer 'Learn More', which opens a modal with an explanation. They take no props, which lets
 * OfflineBanner show them by component alone. For a connection error the modal also offers a mail
 * to the support.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { mailToSupport } from '@app/domain/session/mailToSupport';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { BasicModal } from '../modal/BasicModal';
import { ModalService } from '../modal/ModalService';
import { OneItemBanner } from './OneItemBanner';
import { TwoItemBanner } from './TwoItemBanner';

export const Offline = observer(function Offline() {
  return (
    <OneItemBanner icon="error" title={tStr('Currently Offline')} subtitle={tStr('Please check your connection.')} />
  );
});

export const ServerUnavailable = observer(function ServerUnavailable() {
  const modal = useContainer(ModalService);
  // modal.close is handed over as a bare function, so it must work without its receiver.
  const explain = () =>
    modal.open({
      component: BasicModal,
      props: {
        title: tStr('Servers are Currently Unavailable'),
        message: tStr(
          'It looks like our servers are currently experiencing delays. You can complete workouts and make changes to your calendar or account. Any activites or changes will sync when the connection is restored.',
        ),
        primaryLabel: tStr('Got it!'),
        onPrimary: modal.close,
      },
    });
  return (
    <TwoItemBanner
      icon="error"
      title={tStr('Server Unavailable')}
      actionLabel={tStr('Learn More')}
      onAction={explain}
    />
  );
});

export const ConnectionError = observer(function ConnectionError() {
  const modal = useContainer(ModalService);
  // Opening the modal leaves the banner in its slot; nothing here hides it.
  const explain = () =>
    modal.open({
      component: BasicModal,
      props: {
        title: tStr('Connection Error'),
        message: tStr(
          'Your network is currently unable to communicate with Velantor. You can still complete workouts and make changes to your calendar or account. Any activities or changes will sync when the connection is restored.',
        ),
        primaryLabel: tStr('Got it!'),
        onPrimary: modal.close,
        secondaryLabel: tStr('Email Support'),
        // This handler only opens the link; unlike onPrimary, it does not itself call modal.close.
        onSecondary: () => openLink(mailToSupport),
        stackVertically: true,
      },
    });
  return (
    <TwoItemBanner icon="error" title={tStr('Connection Error')} actionLabel={tStr('Learn More')} onAction={explain} />
  );
});
