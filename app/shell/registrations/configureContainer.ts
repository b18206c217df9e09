/*
 * Fills the container it is given and hands the same one back, so the call can be chained. Core
 * services are bound directly here, while logging, screens, repositories, platform and
 * synchronisation each have a function that works on the same container. Arguments of `toConstant`
 * are evaluated during the call; classes and factories are merely recorded for a later `get`.
 * `configureScopedServices` is passed on as a value, because it deals with the container of a
 * scope and not with this one.
 */
import type { Container } from '@app/core/container/Container';
import { ScopeConfigurationType } from '@app/core/container/scopedContainer';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { ITaggedLoggerType, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { GetNow, isDebugSymbol, TimerFactoryType } from '@app/core/system/platformTokens';
import { productInformation } from '@app/core/system/ProductInformation';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { xmlValidator, XmlValidtorType } from '@app/core/tools/xmlValidator';
import { DateService, IDateServiceType } from '@app/core/translation/DateService';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { MobileEntityChangeManager } from '@app/data/changes/MobileEntityChangeManager';
import { DbContext } from '@app/data/context/DbContext';
import { IImageWriterType, ImageWriter } from '@app/data/files/ImageWriter';
import { registerRepositories } from '@app/data/repositories/registerRepositories';
import { ILogWriterType } from '@app/sync/logs/LogHandler';
import { monotonicNow } from '@platform/timers/Timers';
import { WorkerTimers } from '@platform/timers/WorkerTimers';
import { LoggingFromMessageBus } from '../logging/LoggingFromMessageBus';
import { MobileSystemInfoProvider } from '../system/MobileSystemInfoProvider';
import { registerPlatformServices } from './registerPlatformServices';
import { registerScreenServices } from './registerScreenServices';
import { registerSyncAndApiServices } from './registerSyncAndApiServices';

const UNNAMED_LOGGER = 'TaggedLogger-not-named';

/**
 * The composition root: every service that does not bind itself, none of them built yet. The storage comes with
 * `bindStorage`, once it is open.
 */
export function configureContainer(container: Container): Container {
  // Decided once, by an exact match: 'Development' gives true, whereas 'Beta' and 'Production'
  // give false.
  container.bind(isDebugSymbol).toConstant(productInformation.channel === 'Development');
  container.bind(XmlValidtorType).toConstant(xmlValidator());
  registerLogging(container);
  container.bind(TimerFactoryType).toConstant(new WorkerTimers());
  // The function itself is bound, not a reading, so whoever needs the time calls it for a fresh
  // value.
  container.bind(GetNow).toConstant(monotonicNow);
  registerScreenServices(container);
  // One shared bus, because a message published on one instance would not reach the subscribers of
  // another.
  container.bind(MessageBus).toSelf().asSingleton();
  container.bind(EntityChangeManager).to(MobileEntityChangeManager).asSingleton();
  container.bind(IImageWriterType).to(ImageWriter).asSingleton();
  registerRepositories(container);
  registerPlatformServices(container);
  registerSyncAndApiServices(container);
  container.bind(SystemInfoProvider).to(MobileSystemInfoProvider).asSingleton();
  container.bind(IDateServiceType).to(DateService).asSingleton();
  container.bind(ScopeConfigurationType).toConstant(configureScopedServices);
  return container;
}

/** Each logger is tagged with the name that was passed to `inject`. */
function registerLogging(container: Container): void {
  // `LoggingToMessageBus` is fetched when a logger is made, not at registration.
  // `inject(TaggedLogger, 'LocaleService')` arrives here with that name; the default steps in when
  // the name is undefined.
  const makeLogger = ({ name = UNNAMED_LOGGER }) => new TaggedLogger(name, container.get(LoggingToMessageBus));
  container.bind(ILogWriterType).toAlias(LoggingFromMessageBus);
  container.bind(TaggedLogger).toDynamic(makeLogger);
  container.bind(ITaggedLoggerType).toDynamic(makeLogger);
}

/** Binds the services of which each screen scope has its own instance. */
function configureScopedServices(scope: Container): void {
  // Stands beside the root binding of `DbContext` in `registerPlatformServices`, which names no
  // lifetime. Here `asScoped` lets the services of one scope share a context.
  scope.bind(DbContext).toSelf().asScoped();
}
