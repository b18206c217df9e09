import { tStr } from '@app/core/translation/tStr';
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Button from '../buttons/Button';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

/** The first control of a list leads the keyboard and the screen reader past it. It shows while it has the focus. */
export const SkipList = memo(function SkipList({ onPress }: { readonly onPress: () => void }) {
  useSubscribeToLanguageChanges();
  const [isFocused, setIsFocused] = useState(false);
  return (
    <View style={styles.top}>
      <Button
        type="primary"
        text={tStr('Skip List')}
        onPress={onPress}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
        style={[styles.button, !isFocused && styles.hidden]}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  // It takes no room, and stays in sight wherever the list is.
  top: { position: 'sticky', zIndex: 1, top: 0, height: 0, alignItems: 'center' } as object,
  button: { marginTop: 8 },
  hidden: { opacity: 0, pointerEvents: 'none' },
});
