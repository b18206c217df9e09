import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { TranslationProvider } from '@app/components/translation/TranslationProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { getContainer } from '@app/core/container/getContainer';
import { sendError } from '@app/core/logging/errorReports';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { showLanguage } from '@app/core/translation/activeLanguage';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { bindStorage } from '../registrations/bindStorage';
import { configureContainer } from '../registrations/configureContainer';
import { AppRoot } from './AppRoot';
import { Bootstrapper } from './Bootstrapper';
import { CrashBoundary } from './CrashBoundary';
import { StorageGate } from './StorageGate';

const container = configureContainer(getContainer());
// Nobody is signed in yet, but what the launch has to say is for a reader of the device's language.
void showLanguage(container.get(SystemInfoProvider).systemLocale).catch(() => {});

function reportCrash(error: unknown): void {
  container.get(TaggedLogger, 'App').logWithIndexing('A screen could not be drawn:', error);
  sendError(error);
}

/** The root component. Nothing below the gate starts before this tab has the rider's data. */
export function App() {
  return (
    <CrashBoundary onCrash={reportCrash}>
      <StorageGate onOpen={({ storage, database }) => bindStorage(container, storage, database)}>
        {() => (
          <ContainerProvider container={container}>{() => <Bootstrapper>{() => <Screens />}</Bootstrapper>}</ContainerProvider>
        )}
      </StorageGate>
    </CrashBoundary>
  );
}

function Screens() {
  return (
    <GestureHandlerRootView style={StyleSheet.absoluteFill}>
      <SafeAreaProvider>
        <TranslationProvider>
          {() => (
            <OverlayProvider>
              <AppRoot />
            </OverlayProvider>
          )}
        </TranslationProvider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}
