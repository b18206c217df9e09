import { isAndroid } from '@platform/device/startFlags';
import { StyleSheet, View } from 'react-native';
import { Shadow, type ShadowProps } from '../../feedback/Shadow';
import { colors } from '../../theme/colors';
import { givesWayToKeyboard } from '../../theme/layoutConstants';
import { safeArea } from '../../theme/safeArea';

export function SidePanelFooter({ backgroundColor = 'grey3', style, children, ...rest }: Omit<ShadowProps, 'size'>) {
  return (
    <Shadow
      {...rest}
      size={isAndroid ? 'medium' : 'small'}
      backgroundColor={backgroundColor}
      style={[styles.raised, style]}
    >
      <View style={safeArea('Left', 'Right', 'Bottom')}>
        <View style={styles.row}>{children}</View>
      </View>
    </Shadow>
  );
}

/** A fixed space between two buttons. */
export const SidePanelFooterGutter = () => <View style={styles.gutter} />;
/** Stands before a button that deletes, so that a finger on its neighbour cannot reach it. */
export const SidePanelFooterGap = () => <View style={styles.gap} />;
/** Takes the room that the buttons leave. */
export const SidePanelFooterSpacer = () => <View style={styles.spacer} />;

const styles = StyleSheet.create({
  // A shadow hardly shows on a dark panel, and the text that scrolls under the footer would look cut off.
  raised: { ...givesWayToKeyboard, zIndex: 1, borderTopWidth: 1, borderTopColor: colors.grey5 },
  row: {
    flexDirection: 'row',
    // Large text or a long translation would push the last button out of a tablet's panel.
    flexWrap: 'wrap',
    rowGap: 8,
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
  gutter: { width: 8 },
  gap: { width: 24 },
  spacer: { flex: 1, minWidth: 8 },
});
