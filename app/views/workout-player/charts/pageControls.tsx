import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { PageIndicator } from '@app/components/pager/PageIndicator';
import type { Paging } from '@app/components/pager/Pager';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import type { Ref } from 'react';
import { Pressable, StyleSheet, TouchableOpacity, View } from 'react-native';

interface PageDotsProps extends Paging {
  readonly isDimmed?: boolean;
  readonly dotsRef?: Ref<View>;
}

/** A press on the dots turns the page. */
export function PageDots({ numPages, activePage, turnPage, isDimmed, dotsRef }: PageDotsProps) {
  useSubscribeToLanguageChanges();
  return (
    <Pressable role="button" aria-label={tStr('Next page')} onPress={turnPage} style={styles.dots}>
      <View style={styles.reach} />
      <PageIndicator ref={dotsRef} numPages={numPages} activePage={activePage} disabled={isDimmed} />
    </Pressable>
  );
}

interface StatsToggleButtonProps {
  readonly label: string;
  readonly points: 'left' | 'right';
  readonly onPress: () => void;
}

/** A strip as high as its section, which brings the extended stats and takes them away. */
export function StatsToggleButton({ label, points, onPress }: StatsToggleButtonProps) {
  return (
    <TouchableOpacity role="button" aria-label={label} activeOpacity={0.6} onPress={onPress} style={styles.toggle}>
      <Icon name={`arrow-${points}`} size={16} color="grey12" />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  // The dots lie at the edge of their section, so their touch area can only reach up over its page.
  reach: { ...StyleSheet.absoluteFill, top: 'auto', height: MIN_TOUCH_SIDE },
  dots: { alignSelf: 'center', paddingVertical: 3, paddingHorizontal: 28, outlineOffset: -2 },
  toggle: { width: MIN_TOUCH_SIDE, alignItems: 'center', justifyContent: 'center', outlineOffset: -2 },
});
