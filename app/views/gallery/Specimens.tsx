import { CapsLabel } from '@app/components/text/CapsLabel';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export interface SpecimensProps {
  readonly title: string;
  /** One below the other, at full width. */
  readonly stacked?: boolean;
  readonly children: ReactNode;
}

/** The states of one piece, side by side. */
export function Specimens({ title, stacked = false, children }: SpecimensProps) {
  return (
    <View style={styles.group}>
      <CapsLabel text={title} color="grey9" />
      <View style={stacked ? styles.stack : styles.row}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  group: { gap: 12 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 20, rowGap: 24 },
  stack: { gap: 16, maxWidth: 420 },
});
