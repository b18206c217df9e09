import { UIStore } from '@app/components/screen-info/UIStore';
import type { Container } from '@app/core/container/Container';
import { ScopeConfigurationType } from '@app/core/container/scopedContainer';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { ITaggedLoggerType, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MobileMessageBus } from '@app/core/messages/MobileMessageBus';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { EntityChangeManager } from '@app/data/changes/EntityChangeManager';
import { MobileEntityChangeManager } from '@app/data/changes/MobileEntityChangeManager';
import { DbContext } from '@app/data/context/DbContext';
import { MigrationRunner } from '@app/data/migrations/MigrationRunner';
import { registerImportMigrations, registerMigrations } from '@app/data/migrations/registerMigrations';
import { registerRepositories } from '@app/data/repositories/registerRepositories';
import { NavigationService } from '@app/navigation/NavigationService';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { StatusBarService } from '../headers/StatusBarService';
import { LoggingFromMessageBus } from '../logging/LoggingFromMessageBus';
import { NativeEventLogger } from '../logging/NativeEventLogger';
import { MobileSystemInfoProvider } from '../system/MobileSystemInfoProvider';
import { UniqueInstanceId } from '../system/UniqueInstanceId';
import { ActionTracker } from '../tracking/ActionTracker';
import { ClientDeviceInfoTracking } from '../tracking/ClientDeviceInfoTracking';
import { bindSingletons } from './bindSingletons';
import { registerLayerServices } from './registerLayerServices';
import { registerPlatformServices } from './registerPlatformServices';
import { registerSyncAndApiServices } from './registerSyncAndApiServices';

const UNNAMED_LOGGER = 'TaggedLogger-not-named';

/**
 * The composition root: every service of the application, none of them built yet. The storage comes with `bindStorage`,
 * once it is open.
 */
export function configureContainer(container: Container): Container {
  registerLogging(container);
  bindSingletons(container, UIStore, NavigationService, StatusBarService, WorkoutsNavigationStateService);
  registerLayerServices(container);
  container.bind(MessageBus).to(MobileMessageBus).asSingleton();
  container.bind(EntityChangeManager).to(MobileEntityChangeManager).asSingleton();
  container.bind(MigrationRunner).toSelf();
  registerMigrations(container);
  registerImportMigrations(container);
  registerRepositories(container);
  registerPlatformServices(container);
  registerSyncAndApiServices(container);
  container.bind(SystemInfoProvider).to(MobileSystemInfoProvider).asSingleton();
  bindSingletons(container, ActionTracker, ClientDeviceInfoTracking, UniqueInstanceId);
  container.bind(ScopeConfigurationType).toConstant(configureScopedServices);
  return container;
}

/** What each screen scope has of its own, released with it. */
function configureScopedServices(scope: Container): void {
  scope.bind(DbContext).toSelf().asScoped();
}

function registerLogging(container: Container): void {
  bindSingletons(container, LoggingToMessageBus, LoggerFactory, LoggingFromMessageBus, NativeEventLogger);
  const makeLogger = (name = UNNAMED_LOGGER) => new TaggedLogger(name, container.get(LoggingToMessageBus));
  container.bind(TaggedLogger).toDynamic(({ name }) => makeLogger(name));
  container.bind(ITaggedLoggerType).toDynamic(({ name }) => makeLogger(name));
}
