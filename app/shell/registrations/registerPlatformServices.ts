import { Analytics } from '@app/components/analytics/Analytics';
import { bindSingletons } from '@app/core/container/bindSingletons';
import type { Container } from '@app/core/container/Container';
import { IIntensityListType } from '@app/core/training/IIntensityList';
import { ILocaleServiceType } from '@app/core/translation/ILocaleService';
import { ITranslationServiceType } from '@app/core/translation/ITranslationService';
import { DbContext } from '@app/data/context/DbContext';
import { EncryptionService } from '@app/data/files/EncryptionService';
import { MemberService } from '@app/domain/member/MemberService';
import { registerDomainServices } from '@app/domain/registerDomainServices';
import { IRouteNavigatorType } from '@app/domain/session/IRouteNavigator';
import { NavigationService } from '@app/navigation/NavigationService';
import { ApplicationStateService } from '../application-state/ApplicationStateService';
import { RealtimeLoggingService } from '../crash-reporting/RealtimeLoggingService';
import { MobileEncryptionService } from '../system/MobileEncryptionService';
import { MobileIntensityList } from '../system/MobileIntensityList';
import { ILanguageMemberType } from '../translation/ILanguageMember';
import { LocaleService } from '../translation/LocaleService';
import { TranslationService } from '../translation/TranslationService';

/** This device's side of what the application stands on, and the services of the rider who uses it. */
export function registerPlatformServices(container: Container): void {
  bindSingletons(container, ApplicationStateService, RealtimeLoggingService);
  container.bind(DbContext).toSelf();
  registerDomainServices(container);
  container.bind(IRouteNavigatorType).toAlias(NavigationService);
  container.bind(ILanguageMemberType).toAlias(MemberService);
  container.bind(ILocaleServiceType).to(LocaleService).asSingleton();
  bindSingletons(container, TranslationService);
  container.bind(ITranslationServiceType).toAlias(TranslationService);
  container.bind(EncryptionService).to(MobileEncryptionService).asSingleton();
  container.bind(IIntensityListType).to(MobileIntensityList).asSingleton();
  bindSingletons(container, Analytics);
}
