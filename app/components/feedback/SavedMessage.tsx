import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';
import { AnimateOpacity } from '../motion/AnimateOpacity';
import { BodyText } from '../text/BodyText';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';
import { CircleCheckmark } from './CircleCheckmark';

const SHOWN_FOR = 3000;

export function SavedMessage() {
  useSubscribeToLanguageChanges();
  return (
    <AnimateOpacity direction="fade-out" delay={SHOWN_FOR}>
      <AnimateOpacity>
        <View role="status" style={styles.row}>
          <CircleCheckmark style={styles.icon} />
          <BodyText text={tStr({ id: 'Saved' })} level="micro" testID="savedMessage" />
        </View>
      </AnimateOpacity>
    </AnimateOpacity>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', marginRight: 16 },
  icon: { marginRight: 8 },
});
