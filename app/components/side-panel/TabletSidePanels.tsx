import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet } from 'react-native';
import { Layer } from '../layers/Layer';
import { LayerLevel } from '../layers/layerStack';
import { transition } from '../layers/motion';
import { colors } from '../theme/colors';
import { panelWidth, SIDE_PANEL_CLOSE_DURATION, SIDE_PANEL_OPEN_DURATION, SidePanelService } from './SidePanelService';
import { TabletSidePanelGroup } from './TabletSidePanelGroup';

/**
 * Three columns at the right edge. The slide-out opens to the left of the primary panels; the slide-over takes the edge
 * and pushes the primary panels there, under an open slide-out.
 */
export const TabletSidePanels = observer(function TabletSidePanels() {
  const panels = useContainer(SidePanelService);
  const { isTabletPrimaryOpen, isTabletSlideOutOpen, isTabletSlideOverOpen, tabletPanels } = panels;
  const isShowing = isTabletPrimaryOpen || isTabletSlideOutOpen || isTabletSlideOverOpen;

  const pressOutside = () => {
    const bottom = tabletPanels.primary.stack[0];
    if (!(isTabletPrimaryOpen && bottom?.config.preventCloseOnPressOutside)) panels.closeAll();
  };
  const offsets = {
    primary: isTabletPrimaryOpen ? (isTabletSlideOverOpen ? -panelWidth : 0) : panelWidth,
    slideOut: isTabletSlideOutOpen ? -panelWidth : panelWidth,
    slideOver: isTabletSlideOverOpen ? 0 : panelWidth,
  };
  return (
    <Layer level={LayerLevel.SidePanel} label={tStr('Details')} isOpen={isShowing} style={styles.layer}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={tStr('exit side panel')}
        testID="sidePanelBackdrop"
        onPress={pressOutside}
        style={[styles.backdrop, isShowing ? appearing : vanishing, { opacity: isShowing ? 0.4 : 0 }]}
      />
      <TabletSidePanelGroup panel="slideOut" offset={offsets.slideOut} zIndex={isTabletSlideOverOpen ? 22 : 20} hasBorder />
      <TabletSidePanelGroup
        panel="primary"
        offset={offsets.primary}
        zIndex={21}
        hasBorder={isTabletSlideOverOpen}
        isCovered={isTabletSlideOutOpen && isTabletSlideOverOpen}
      />
      <TabletSidePanelGroup panel="slideOver" offset={offsets.slideOver} zIndex={23} />
    </Layer>
  );
});

const appearing = transition('opacity', SIDE_PANEL_OPEN_DURATION);
const vanishing = transition('opacity', SIDE_PANEL_CLOSE_DURATION);

const styles = StyleSheet.create({
  layer: { overflow: 'hidden' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: colors.black, cursor: 'auto' },
});
