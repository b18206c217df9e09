import { CareerEndpoint } from '@app/api/endpoints/CareerEndpoint';
import { ProgressionDecayCheckEndpoint } from '@app/api/endpoints/ProgressionDecayCheckEndpoint';
import { INoticeServiceType } from '@app/api/INoticeService';
import { NetworkInfoType } from '@app/api/MobileOnlineService';
import { registerApiServices } from '@app/api/registerApiServices';
import { showNotice } from '@app/components/modal/showNotice';
import { ModalService } from '@app/components/modal/ModalService';
import type { Container } from '@app/core/container/Container';
import { BrowserNetworkInfo } from '@platform/network/BrowserNetworkInfo';
import { bindSingletons } from './bindSingletons';

/** The road to the web service, and its resources. */
export function registerSyncAndApiServices(container: Container): void {
  container.bind(NetworkInfoType).to(BrowserNetworkInfo).asSingleton();
  container.bind(INoticeServiceType).toDynamic(() => ({ show: (notice) => showNotice(container.get(ModalService), notice) }));
  registerApiServices(container);
  bindSingletons(container, CareerEndpoint, ProgressionDecayCheckEndpoint);
}
