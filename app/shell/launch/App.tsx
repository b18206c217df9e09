import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { TranslationProvider } from '@app/components/translation/TranslationProvider';
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { showLanguage } from '@app/core/translation/activeLanguage';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { bindStorage } from '../registrations/bindStorage';
import { configureContainer } from '../registrations/configureContainer';
import { AppRoot } from './AppRoot';
import { Bootstrapper } from './Bootstrapper';
import { StorageGate } from './StorageGate';

const container = configureContainer(new Container());
// Nobody is signed in yet, but what the launch has to say is for a reader of the device's language.
void showLanguage(container.get(SystemInfoProvider).systemLocale).catch(() => {});

/** The root component. Nothing below the gate starts before this tab has the rider's data. */
export function App() {
  return (
    <StorageGate onOpen={({ storage, database }) => bindStorage(container, storage, database)}>
      {() => (
        <ContainerProvider container={container}>
          {() => (
            <Bootstrapper>
              {() => (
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
              )}
            </Bootstrapper>
          )}
        </ContainerProvider>
      )}
    </StorageGate>
  );
}
