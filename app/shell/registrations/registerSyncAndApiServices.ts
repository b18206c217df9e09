import { INoticeServiceType } from '@app/api/INoticeService';
import { registerApiServices } from '@app/api/registerApiServices';
import { ModalService } from '@app/components/modal/ModalService';
import { showNotice } from '@app/components/modal/showNotice';
import type { Container } from '@app/core/container/Container';
import { NetworkInfoType } from '@app/core/system/platformTokens';
import { BrowserNetworkInfo } from '@platform/network/BrowserNetworkInfo';

/** Binds the HTTP client and what it depends on. */
export function registerSyncAndApiServices(container: Container): void {
  container.bind(NetworkInfoType).to(BrowserNetworkInfo).asSingleton();
  container
    .bind(INoticeServiceType)
    .toDynamic(() => ({ show: (notice) => showNotice(container.get(ModalService), notice) }));
  registerApiServices(container);
}
