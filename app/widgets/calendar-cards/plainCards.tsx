/*
 * Draws two cards that need no workout: the one-line notice of a day without plans, and a grey
 * placeholder shaped like a workout's card. Both take their heights from `cardHeights` and not
 * from their content, because the calendar computes the positions of its rows beforehand. Neither
 * reads stored data; what they show follows from props, language and window width.
 */
import { Card } from '@app/components/feedback/Card';
import { SkeletonContent } from '@app/components/feedback/SkeletonContent';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { CARD_PADDING, MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { EMPTY_DAY_HEIGHT, ITEM_SPACING, WORKOUT_HEIGHT } from './cardHeights';
import { CARD_PICTURE } from './CardRow';

interface EmptyDayCardProps {
  /**
   * Without a handler the card is disabled, so it gives no response to a press.
   */
  readonly onDateItemPress?: () => void;
  /** The device does not know yet whether the day is empty. */
  readonly isDownloading?: boolean;
}

/**
 * While the day is downloading the text is an ellipsis, because "No planned activities." could
 * turn out to be false a moment later.
 */
export function EmptyDayCard({ onDateItemPress, isDownloading }: EmptyDayCardProps) {
  // The component is not an observer, so it subscribes here to have its text follow a change of
  // language.
  useSubscribeToLanguageChanges();
  return (
    // The day's date cell does the same, so the keyboard stops there only.
    <Card onPress={onDateItemPress} disabled={!onDateItemPress} focusable={false} style={styles.empty}>
      <BodyText
        text={isDownloading ? '…' : tStr('No planned activities.')}
        level="small"
        color="grey7"
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
      />
    </Card>
  );
}

/**
 * The limit is inclusive: a window exactly 320 wide counts as narrow.
 */
const NARROW_SCREEN = 320;

/** Stands in for a workout's card while its data load. */
export function LoadingCard() {
  // The hook renders again when the window is resized or turned. A narrow window has a title bar
  // of 80 and two values, which take 36 + 8 + 36 = 80. A wider one has 120 and three values, which
  // take 3 × 36 + 2 × 8 = 124.
  const isNarrow = useWindowDimensions().width <= NARROW_SCREEN;
  return (
    <View style={styles.loading}>
      <SkeletonContent>
        <View style={styles.picture} />
      </SkeletonContent>
      <View style={styles.lines}>
        <SkeletonContent>
          <View style={{ width: isNarrow ? 80 : 120, height: 16 }} />
        </SkeletonContent>
        <SkeletonContent containerStyle={styles.values}>
          <View style={styles.value} />
          <View style={styles.value} />
          {!isNarrow && <View style={styles.value} />}
        </SkeletonContent>
      </View>
    </View>
  );
}

/**
 * The height of `loading` grows with the text size, but the bars inside it are fixed. They need 16
 * + 16 + 24 = 56, which fits even the smallest height of 89. `empty` has no margin below it,
 * unlike `loading`.
 */
const styles = StyleSheet.create({
  empty: {
    height: EMPTY_DAY_HEIGHT,
    justifyContent: 'center',
    paddingHorizontal: CARD_PADDING,
    backgroundColor: 'transparent',
  },
  loading: {
    height: WORKOUT_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    columnGap: CARD_PADDING,
    marginBottom: ITEM_SPACING,
    paddingHorizontal: CARD_PADDING,
    backgroundColor: colors.grey3,
  },
  picture: CARD_PICTURE,
  lines: { rowGap: 16 },
  values: { flexDirection: 'row', columnGap: 8 },
  value: { width: 36, height: 24 },
});
