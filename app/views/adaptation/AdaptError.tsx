import { LayerTitle } from '@app/components/layers/LayerTitle';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';

export function AdaptError() {
  useSubscribeToLanguageChanges();
  return (
    <View style={styles.screen}>
      <LayerTitle level="3" text={tStr('Uh Oh!')} style={styles.text} />
      <BodyText
        text={tStr(
          'It looks like these adaptations are outdated, please restart the app to get the latest version of your training plan.',
        )}
        style={styles.text}
      />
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
