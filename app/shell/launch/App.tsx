/*
 * Nests the conditions for starting from the outside in: a secure address, a boundary for crashes,
 * the claim on storage, the container and the bootstrapper. Most layers take a function as their
 * child, so that what is inside is not created along with the layer itself. The screens come last,
 * inside the providers for safe areas, translations and overlays.
 */
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { TranslationProvider } from '@app/components/translation/TranslationProvider';
import type { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { sendError } from '@app/core/logging/errorReports';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { isSecureContext } from '@platform/page/page';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AppRoot } from './AppRoot';
import { Bootstrapper } from './Bootstrapper';
import { CrashBoundary } from './CrashBoundary';
import { InsecureAddress } from './InsecureAddress';
import type { StorageClaim } from './StorageClaim';
import { StorageGate } from './StorageGate';

export interface AppProps {
  readonly claim: StorageClaim;
  readonly container: Container;
}

/** The root component. Nothing below the gate starts before this tab has the rider's data. */
export function App({ claim, container }: AppProps) {
  const reportCrash = (error: unknown) => {
    // Taken from the container directly, because the boundary lies outside the provider that hands
    // it to components.
    container.get(TaggedLogger, 'App').logWithIndexing('A screen could not be drawn:', error);
    sendError(error);
  };
  // Checked before anything else is drawn, so at an insecure address the storage gate is never
  // reached.
  if (!isSecureContext()) return <InsecureAddress />;
  return (
    <CrashBoundary onCrash={reportCrash}>
      <StorageGate claim={claim}>
        {() => (
          <ContainerProvider container={container}>
            {() => <Bootstrapper>{() => <Screens />}</Bootstrapper>}
          </ContainerProvider>
        )}
      </StorageGate>
    </CrashBoundary>
  );
}

/**
 * The overlay provider is inside the translations, so overlays can be translated like the screens.
 */
function Screens() {
  return (
    <SafeAreaProvider>
      <TranslationProvider>
        {() => (
          <OverlayProvider>
            <AppRoot />
          </OverlayProvider>
        )}
      </TranslationProvider>
    </SafeAreaProvider>
  );
}
