/*
 * Draws a round button that slides down over a list while the list is pulled, and asks for a
 * refresh when a long enough pull is let go. One number, `distance`, sets its place, opacity,
 * rotation and icon colour; it follows the pull, or stays at a full pull during a refresh or while
 * the button has the focus. Pulls are read from the list, since the button ignores the pointer,
 * and a keyboard press leads to the same `refresh`.
 */
import { tStr } from '@app/core/translation/tStr';
import { followPull } from '@platform/scroll/followPull';
import { memo, type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { Pressable, type ScrollView, StyleSheet, View } from 'react-native';
import Spinner from '../feedback/Spinner';
import { Icon } from '../icons/Icon';
import { transition } from '../motion/transitions';
import { colors } from '../theme/colors';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

const SIZE = 44;
/** A pull of this length refreshes. The button moves half as far. */
const FULL_PULL = 120;
const LONGEST_PULL = 180;

export interface PullToRefreshProps {
  readonly list: RefObject<ScrollView | null>;
  readonly isRefreshing: boolean;
  readonly onRefresh: () => void;
}

/** A round button hidden above a list. A finger or mouse pulls it down; the keyboard reaches it before the first row. */
export const PullToRefresh = memo(function PullToRefresh({ list, isRefreshing, onRefresh }: PullToRefreshProps) {
  useSubscribeToLanguageChanges();
  // Null means that nobody is pulling, unlike a pull of 0. Only null turns on the settling
  // transition, so the button keeps up with the finger without lag.
  const [pull, setPull] = useState<number | null>(null);
  const [isFocused, setIsFocused] = useState(false);
  // A refresh under way swallows further requests.
  const refresh = () => isRefreshing || onRefresh();
  // An effect event sees the latest `isRefreshing` and `onRefresh`, so the effect below need not
  // follow the list anew when they change.
  const release = useEffectEvent((distance: number) => {
    setPull(null);
    if (distance >= FULL_PULL) refresh();
  });
  useEffect(() => followPull(list.current, { onPull: setPull, onRelease: (distance) => release(distance) }), [list]);

  const distance = isRefreshing || isFocused ? FULL_PULL : Math.min(pull ?? 0, LONGEST_PULL);
  // A pull of 0 gives -44, the button's full height above the edge; 120 gives 16 and full opacity;
  // 180 or more stops at 46.
  const place = { opacity: Math.min(1, distance / FULL_PULL), transform: [{ translateY: distance / 2 - SIZE }] };
  return (
    <Pressable
      role="button"
      aria-label={tStr('Refresh')}
      aria-busy={isRefreshing}
      onPress={refresh}
      onFocus={() => setIsFocused(true)}
      onBlur={() => setIsFocused(false)}
      style={[styles.button, pull === null && styles.settling, place]}
    >
      {isRefreshing ? (
        <Spinner size={20} />
      ) : (
        <View style={{ transform: [{ rotate: `${distance / FULL_PULL}turn` }] }}>
          <Icon name="refresh" size={20} color={distance >= FULL_PULL ? 'red2' : 'grey9'} allowFontScaling={false} />
        </View>
      )}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    zIndex: 1,
    alignSelf: 'center',
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: SIZE / 2,
    backgroundColor: colors.grey5,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.6)',
    pointerEvents: 'none',
  },
  settling: transition('transform, opacity', 200),
});
