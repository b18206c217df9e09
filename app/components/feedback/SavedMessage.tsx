/*
 * Confirms a save with a tick and a word, takes the focus when it appears, and fades out after a
 * while.
 */
import { tStr } from '@app/core/translation/tStr';
import { keepFocus } from '@platform/focus/layerFocus';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { AnimateOpacity } from '../motion/AnimateOpacity';
import { BodyText } from '../text/BodyText';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';
import { CircleCheckmark } from './CircleCheckmark';

/**
 * In milliseconds, counted by the outer animation as its delay.
 */
const SHOWN_FOR = 3000;

export function SavedMessage() {
  useSubscribeToLanguageChanges();
  const view = useRef<View>(null);
  // The button that saved is often disabled from now on, and has lost the focus.
  useEffect(() => keepFocus(view.current), []);
  // The two animations are nested so that the delayed fade-out has an opacity of its own, apart
  // from the inner one. A tabIndex of -1 lets code focus the row without making it a stop for the
  // Tab key.
  return (
    <AnimateOpacity direction="fade-out" delay={SHOWN_FOR}>
      <AnimateOpacity>
        <View ref={view} role="status" tabIndex={-1} style={styles.row}>
          <CircleCheckmark style={styles.icon} />
          <BodyText text={tStr({ id: 'Saved' })} level="micro" testID="savedMessage" />
        </View>
      </AnimateOpacity>
    </AnimateOpacity>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', marginRight: 16, outlineWidth: 0 },
  icon: { marginRight: 8 },
});
