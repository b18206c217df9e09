/*
 * Renders the component of a panel entry inside an error boundary and offers the entry to
 * everything below it through a context. Closing after a failure goes back within the panel's own
 * variant.
 */
import { useContainer } from '@app/core/container/useContainer';
import { createContext, memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { BannerGroup } from '../banners/BannerGroup';
import { ErrorBoundary } from '../failures/ErrorBoundary';
import { keyOf } from '../layers/layerIdentity';
import { type PanelEntry, SidePanelService } from './SidePanelService';

/** The panel around a component. */
export const OpenPanel = createContext<PanelEntry | null>(null);

/** What a panel shows, below the room of the banners that lie over it. */
export const PanelContent = memo(function PanelContent({ screen }: { readonly screen: PanelEntry }) {
  // MobileSidePanel renders again as a finger drags it, but with the same `screen`, so `memo`
  // spares the content that work.
  const { component: Content, props, type } = screen;
  const panels = useContainer(SidePanelService);
  return (
    <View style={styles.column}>
      <BannerGroup spacer />
      <ErrorBoundary key={keyOf(screen)} onClose={() => panels.goBackVariant(type)}>
        <OpenPanel value={screen}>
          <Content {...props} />
        </OpenPanel>
      </ErrorBoundary>
    </View>
  );
});

const styles = StyleSheet.create({
  column: { flex: 1 },
});
