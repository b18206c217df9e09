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
  /** The buttons, with the primary one first. */
  readonly children: ReactNode;
}

/** Replaces the application, a screen or a layer with a message that says why, and what the rider can do. */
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
