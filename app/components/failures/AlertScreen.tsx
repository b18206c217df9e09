import type { ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { BodyText } from '../text/BodyText';
import { Heading } from '../text/Heading';
import { colors } from '../theme/colors';

export interface AlertScreenProps {
  readonly symbol: ReactNode;
  readonly title: string;
  readonly text: string;
  /** Gives it the lighter surface of a layer, so that it stands out from the screen around it. */
  readonly isRaised?: boolean;
  /** The buttons, from the one to press first. */
  readonly children: ReactNode;
}

/** Stands in place of the application, a screen or a layer. It says why, and what the rider can do about it. */
export function AlertScreen({ symbol, title, text, isRaised = false, children }: AlertScreenProps) {
  return (
    <ScrollView role="alert" style={[styles.screen, isRaised && styles.raised]} contentContainerStyle={styles.content}>
      {symbol}
      <Heading level="4" text={title} style={styles.text} />
      <BodyText level="large" text={text} style={styles.text} />
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.grey1 },
  raised: { backgroundColor: colors.grey3 },
  // Large text may need more than the screen.
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 32 },
  text: { textAlign: 'center', maxWidth: 440 },
});
