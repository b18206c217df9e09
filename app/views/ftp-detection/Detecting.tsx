/*
 * Shows rising bars for a fixed time and then calls `onDone`. The timer alone decides when that
 * happens; it does not wait for the animation or for any detection.
 */
import { arrival } from '@app/components/motion/transitions';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { prefersReducedMotion } from '@platform/device/motion';
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';
import { StepPage } from './StepPage';

/**
 * In milliseconds. Without motion to watch, the page is shown for a shorter time.
 */
const DURATION = prefersReducedMotion ? 1000 : 2600;
/** Three blocks of training, each ending in an easy week. The last bar is the new FTP. */
const HEIGHTS = [28, 38, 48, 24, 44, 56, 68, 34, 62, 76, 90, 46, 120];
/**
 * The last of the 13 bars starts after 12 × 140 = 1680 and rises for 500. It is done at 2180,
 * before the 2600 are over.
 */
const STAGGER = 140;

/** A short animation before the result, in which bars for the weeks of training appear. */
export function Detecting({ onDone }: { readonly onDone: () => void }) {
  useSubscribeToLanguageChanges();
  // Lets the timer call the latest `onDone` without being restarted when the parent passes a new
  // function.
  const finish = useEffectEvent(onDone);
  useEffect(() => {
    const timer = setTimeout(() => finish(), DURATION);
    // Leaving the page early must cancel the timer, or `onDone` would still be called.
    return () => clearTimeout(timer);
  }, []);
  const bars = (
    <View aria-hidden style={styles.bars}>
      {HEIGHTS.map((height, index) => (
        <View key={index} style={[styles.bar, RISES[index], { height }, index === HEIGHTS.length - 1 && styles.last]} />
      ))}
    </View>
  );
  return (
    <StepPage picture={bars} title={tStr('Detecting Your FTP…')} text={tStr('We are looking at your recent rides.')} />
  );
}

/**
 * Built once for the module, as the delays depend only on the index. `Detecting` may stand above
 * it, because it reads the array only when it renders.
 */
const RISES = HEIGHTS.map(
  (_, index) => StyleSheet.create({ rise: arrival({ transform: 'scaleY(0)' }, 500, 'ease-out', index * STAGGER) }).rise,
);

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'flex-end', gap: 6, marginBottom: 16 },
  bar: { width: 12, borderRadius: 2, backgroundColor: colors.grey6, transformOrigin: 'bottom' },
  last: { backgroundColor: colors.red2 },
});
