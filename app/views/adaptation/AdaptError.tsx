/*
 * Tells the rider that the adaptation may not have gone through, and offers a button that closes
 * the modal. The wording leaves the outcome open and points to the calendar, which will show the
 * plan as it stands once the device is online. Nothing is retried from here.
 */
import Button from '@app/components/buttons/Button';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { ModalService } from '@app/components/modal/ModalService';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';

export function AdaptError() {
  useSubscribeToLanguageChanges();
  // The button gets close as a bare function, so close must keep working when it is called without
  // its service in front.
  const modals = useContainer(ModalService);
  return (
    <View style={styles.screen}>
      <LayerTitle level="3" text={tStr('Uh Oh!')} style={styles.text} />
      <BodyText
        text={tStr(
          'Your training plan may not have been adapted. Your calendar will show the latest version of it as soon as you are online.',
        )}
        style={styles.text}
      />
      <Button type="primary" text={tStr('Close')} onPress={modals.close} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
    rowGap: 16,
    padding: 24,
    backgroundColor: colors.grey1,
  },
  text: { maxWidth: 600, textAlign: 'center' },
});
