/*
 * Draws one panel of the mobile stack as a layer that slides in from the right and follows a
 * finger that swipes it away. The service says through `active` how many panels are open; one
 * beyond that number stays mounted while it slides out, then has the service clean up. The
 * horizontal position is the full width before arrival, the finger's travel during a drag, and
 * zero at rest.
 */
import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Layer } from '../layers/Layer';
import { layerLabel } from '../layers/layerIdentity';
import { LayerLevel } from '../layers/layerStack';
import { panelEasing, transition, useHasArrived } from '../motion/transitions';
import { UIStore } from '../screen-info/UIStore';
import { colors } from '../theme/colors';
import { PanelContent } from './PanelContent';
import {
  type PanelEntry,
  SIDE_PANEL_CLOSE_DURATION,
  SIDE_PANEL_OPEN_DURATION,
  SidePanelService,
} from './SidePanelService';
import { useSwipeAway } from './useSwipeAway';

export interface MobileSidePanelProps {
  /**
   * The place in the stack, counted from 0.
   */
  readonly index: number;
  /** How many panels are open. */
  readonly active: number;
  readonly screen: PanelEntry;
}

export const MobileSidePanel = observer(function MobileSidePanel({ index, active, screen }: MobileSidePanelProps) {
  const panels = useContainer(SidePanelService);
  const { width } = useContainer(UIStore).screenInfo.dimensions;
  // With two panels open, 0 and 1 are open and 2 is on its way out.
  const isOpen = index < active;
  const hasArrived = useHasArrived(isOpen);
  const panel = useRef<View>(null);
  const isPrevented = screen.config.preventCloseSwipe === true;
  // `travel` is null while no finger drags the panel. A completed swipe leaves the panel's variant
  // through the service.
  const travel = useSwipeAway(panel, { width, isPrevented, onAway: () => panels.leave(screen.type) });

  // The cleanup waits until the closing transition has had its time. Opening again or unmounting
  // cancels the timer, so a panel that returns is not cleaned up by an old one.
  useEffect(() => {
    if (isOpen) return undefined;
    const timer = setTimeout(panels.cleanupMobileAfterAnimation, SIDE_PANEL_CLOSE_DURATION);
    return () => clearTimeout(timer);
  }, [isOpen, panels]);

  // While a finger drags the panel, it follows without a transition.
  const slide = travel === null && (isOpen ? opening : closing);
  // On a screen 390 wide: 390 before arrival, 120 after a drag of 120, and 0 once released in
  // place.
  const position = hasArrived ? (travel ?? 0) : width;
  return (
    <Layer
      level={LayerLevel.SidePanel}
      label={layerLabel(screen.props)}
      isOpen={isOpen}
      content={screen}
      style={styles.layer}
    >
      <View ref={panel} style={[styles.panel, slide, { transform: [{ translateX: position }] }]}>
        <PanelContent screen={screen} />
      </View>
    </Layer>
  );
});

const opening = transition('transform', SIDE_PANEL_OPEN_DURATION, panelEasing);
const closing = transition('transform', SIDE_PANEL_CLOSE_DURATION, panelEasing);

const styles = StyleSheet.create({
  // Unlike a hidden overflow, it cannot be scrolled by a field that is focused while the panel still slides in.
  layer: { overflow: 'clip' as 'hidden' },
  panel: { flex: 1, backgroundColor: colors.grey3 },
});
