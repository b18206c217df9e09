import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';

export interface DisplayFieldProps {
  readonly label?: string;
  readonly value?: string;
  readonly placeholder: string;
  readonly numberOfLines?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly inputStyle?: StyleProp<TextStyle>;
}

/** Looks like a text field and is changed elsewhere: what it stands in leads there. */
export function DisplayField({ label, value, placeholder, numberOfLines, style, inputStyle }: DisplayFieldProps) {
  const height = numberOfLines ? { minHeight: numberOfLines * 16 + 20 } : null;
  return (
    <View style={[styles.frame, style]}>
      {label ? <CapsLabel text={label} level="small" numberOfLines={1} style={styles.label} /> : null}
      <BodyText text={value || placeholder} color={value ? 'grey12' : 'grey7'} style={[height, inputStyle]} />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { borderWidth: 1, borderRadius: 2, borderColor: colors.grey6, paddingVertical: 12, paddingHorizontal: 16 },
  label: { marginBottom: 8 },
});
