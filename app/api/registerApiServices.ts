import type { Container } from '@app/core/container/Container';
import { BaseUrlProvider, MobileBaseUrlProvider } from './environment/BaseUrlProvider';
import { DefaultHttpErrorHandler, HttpErrorHandler } from './HttpErrorHandler';
import { MobileOnlineService } from './MobileOnlineService';
import { MobileUrlService } from './MobileUrlService';
import { OnlineService } from './OnlineService';
import { UrlService } from './UrlService';

/**
 * Binds the HTTP client and its helpers. The caller binds what they need: the network's state, the notices, the
 * secure store, and the test for administrators.
 */
export function registerApiServices(container: Container): void {
  container.bind(BaseUrlProvider).to(MobileBaseUrlProvider).asSingleton();
  container.bind(HttpErrorHandler).to(DefaultHttpErrorHandler).asSingleton();
  container.bind(OnlineService).toAlias(MobileOnlineService);
  container.bind(UrlService).to(MobileUrlService).asSingleton();
}
