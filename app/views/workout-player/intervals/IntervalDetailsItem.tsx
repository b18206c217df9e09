/*
 * Shows one interval as a card or a list row, with its name, power and duration, and gives screen
 * readers one label for the whole item. `diffIndex` alone decides its state: negative is finished,
 * 0 is current, positive is still to come. The visible text and the label are built separately
 * from the same interval, since "W" and a clock time are made to be read and " watts" and a worded
 * duration to be heard.
 */
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import type { PreviewInterval } from '@app/player/controller/previewIntervals';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { toAccessibilityDuration } from '../stats/spokenDuration';
import { formatDuration } from '../stats/statTexts';
import { intervalPowerText, lengthOf } from './intervalTexts';

interface IntervalDetailsItemProps {
  readonly interval: PreviewInterval;
  /** The item's position, counted from the current interval. */
  readonly diffIndex: number;
  readonly ftp: number;
  /** A card of a horizontal strip, and not a row of a list. */
  readonly isCard: boolean;
  /**
   * The list sets this on one item only, the one before the current interval, and measures it to
   * know where to scroll.
   */
  readonly ref?: Ref<View>;
}

/** The text is large in itself, and a card on a phone has no room for more. */
const [LARGEST_IN_CARD, LARGEST_IN_ROW] = isTablet ? [2, 2] : [1, 1.5];

/**
 * `observer` also memoises, so an item whose props stay the same is not rendered again when the
 * current interval moves on.
 */
export const IntervalDetailsItem = observer(function IntervalDetailsItem(props: IntervalDetailsItemProps) {
  const { interval, diffIndex, ftp, isCard, ref } = props;
  const isExpired = diffIndex < 0;
  // A finished row turns grey, while a finished card stays white and is told apart by its check
  // mark alone.
  const text = {
    level: 'extra-large',
    color: isExpired && !isCard ? 'grey9' : 'white',
    maxFontSizeMultiplier: isCard ? LARGEST_IN_CARD : LARGEST_IN_ROW,
  } as const;
  const power = intervalPowerText(interval, ftp, 'W');
  const duration = tStr({ id: 'for {0}min', values: { 0: formatDuration(lengthOf(interval)) } });
  // Index 1 gives "next", and 3 lies past the array and falls back to "upcoming". Negative values
  // must be caught first, or they would take that fallback too.
  const label = tStr({
    id: '{type} interval: {0}: {1} for {2}',
    values: {
      type: isExpired ? 'expired' : (['current', 'next', 'subsequent'][diffIndex] ?? 'upcoming'),
      0: interval.name,
      1: intervalPowerText(interval, ftp, ' watts'),
      2: toAccessibilityDuration(lengthOf(interval)),
    },
  });
  // Only -1 to 2 are exposed to screen readers. The list clamps to -2 and 3, so both end values
  // stand for hidden items.
  return (
    <View
      ref={ref}
      role="img"
      aria-label={label}
      aria-hidden={diffIndex < -1 || diffIndex > 2}
      style={[styles.item, isCard ? styles.card : styles.row, diffIndex === 0 && styles.current]}
    >
      {isCard ? (
        <>
          <BodyText {...text} weight="bold" text={interval.name} style={styles.cardName} />
          <BodyText {...text} text={power} />
          <BodyText {...text} text={duration} />
        </>
      ) : (
        <BodyText {...text} style={styles.rowText}>
          <BodyText {...text} weight="bold" text={`${interval.name}: `} />
          {`${power} ${duration}`}
        </BodyText>
      )}
      {isExpired && (
        <Icon name="checkmark-thick" color="green1" size={isTablet ? 20 : 16} style={isCard && styles.cardCheck} />
      )}
    </View>
  );
});

/**
 * Also used as the check mark's offset, because an absolutely positioned child ignores its
 * parent's padding.
 */
const PADDING = isTablet ? 20 : 8;

/**
 * Each item has the 3-wide left border, transparent by default, so becoming current changes
 * colours without shifting the text.
 */
const styles = StyleSheet.create({
  item: {
    padding: PADDING,
    borderRadius: 4,
    borderLeftWidth: 3,
    borderColor: 'transparent',
    backgroundColor: colors.grey2,
  },
  current: { borderColor: colors.blue4, backgroundColor: colors.grey4 },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 4, marginBottom: 2 },
  rowText: { flexShrink: 1 },
  card: { flexGrow: 1, justifyContent: 'center', minWidth: isTablet ? 200 : 140, marginRight: 2 },
  cardName: { marginRight: PADDING },
  cardCheck: { position: 'absolute', top: PADDING, right: PADDING },
});
