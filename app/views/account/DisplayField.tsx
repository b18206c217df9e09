import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';

export interface DisplayFieldProps {
  readonly label: string;
  readonly value?: string;
  readonly placeholder: string;
}

/** Looks like a text field, but only shows a value that is edited in a panel. */
export function DisplayField({ label, value, placeholder }: DisplayFieldProps) {
  return (
    <View style={styles.frame}>
      <CapsLabel text={`${label} `} level="small" numberOfLines={1} style={styles.label} />
      <BodyText text={value || placeholder} color={value ? 'grey12' : 'grey7'} style={styles.value} />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { borderWidth: 1, borderRadius: 2, borderColor: colors.grey6, paddingVertical: 12, paddingHorizontal: 16 },
  label: { marginBottom: 8 },
  // A text field's line is this high, so the two stand level.
  value: { lineHeight: 20 },
});
