import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { BannerGroup } from '../banners/BannerGroup';
import type { PanelEntry } from './SidePanelService';

/** What a panel shows, below the room of the banners that lie over it. */
export const PanelContent = memo(function PanelContent({ screen }: { readonly screen: PanelEntry }) {
  const { component: Content, props } = screen;
  return (
    <View style={styles.column}>
      <BannerGroup spacer />
      <Content {...props} />
    </View>
  );
});

const styles = StyleSheet.create({
  column: { flex: 1 },
});
