/*
 * Ties the tokens that the core and the domain ask for to what a browser can offer. Classes are
 * bound as singletons, ready-made objects as constants, and features that are absent here as null
 * or as an unavailable stub. Aliases let the domain reach `DeviceLifecycle` and
 * `NavigationService` without importing them.
 */
import { layerStack } from '@app/components/layers/layerStack';
import type { Container } from '@app/core/container/Container';
import {
  ApplePlatformType,
  LaunchLinksType,
  LocalNetworkType,
  PushNotificationsType,
  RealtimeType,
  SecureStoreType,
  UsbType,
} from '@app/core/system/platformTokens';
import { ITrainerInUseType } from '@app/core/tracking/ClientSettingsTracking';
import { ILocaleServiceType, LocaleService } from '@app/core/translation/LocaleService';
import { DbContext } from '@app/data/context/DbContext';
import { EncryptionService, MobileEncryptionService } from '@app/data/files/EncryptionService';
import { registerDomainServices } from '@app/domain/registerDomainServices';
import { IRouteNavigatorType, IsScreenCoveredType } from '@app/domain/session/IRouteNavigator';
import { NavigationService } from '@app/navigation/NavigationService';
import { browserUsb } from '@platform/ant/usb';
import { browserLaunchLinks } from '@platform/launch-link/browserLaunchLinks';
import { BridgedNetwork } from '@platform/local-network/BridgedNetwork';
import { unavailableRealtime } from '@platform/realtime/Realtime';
import { BrowserSecureStore } from '@platform/secure-store/BrowserSecureStore';
import { DeviceLifecycle } from '../launch/DeviceLifecycle';

/** Binds the browser's implementations of the platform interfaces, and the services of the signed-in rider. */
export function registerPlatformServices(container: Container): void {
  container.bind(SecureStoreType).to(BrowserSecureStore).asSingleton();
  container.bind(LaunchLinksType).toConstant(browserLaunchLinks);
  container.bind(LocalNetworkType).to(BridgedNetwork).asSingleton();
  container.bind(RealtimeType).toConstant(unavailableRealtime);
  // Null is the bound value, so a service that injects this token or the next one must check it
  // before use.
  container.bind(ApplePlatformType).toConstant(null);
  container.bind(PushNotificationsType).toConstant(null);
  // `browserUsb` is called once, during registration, and its result is shared from then on.
  container.bind(UsbType).toConstant(browserUsb());
  // No lifetime is named for the root container; a screen scope has its own scoped binding from
  // `configureScopedServices`.
  container.bind(DbContext).toSelf();
  registerDomainServices(container);
  container.bind(ITrainerInUseType).toAlias(DeviceLifecycle);
  container.bind(IRouteNavigatorType).toAlias(NavigationService);
  // A function, because the answer changes while the application runs: with no layer open `top` is
  // undefined and it returns false. Binding the boolean would freeze the state at startup.
  container.bind(IsScreenCoveredType).toConstant(() => layerStack.top !== undefined);
  container.bind(ILocaleServiceType).to(LocaleService).asSingleton();
  container.bind(EncryptionService).to(MobileEncryptionService).asSingleton();
}
