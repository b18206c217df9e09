import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormDivider } from './FormDivider';

/** Fields one below the other. With a heading they are a section of the form. */
export function FormFields({ heading, children }: { readonly heading?: string; readonly children: ReactNode }) {
  return (
    <View style={styles.column}>
      {heading ? <FormDivider heading={heading} style={styles.divider} /> : null}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 16 },
  divider: { marginTop: 8 },
});
