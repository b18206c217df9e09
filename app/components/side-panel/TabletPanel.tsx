import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { layerLabel, titleIdOf } from '../layers/layerIdentity';
import { LayerTitleId } from '../layers/LayerTitle';
import { useLayer } from '../layers/useLayer';
import { panelEasing, transition, useHasArrived } from '../motion/transitions';
import { colors } from '../theme/colors';
import { PanelContent } from './PanelContent';
import { type PanelEntry, SIDE_PANEL_CLOSE_DURATION, SIDE_PANEL_OPEN_DURATION } from './SidePanelService';

export interface TabletPanelProps {
  readonly index: number;
  /** The index of the panel that shows. */
  readonly active: number;
  readonly screen: PanelEntry;
}

const SHIFT = 20;

/** A new panel comes in from the right while the one beneath leaves to the left; going back reverses it. */
export function TabletPanel({ index, active, screen }: TabletPanelProps) {
  const view = useRef<View>(null);
  const isCurrent = index === active;
  const hasArrived = useHasArrived(isCurrent);
  useLayer(view, index <= active, isCurrent);

  // Deeper ones are not drawn; a column that closes slides away empty.
  if (active < 0 || Math.abs(index - active) > 1) return null;
  const shift = hasArrived ? 0 : index < active ? -SHIFT : SHIFT;
  const duration = isCurrent ? SIDE_PANEL_OPEN_DURATION : SIDE_PANEL_CLOSE_DURATION;
  return (
    <View
      ref={view}
      role="region"
      aria-label={layerLabel(screen.props)}
      aria-labelledby={titleIdOf(screen)}
      tabIndex={-1}
      inert={!isCurrent}
      style={[
        styles.panel,
        transition('opacity, transform', duration, panelEasing),
        { opacity: hasArrived ? 1 : 0, transform: [{ translateX: shift }] },
      ]}
    >
      <LayerTitleId value={titleIdOf(screen)}>
        <PanelContent screen={screen} />
      </LayerTitleId>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { ...StyleSheet.absoluteFill, outlineStyle: 'none', backgroundColor: colors.grey3 } as object,
});
