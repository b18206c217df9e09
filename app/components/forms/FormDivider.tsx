/*
 * Draws a form row in which a grey rule fills whatever width an optional heading leaves.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Divider } from '../feedback/Divider';
import { Heading } from '../text/Heading';

export interface FormDividerProps {
  readonly heading?: string;
  readonly style?: StyleProp<ViewStyle>;
}

/** Begins a section of a form. */
export function FormDivider({ heading = '', style }: FormDividerProps) {
  // A missing or empty heading renders nothing, so the rule, with `flex: 1`, then spans the whole
  // row.
  return (
    <View style={[styles.row, style]}>
      {heading ? <Heading level="8" text={heading} style={styles.heading} /> : null}
      <View style={styles.rule}>
        <Divider color="grey6" />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  heading: { marginRight: 16 },
  rule: { flex: 1 },
});
