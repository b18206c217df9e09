import { tStr } from '@app/core/translation/tStr';
import { memo, useState } from 'react';
import { StyleSheet } from 'react-native';
import Button from '../buttons/Button';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

/** Leads the keyboard and the screen reader past a list. It shows only while it has the focus. */
export const SkipList = memo(function SkipList({ onPress }: { readonly onPress: () => void }) {
  useSubscribeToLanguageChanges();
  const [isFocused, setIsFocused] = useState(false);
  return (
    <Button
      type="primary"
      text={tStr('Skip List')}
      onPress={onPress}
      onFocus={() => setIsFocused(true)}
      onBlur={() => setIsFocused(false)}
      style={[styles.button, !isFocused && styles.hidden]}
    />
  );
});

const styles = StyleSheet.create({
  button: { position: 'absolute', zIndex: 1, top: 8, alignSelf: 'center' },
  hidden: { opacity: 0, pointerEvents: 'none' },
});
