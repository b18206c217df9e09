/*
 * Draws one column of panels on a tablet and slides it sideways as a whole. It observes the
 * variant's stack in SidePanelService and hands every entry to a TabletPanel, including those that
 * were left and await the cleanup, so that they can fade out. The parent decides where the column
 * stands and what lies in front of it.
 */
import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { keyOf } from '../layers/layerIdentity';
import { panelEasing, transition } from '../motion/transitions';
import { colors } from '../theme/colors';
import type { SidePanelVariant } from './ISidePanelService';
import { panelWidth, SIDE_PANEL_CLOSE_DURATION, SIDE_PANEL_OPEN_DURATION, SidePanelService } from './SidePanelService';
import { TabletPanel } from './TabletPanel';

export interface TabletSidePanelGroupProps {
  readonly panel: SidePanelVariant;
  /** From the right edge of the screen. */
  readonly offset: number;
  readonly zIndex: number;
  readonly hasBorder?: boolean;
  /** Another column lies in front of it. */
  readonly isCovered?: boolean;
}

/** The column of one variant's panels. */
export const TabletSidePanelGroup = observer(function TabletSidePanelGroup(props: TabletSidePanelGroupProps) {
  // The column is fixed at the right edge and only translated: 0 shows it there, panelWidth (320)
  // puts it just beyond the edge, and -320 moves it one column to the left.
  const { panel, offset, zIndex, hasBorder = false, isCovered } = props;
  const { stack, active } = useContainer(SidePanelService).tabletPanels[panel];
  // With no panel open, active is -1 and the slide takes 200 ms instead of 300.
  const slide = active >= 0 ? opening : closing;
  return (
    <View
      inert={isCovered}
      style={[styles.column, hasBorder && styles.border, slide, { zIndex, transform: [{ translateX: offset }] }]}
    >
      {stack.map((screen, index) => (
        <TabletPanel key={keyOf(screen)} index={index} active={active} screen={screen} />
      ))}
    </View>
  );
});

const opening = transition('transform', SIDE_PANEL_OPEN_DURATION, panelEasing);
const closing = transition('transform', SIDE_PANEL_CLOSE_DURATION, panelEasing);

const styles = StyleSheet.create({
  column: { position: 'absolute', top: 0, bottom: 0, right: 0, width: panelWidth, backgroundColor: colors.grey3 },
  border: { borderRightWidth: 1, borderRightColor: colors.grey5 },
});
