import { Analytics } from '@app/components/analytics/Analytics';
import { IAnalyticsType } from '@app/components/analytics/IAnalytics';
import type { Container } from '@app/core/container/Container';
import { IImageWriterType } from '@app/core/tools/IImageWriter';
import { IIntensityListType } from '@app/core/tools/IIntensityList';
import { TimerFactoryType } from '@app/core/tools/TimerFactoryType';
import { XmlValidtorType, xmlValidator } from '@app/core/tools/xmlValidator';
import { IDateServiceType } from '@app/core/translation/IDateService';
import { ILocaleServiceType } from '@app/core/translation/ILocaleService';
import { ITranslationServiceType } from '@app/core/translation/ITranslationService';
import { translator, TranslatorType } from '@app/core/translation/translator';
import { DbContext } from '@app/data/context/DbContext';
import { EncryptionService } from '@app/data/files/EncryptionService';
import { IRouteNavigatorType } from '@app/domain/session/IRouteNavigator';
import { registerDomainServices } from '@app/domain/registerDomainServices';
import { MemberService } from '@app/domain/member/MemberService';
import { NavigationService } from '@app/navigation/NavigationService';
import { WorkerTimers } from '@platform/timers/WorkerTimers';
import { ApplicationStateService } from '../application-state/ApplicationStateService';
import { RealtimeLoggingEndpoint } from '../crash-reporting/RealtimeLoggingEndpoint';
import { RealtimeLoggingService } from '../crash-reporting/RealtimeLoggingService';
import { MobileEncryptionService } from '../system/MobileEncryptionService';
import { ImageWriter } from '../system/ImageWriter';
import { MobileIntensityList } from '../system/MobileIntensityList';
import { DateService } from '../translation/DateService';
import { ILanguageMemberType } from '../translation/ILanguageMember';
import { LocaleService } from '../translation/LocaleService';
import { TranslationService } from '../translation/TranslationService';
import { bindSingletons } from './bindSingletons';

/** This device's side of what the application stands on, and the services of the rider who uses it. */
export function registerPlatformServices(container: Container): void {
  container.bind(TimerFactoryType).toConstant(new WorkerTimers());
  bindSingletons(container, ApplicationStateService, RealtimeLoggingEndpoint, RealtimeLoggingService);
  container.bind(DbContext).toSelf();
  registerDomainServices(container);
  container.bind(IRouteNavigatorType).toAlias(NavigationService);
  registerTranslation(container);
  container.bind(EncryptionService).to(MobileEncryptionService).asSingleton();
  container.bind(IIntensityListType).to(MobileIntensityList).asSingleton();
  container.bind(IImageWriterType).to(ImageWriter).asSingleton();
  container.bind(XmlValidtorType).toConstant(xmlValidator());
  container.bind(Analytics).toSelf().asSingleton();
  container.bind(IAnalyticsType).toAlias(Analytics);
}

function registerTranslation(container: Container): void {
  container.bind(ILanguageMemberType).toAlias(MemberService);
  container.bind(ILocaleServiceType).to(LocaleService).asSingleton();
  container.bind(TranslationService).toSelf().asSingleton();
  container.bind(ITranslationServiceType).toAlias(TranslationService);
  container.bind(TranslatorType).toConstant(translator);
  container.bind(IDateServiceType).to(DateService).asSingleton();
}
