import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export interface AlertScreenProps {
  readonly symbol: ReactNode;
  readonly title: string;
  readonly text: string;
  /** The buttons, from the one to press first. */
  readonly children: ReactNode;
}

/** Stands in place of the application: says why, and what the rider can do about it. */
export function AlertScreen({ symbol, title, text, children }: AlertScreenProps) {
  return (
    <View role="alert" style={styles.screen}>
      {symbol}
      <Heading level="4" text={title} style={styles.text} />
      <BodyText level="large" text={text} style={styles.text} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 32, backgroundColor: colors.grey1 },
  text: { textAlign: 'center', maxWidth: 440 },
});
