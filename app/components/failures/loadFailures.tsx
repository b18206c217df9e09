import { tStr } from '@app/core/translation/tStr';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Button from '../buttons/Button';
import { CenteredEmptyState, type CenteredEmptyStateProps } from '../layout/CenteredEmptyState';
import { BodyText } from '../text/BodyText';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

interface Retry {
  readonly onRetry: () => void;
}

/** Fills a screen, a list or a tab whose content could not be loaded, and offers to try again. */
export function FailedState({ onRetry, ...texts }: Omit<CenteredEmptyStateProps, 'icon' | 'children'> & Retry) {
  useSubscribeToLanguageChanges();
  return (
    <CenteredEmptyState icon="error" {...texts}>
      <Button type="primary" size="small" text={tStr('Try Again')} onPress={onRetry} style={styles.below} />
    </CenteredEmptyState>
  );
}

interface InlineFailureProps extends Retry {
  readonly text: string;
  readonly style?: StyleProp<ViewStyle>;
}

/** Takes the place of one section of a screen, such as a chart, while the rest of the screen goes on working. */
export function InlineFailure({ text, onRetry, style }: InlineFailureProps) {
  useSubscribeToLanguageChanges();
  return (
    <View role="alert" style={[styles.inline, style]}>
      <BodyText text={text} level="small" style={styles.centred} />
      <Button size="small" text={tStr('Try Again')} onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({
  below: { marginTop: 20 },
  inline: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 24 },
  centred: { textAlign: 'center' },
});
