/*
 * Presentational pieces for the wizard's cards, none of which keeps state. The caller passes
 * `isSelected` and a press handler to each button, and wraps the buttons in the group, which
 * supplies the radio-group container for their `radio` role. The frame style and the label share
 * one padding constant, so the label starts level with the card's content.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import type { ReactNode } from 'react';
import { StyleSheet, type TouchableOpacityProps, View, type ViewStyle } from 'react-native';

const PADDING = isTablet ? 32 : 16;

/** The frame of every card in the wizard. */
export const box: ViewStyle = {
  padding: PADDING,
  borderWidth: 1,
  borderRadius: 2,
  borderColor: colors.grey5,
  backgroundColor: colors.grey3,
};

export interface BoxButtonProps extends TouchableOpacityProps {
  readonly title: string;
  /**
   * Left out only when undefined; an empty string still renders a text element.
   */
  readonly text?: string;
  readonly isSelected: boolean;
}

/** One answer to a question. A press chooses it. */
export function BoxButton({ title, text, isSelected, children, style, ...rest }: BoxButtonProps) {
  // The order matters: `rest` comes after `role` and `aria-checked`, so a caller can override
  // both, while `style` is taken out of it and merged last, so it adds to the frame and the
  // selected look instead of replacing them.
  return (
    <TouchableOpacityScrollable
      role="radio"
      aria-checked={isSelected}
      {...rest}
      style={[box, styles.button, isSelected && styles.selected, style]}
    >
      <Heading level="6" text={title} />
      {text !== undefined && <BodyText level="small" text={text} />}
      {children}
    </TouchableOpacityScrollable>
  );
}

export function BoxGroup({ isRow = false, children }: { readonly isRow?: boolean; readonly children: ReactNode }) {
  return <RadioGroup style={isRow ? styles.row : styles.column}>{children}</RadioGroup>;
}

/** A value above its caption. */
export function BoxFigure({ value, caption }: { readonly value: string; readonly caption: string }) {
  return (
    <View style={styles.figure}>
      <Heading level="7" role="none" text={value} style={styles.digits} />
      <CapsLabel level="small" color="grey7" text={caption} />
    </View>
  );
}

/** Sits on the top edge of the box that it stands in. */
export function RecommendedLabel({ color = 'grey' }: { readonly color?: 'grey' | 'green' }) {
  // `tStr` is read during render, so the label needs this subscription to render again when the
  // language changes.
  useSubscribeToLanguageChanges();
  return (
    <View style={[styles.label, { backgroundColor: color === 'green' ? colors.green : colors.grey6 }]}>
      <CapsLabel level="small" color="white" text={tStr('Recommended')} />
    </View>
  );
}

/**
 * The label straddles the edge: at its minimum height of 20, a `top` of -10 puts half above and
 * half below.
 */
const styles = StyleSheet.create({
  button: { gap: isTablet ? 8 : 4 },
  selected: { borderColor: colors.red2, backgroundColor: colors.grey4 },
  row: { flexDirection: 'row', gap: 12 },
  column: { gap: 12 },
  figure: { flexShrink: 1, gap: 2 },
  digits: { fontVariant: ['tabular-nums'] },
  label: {
    position: 'absolute',
    top: -10,
    left: PADDING,
    minHeight: 20,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 2,
  },
});
