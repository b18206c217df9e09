/*
 * Draws a fixed alert that explains why the page cannot be used at its present address and which
 * addresses would work. Browsers treat HTTPS and localhost as secure contexts and withhold
 * Bluetooth and some storage from other pages, so there is no retry button.
 */
import { AlertScreen } from '@app/components/failures/AlertScreen';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet } from 'react-native';

/** Replaces the application on a page that came over plain HTTP. Trying again cannot help there. */
export function InsecureAddress() {
  // Renders the screen again when the language changes, as its texts are looked up during
  // rendering.
  useSubscribeToLanguageChanges();
  return (
    <AlertScreen
      symbol={<Icon name="unlocked" size={48} color="yellow1" />}
      title={tStr('Velantor needs a secure address')}
      text={tStr('At this address the browser will not keep your rides or connect to your trainer.')}
    >
      <BodyText
        style={styles.advice}
        text={tStr(
          'Open an address that begins with https://, or use localhost. On an Android phone, localhost works once the port is forwarded over USB. The README explains both ways.',
        )}
      />
    </AlertScreen>
  );
}

const styles = StyleSheet.create({ advice: { textAlign: 'center', maxWidth: 440 } });
