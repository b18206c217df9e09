/*
 * Draws what a picker lists: rows that can be pressed and headings that cannot. A row holds no
 * state and does not use its own `value`; BasicPicker reads it from the props and clones the row
 * with `isSelected` and `onPress` filled in.
 */
import { memo } from 'react';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View, type ViewStyle } from 'react-native';
import { BodyText } from '../text/BodyText';
import { CapsLabel } from '../text/CapsLabel';
import { colors } from '../theme/colors';

/**
 * The separator has this height too, so that it counts as one row when BasicPickerWrapper works
 * out heights and offsets.
 */
export const PICKER_ITEM_HEIGHT = 48;

export type PickerValue = string | number;

export interface PickerItemProps extends TouchableOpacityProps {
  readonly label?: string;
  /**
   * Without it BasicPicker leaves the row alone: a press runs the row's own `onPress`, but selects
   * nothing and does not close the list.
   */
  readonly value?: PickerValue;
  readonly isSelected?: boolean;
  readonly isDisabled?: boolean;
  readonly height?: number;
}

/** One choice of a picker. */
export const PickerItem = memo(function PickerItem(props: PickerItemProps) {
  const {
    label = '',
    value: _value,
    isSelected = false,
    isDisabled = false,
    height = PICKER_ITEM_HEIGHT,
    style,
    children,
    ...rest
  } = props;
  // `rest` comes after the role and the checked state, so that a menu can replace them, but before
  // `disabled` and `style`, which are settled here. Children replace the visible text only; the
  // spoken name and the test id still come from `label`.
  return (
    <TouchableOpacity
      role="radio"
      aria-checked={isSelected}
      accessibilityLabel={label || undefined}
      testID={`pickerItem${label}`}
      {...rest}
      disabled={isDisabled}
      style={[styles.row, { height }, isSelected && styles.selected, isDisabled && styles.dimmed, style]}
    >
      {children ?? (
        <BodyText
          text={label}
          level="small"
          color="grey12"
          weight={isSelected ? 'semibold' : undefined}
          numberOfLines={1}
        />
      )}
    </TouchableOpacity>
  );
});

/** Names the rows that follow. */
export function PickerItemSeparator({ label = '', style }: { readonly label?: string; readonly style?: ViewStyle }) {
  return (
    <View style={[styles.separator, style]}>
      <CapsLabel text={label} level="small" color="grey8" />
    </View>
  );
}

const styles = StyleSheet.create({
  // The list would cut off a focus ring around it. Rows out of sight cost neither layout nor painting.
  row: { justifyContent: 'center', paddingHorizontal: 16, outlineOffset: -2, contentVisibility: 'auto' },
  selected: { backgroundColor: colors.grey2 },
  dimmed: { opacity: 0.4 },
  separator: { height: PICKER_ITEM_HEIGHT, justifyContent: 'flex-end', paddingHorizontal: 16, paddingBottom: 8 },
});
