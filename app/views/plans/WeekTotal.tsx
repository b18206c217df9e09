/*
 * Sets a value and a small caption side by side on one baseline. A number goes through
 * FormattedNumber, while a string appears just as the caller passes it, which suits a sum that is
 * already formatted.
 */
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { FormattedNumber } from '@app/components/translation/FormattedNumber';
import { StyleSheet, View } from 'react-native';

/** A sum beside the name of a plan's week. */
export function WeekTotal({ value, label }: { readonly value: string | number; readonly label: string }) {
  return (
    <View style={styles.total}>
      <BodyText level="small" weight="semibold" color="grey15">
        {typeof value === 'number' ? <FormattedNumber value={value} /> : value}
      </BodyText>
      <CapsLabel level="small" color="grey7" text={label} />
    </View>
  );
}

const styles = StyleSheet.create({
  total: { flexDirection: 'row', alignItems: 'baseline', gap: 4 },
});
