import { CareerEndpoint } from '@app/api/endpoints/CareerEndpoint';
import { ProgressionDecayCheckEndpoint } from '@app/api/endpoints/ProgressionDecayCheckEndpoint';
import { INoticeServiceType } from '@app/api/INoticeService';
import { registerApiServices } from '@app/api/registerApiServices';
import { ModalService } from '@app/components/modal/ModalService';
import { showNotice } from '@app/components/modal/showNotice';
import { bindSingletons } from '@app/core/container/bindSingletons';
import type { Container } from '@app/core/container/Container';
import { NetworkInfoType } from '@app/core/system/platformTokens';
import { BrowserNetworkInfo } from '@platform/network/BrowserNetworkInfo';
import { RealtimeLoggingEndpoint } from '../crash-reporting/RealtimeLoggingEndpoint';

/** Binds the HTTP client and the endpoints. */
export function registerSyncAndApiServices(container: Container): void {
  container.bind(NetworkInfoType).to(BrowserNetworkInfo).asSingleton();
  container
    .bind(INoticeServiceType)
    .toDynamic(() => ({ show: (notice) => showNotice(container.get(ModalService), notice) }));
  registerApiServices(container);
  registerApi(container);
}

function registerApi(container: Container): void {
  bindSingletons(container, CareerEndpoint, RealtimeLoggingEndpoint, ProgressionDecayCheckEndpoint);
}
