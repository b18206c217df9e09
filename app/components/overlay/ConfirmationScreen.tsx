/*
 * Asks the user to confirm or cancel, with an optional title, text and extra element, and replaces
 * the whole question with a loading sign once confirmed. Confirming sets local state and then
 * calls back. Nothing here resets that state, so the loading sign stays until the owner removes
 * the screen. Cancelling leaves the screen as it is and just calls back.
 */
import { tStr } from '@app/core/translation/tStr';
import { type ReactNode, useState } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useClick } from '../analytics/useClick';
import Button from '../buttons/Button';
import { Loading } from '../feedback/Loading';
import { LayerTitle } from '../layers/LayerTitle';
import { BodyText } from '../text/BodyText';
import { colors } from '../theme/colors';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';
import { ConfirmationScreenButtonGroup } from './ConfirmationScreenButtonGroup';

export interface ConfirmationScreenProps {
  readonly title?: string;
  readonly text?: string;
  /** Between the text and the buttons. */
  readonly optionElement?: ReactNode;
  readonly cancelText?: string;
  readonly confirmText?: string;
  /** Its caller closes the overlay, also when what it started fails. */
  readonly onConfirm?: () => void;
  readonly onCancel?: () => void;
  /**
   * Without the cancel button, confirming is the only action that this screen itself offers.
   */
  readonly showCancelButton?: boolean;
  readonly style?: StyleProp<ViewStyle>;
}

export function ConfirmationScreen(props: ConfirmationScreenProps) {
  // The default labels below are looked up during render, so a change of language has to cause a
  // new one.
  useSubscribeToLanguageChanges();
  const {
    title,
    text,
    optionElement,
    cancelText = tStr('Cancel'),
    confirmText = tStr('Confirm'),
    onConfirm,
    onCancel,
    showCancelButton = true,
    style,
  } = props;
  const click = useClick();
  const [isConfirming, setIsConfirming] = useState(false);
  const cancel = click('cancel', () => onCancel?.());
  const confirm = () => {
    // Set before the callback, so that it holds even if the callback throws. The next render
    // removes the buttons, which leaves nothing for a second press.
    setIsConfirming(true);
    onConfirm?.();
  };

  // This early return has to stay below the hooks, which React needs in the same order on each
  // render.
  if (isConfirming)
    return (
      <View style={[styles.screen, style]}>
        <Loading />
      </View>
    );
  // The ternaries turn an empty title or text into null; with a plain && the empty string itself
  // would become a child of the scroll view.
  return (
    <ScrollView style={[styles.screen, style]} contentContainerStyle={styles.content}>
      {title ? <LayerTitle level="6" text={title} style={styles.centred} /> : null}
      {text ? <BodyText level="small" text={text} style={styles.centred} /> : null}
      {optionElement}
      <ConfirmationScreenButtonGroup style={styles.buttons}>
        {showCancelButton && <Button text={cancelText} testID="cancelButton" onPress={cancel} />}
        <Button type="primary" text={confirmText} testID="confirmButton" onPress={confirm} />
      </ConfirmationScreenButtonGroup>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.grey3 },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24, gap: 16 },
  centred: { textAlign: 'center', maxWidth: 480 },
  buttons: { marginTop: 8 },
});
