/*
 * Draws a radio button as a circle with a dot, followed by its text, the whole row being one press
 * target. It holds no state: the circle follows `isSelected`, so a press changes nothing on screen
 * until the caller passes a new value.
 */
import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { TouchTarget } from '../buttons/TouchTarget';
import { BodyText } from '../text/BodyText';
import { colors } from '../theme/colors';

export interface RadioInputProps {
  readonly text?: string;
  readonly isSelected?: boolean;
  /**
   * Receives the opposite of the current `isSelected`. Pressing a button that is already selected
   * therefore reports false, and a caller that wants one choice to stay selected has to ignore
   * that.
   */
  readonly onIsSelectedChange?: (isSelected: boolean) => void;
  readonly style?: StyleProp<ViewStyle>;
}

export function RadioInput({ text = '', isSelected = false, onIsSelectedChange, style }: RadioInputProps) {
  return (
    <TouchableOpacity
      role="radio"
      aria-checked={isSelected}
      accessibilityLabel={text}
      activeOpacity={0.6}
      onPress={() => onIsSelectedChange?.(!isSelected)}
      style={[styles.row, style]}
    >
      <TouchTarget />
      <View style={[styles.circle, isSelected && styles.selected]}>{isSelected && <View style={styles.dot} />}</View>
      <BodyText level="small" text={text} style={styles.text} />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center' },
  circle: {
    width: 20,
    height: 20,
    marginRight: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 10,
    borderColor: colors.grey11,
  },
  selected: { borderColor: colors.red2 },
  dot: { width: 12, height: 12, borderRadius: 6, backgroundColor: colors.red2 },
  text: { flexShrink: 1 },
});
