import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';

const LINE = 16;
const INSETS = 20;

export interface DisplayFieldProps {
  readonly label?: string;
  readonly value?: string;
  readonly placeholder: string;
  /** The text takes at least the room of this many lines. */
  readonly numberOfLines?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly inputStyle?: StyleProp<TextStyle>;
}

/** Looks like a text field, but only shows a value that is edited in a panel. */
export function DisplayField(props: DisplayFieldProps) {
  const { label, value, placeholder, numberOfLines, style, inputStyle } = props;
  const minHeight = numberOfLines && numberOfLines * LINE + INSETS;
  return (
    <View style={[styles.frame, style]}>
      {label ? <CapsLabel text={`${label} `} level="small" numberOfLines={1} style={styles.label} /> : null}
      <BodyText
        text={value || placeholder}
        color={value ? 'grey12' : 'grey7'}
        style={[styles.value, { minHeight }, inputStyle]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { borderWidth: 1, borderRadius: 2, borderColor: colors.grey6, paddingVertical: 12, paddingHorizontal: 16 },
  label: { marginBottom: 8 },
  // A text field's line is this high, so the two stand level.
  value: { lineHeight: 20 },
});
