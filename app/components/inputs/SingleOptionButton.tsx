/*
 * Draws one option as a full-width row with a ring, a dot, its text and whatever children the
 * caller adds after them. Selection shows in the ring, the dot and a lighter or darker surface,
 * all derived from `isSelected`. The press handler arrives with the remaining props, which may
 * also replace the accessibility values set before them.
 */
import { isTablet } from '@platform/device/startFlags';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';
import { BodyText } from '../text/BodyText';
import { colors } from '../theme/colors';

export interface SingleOptionButtonProps extends TouchableOpacityProps {
  readonly text: string;
  readonly isSelected?: boolean;
  readonly isSidePanel?: boolean;
  /** Two options side by side, on a tablet. */
  readonly isTwoColumn?: boolean;
}

/** One choice among several. Its caller keeps which one is selected. */
export function SingleOptionButton(props: SingleOptionButtonProps) {
  const { text, isSelected = false, isSidePanel = false, isTwoColumn = false, children, style, ...rest } = props;
  // Each pair holds the plain surface first and the selected one second. In a side panel both move
  // one step along: a selected option there is grey5 instead of grey4.
  const surfaces = isSidePanel ? (['grey4', 'grey5'] as const) : (['grey3', 'grey4'] as const);
  const surface = { backgroundColor: colors[surfaces[isSelected ? 1 : 0]] };
  // The column style follows the row style so that its fixed width replaces the 100%; without a
  // tablet, `isTwoColumn` has no effect. The dot is always rendered and merely turns from
  // transparent to red.
  return (
    <TouchableOpacity
      activeOpacity={0.6}
      accessibilityRole="radio"
      accessibilityState={{ checked: isSelected }}
      accessibilityLabel={text}
      {...rest}
      style={[styles.row, surface, isTwoColumn && isTablet && styles.column, style]}
    >
      <View style={[styles.ring, isSelected && styles.selectedRing]}>
        <View style={[styles.dot, isSelected && styles.selectedDot]} />
      </View>
      <BodyText text={text} weight="semibold" style={styles.label} />
      {children}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  row: { width: '100%', flexDirection: 'row', alignItems: 'center', padding: 12, borderRadius: 2 },
  column: { width: 224 },
  ring: {
    width: 16,
    height: 16,
    marginRight: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 8,
    borderColor: colors.grey8,
  },
  selectedRing: { borderColor: colors.red2 },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: 'transparent' },
  selectedDot: { backgroundColor: colors.red2 },
  label: { flexShrink: 1 },
});
