import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import type { Container } from '@app/core/container/Container';
import { tStr } from '@app/core/translation/tStr';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { MobileCredentialService } from '@app/domain/session/MobileCredentialService';
import { keepForOffline } from '@platform/offline/keepForOffline';
import { when } from 'mobx';

/**
 * The browsing data was deleted while the application was open. The storage has saved the rider's data again; the
 * stored password and the application's files for a start without a network are gone too. A ride is not disturbed.
 */
export async function onDataDeleted(container: Container): Promise<void> {
  void keepForOffline();
  const credentials = container.get(MobileCredentialService);
  // Without it, the next start would not know whom to offer a ride that was interrupted.
  if (credentials.memberId !== null) void credentials.updateMemberId(credentials.memberId);
  const modals = container.get(ModalService);
  const rides = container.get(RidesUnderWay);
  await when(() => !modals.isOpen && !rides.isAny);
  modals.open({
    component: BasicModal,
    props: {
      title: tStr('Browsing data was deleted'),
      message: tStr(
        'Velantor was open and has saved your training again. At the next start you will have to log in again.',
      ),
      primaryLabel: tStr('Close'),
      onPrimary: modals.close,
    },
  });
}
