import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet } from 'react-native';
import { Layer } from '../layers/Layer';
import { LayerLevel } from '../layers/layerStack';
import { transition, useHasArrived } from '../motion/transitions';
import { colors } from '../theme/colors';
import { panelWidth, SIDE_PANEL_CLOSE_DURATION, SIDE_PANEL_OPEN_DURATION, SidePanelService } from './SidePanelService';
import { TabletSidePanelGroup } from './TabletSidePanelGroup';

/** Renders nothing until a panel opens, and again once the last one has slid away. */
export const TabletSidePanels = observer(function TabletSidePanels() {
  const { tabletPanels } = useContainer(SidePanelService);
  return Object.values(tabletPanels).some(({ stack }) => stack.length > 0) && <PanelColumns />;
});

/**
 * Three columns at the right edge. The slide-out opens to the left of the primary panels. The slide-over opens at the
 * edge itself and moves the primary panels to the left, where an open slide-out covers them.
 */
const PanelColumns = observer(function PanelColumns() {
  const panels = useContainer(SidePanelService);
  const { isTabletPrimaryOpen, isTabletSlideOutOpen, isTabletSlideOverOpen, tabletPanels } = panels;
  const isShowing = isTabletPrimaryOpen || isTabletSlideOutOpen || isTabletSlideOverOpen;
  const hasArrived = useHasArrived(isShowing);

  const pressOutside = () => {
    const bottom = tabletPanels.primary.stack[0];
    if (!(isTabletPrimaryOpen && bottom?.config.preventCloseOnPressOutside)) panels.leaveAll();
  };
  const offsetOf = (isOpen: boolean, offset: number) => (isOpen && hasArrived ? offset : panelWidth);
  return (
    <Layer
      level={LayerLevel.SidePanel}
      label={tStr('Details')}
      isOpen={isShowing}
      content={panels.frontPanel ?? panels}
      style={styles.layer}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={tStr('exit side panel')}
        testID="sidePanelBackdrop"
        onPress={pressOutside}
        style={[styles.backdrop, isShowing ? appearing : vanishing, { opacity: hasArrived ? 0.4 : 0 }]}
      />
      <TabletSidePanelGroup
        panel="slideOut"
        offset={offsetOf(isTabletSlideOutOpen, -panelWidth)}
        zIndex={isTabletSlideOverOpen ? 22 : 20}
        hasBorder
      />
      <TabletSidePanelGroup
        panel="primary"
        offset={offsetOf(isTabletPrimaryOpen, isTabletSlideOverOpen ? -panelWidth : 0)}
        zIndex={21}
        hasBorder={isTabletSlideOverOpen}
        isCovered={isTabletSlideOutOpen && isTabletSlideOverOpen}
      />
      <TabletSidePanelGroup panel="slideOver" offset={offsetOf(isTabletSlideOverOpen, 0)} zIndex={23} />
    </Layer>
  );
});

const appearing = transition('opacity', SIDE_PANEL_OPEN_DURATION);
const vanishing = transition('opacity', SIDE_PANEL_CLOSE_DURATION);

const styles = StyleSheet.create({
  // A hidden overflow could be scrolled: a field that is focused while its panel still slides in would move all columns.
  layer: { overflow: 'clip' as 'hidden' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: colors.black, cursor: 'auto' },
});
