/*
 * Draws a row of tabs and the single tab in it. Neither remembers a selection: the caller passes
 * isSelected to each tab and changes it in its own onPress. Other props are spread after the
 * defaults and can replace them, whereas style is added to the built-in styles.
 */
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View, type ViewProps } from 'react-native';

/** A row of tabs. */
export function Navigator({ style, ...rest }: ViewProps) {
  return <View role="tablist" {...rest} style={[styles.row, style]} />;
}

export interface NavigatorButtonProps extends TouchableOpacityProps {
  readonly text: string;
  readonly isSelected: boolean;
}

export function NavigatorButton({ text, isSelected, style, ...rest }: NavigatorButtonProps) {
  return (
    <TouchableOpacity
      role="tab"
      aria-selected={isSelected}
      activeOpacity={0.6}
      {...rest}
      style={[styles.tab, isSelected && styles.selected, style]}
    >
      <Heading text={text} level="8" role="none" color={isSelected ? 'grey15' : 'grey7'} numberOfLines={1} />
    </TouchableOpacity>
  );
}

/**
 * A tab has its bottom border of 2 even when unselected, only transparent, so selecting it changes
 * a colour and moves nothing. The top padding of 2 balances that border and keeps the text
 * centred.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'stretch' },
  tab: {
    minHeight: MIN_TOUCH_SIDE,
    paddingHorizontal: 16,
    paddingTop: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 2,
    borderBottomColor: 'transparent',
    outlineOffset: -4,
  },
  selected: { borderBottomColor: colors.red },
});
