/*
 * Draws a centred alert with a title, an explanation derived from the failure and a retry button,
 * plus a Continue button when the caller passes a handler for it. It holds no state of its own:
 * what retrying or continuing means is up to the caller.
 */
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';
import { explainFailure } from './explainFailure';

export interface FailureScreenProps {
  /**
   * Anything can be thrown in JavaScript, so the type stays open and explainFailure finds the
   * words.
   */
  readonly failure: unknown;
  /**
   * The default is worked out at each render, so it follows a change of language.
   */
  readonly title?: string;
  readonly onRetry: () => void;
  /** Given where the application works without what failed. */
  readonly onContinue?: () => void;
}

/** Says what stopped the application, and offers to try again. */
export function FailureScreen({ failure, title = tStr('Velantor could not start'), onRetry, onContinue }: FailureScreenProps) {
  // The texts are looked up while rendering, so the screen has to render again when the language
  // changes.
  useSubscribeToLanguageChanges();
  return (
    <View role="alert" style={styles.screen}>
      <Icon name="error-filled" size={48} color="red2" />
      <Heading level="4" text={title} style={styles.text} />
      <BodyText level="large" color="grey12" text={explainFailure(failure)} style={styles.text} />
      <Button type="primary" text={tStr('Try Again')} onPress={onRetry} style={styles.button} />
      {onContinue && <Button type="basic" text={tStr('Continue')} onPress={onContinue} style={styles.button} />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 32, backgroundColor: colors.grey1 },
  text: { textAlign: 'center', maxWidth: 440 },
  button: { alignSelf: 'center' },
});
