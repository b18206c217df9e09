import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { StyleSheet, View } from 'react-native';

/** A sum beside the name of a plan's week. */
export function WeekTotal({ value, label }: { readonly value: string | number; readonly label: string }) {
  return (
    <View style={styles.total}>
      <BodyText level="small" weight="semibold" color="grey15" text={String(value)} />
      <CapsLabel level="small" color="grey7" text={label} />
    </View>
  );
}

const styles = StyleSheet.create({
  total: { flexDirection: 'row', alignItems: 'baseline', gap: 4 },
});
