/*
 * Connects network state, API and synchronisation, and adapts the modals to the notices that the
 * API layer wants to show.
 */
import { INoticeServiceType } from '@app/api/INoticeService';
import { registerApiServices } from '@app/api/registerApiServices';
import { ModalService } from '@app/components/modal/ModalService';
import { showNotice } from '@app/components/modal/showNotice';
import type { Container } from '@app/core/container/Container';
import { NetworkInfoType } from '@app/core/system/platformTokens';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { AfterInteractionsScheduler, Scheduler } from '@app/sync/pacing';
import { SyncService } from '@app/sync/SyncService';
import { BrowserNetworkInfo } from '@platform/network/BrowserNetworkInfo';
import { when } from 'mobx';

/** Binds the HTTP client, the synchronisation, and what they depend on. */
export function registerSyncAndApiServices(container: Container): void {
  container.bind(NetworkInfoType).to(BrowserNetworkInfo).asSingleton();
  container.bind(INoticeServiceType).toDynamic(() => {
    const modals = container.get(ModalService);
    return {
      show({ isPatient = false, ...notice }) {
        let close = () => {};
        // `when` fires once, and immediately if its condition already holds. A patient notice
        // waits while a modal is open; another one is shown at once. `close` has to exist before
        // this line because the effect may run synchronously.
        const stopWaiting = when(
          () => !(isPatient && modals.isOpen),
          () => (close = showNotice(modals, notice)),
        );
        // Covers both phases: before the notice appears, the first call cancels the wait and
        // `close` does nothing; afterwards the wait is over and `close` removes the notice.
        return () => {
          stopWaiting();
          close();
        };
      },
    };
  });
  registerApiServices(container);
  container.bind(ISyncServiceType).toAlias(SyncService);
  container.bind(Scheduler).to(AfterInteractionsScheduler).asSingleton();
}
