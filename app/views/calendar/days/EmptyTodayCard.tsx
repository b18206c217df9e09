/*
 * Fills today's place in the calendar when nothing is scheduled, with a short message and a button
 * to add an activity. The card and its button call the same callback, and the layout depends on
 * whether the device is a tablet.
 */
import ThemedButton from '@app/components/buttons/ThemedButton';
import { Heading } from '@app/components/text/Heading';
import { CARD_PADDING, MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { EMPTY_TODAY_HEIGHT } from '@app/widgets/calendar-cards/cardHeights';
import { cardFrame } from '@app/widgets/calendar-cards/CardRow';
import { isTablet } from '@platform/device/startFlags';
import { Pressable, StyleSheet } from 'react-native';

/** A finger may press anywhere on the card. The keyboard and the screen reader have its button. */
export function EmptyTodayCard({ onDateItemPress }: { readonly onDateItemPress: () => void }) {
  useSubscribeToLanguageChanges();
  // On a tablet the message takes one line beside the button. On a phone it may take two lines
  // above a button of full width. Text scaling is limited because the card's height is fixed and
  // cannot grow with larger text.
  return (
    <Pressable tabIndex={-1} onPress={onDateItemPress} style={[styles.card, isTablet && styles.row]}>
      <Heading
        level="8"
        role="none"
        text={tStr('No activities scheduled today.')}
        numberOfLines={isTablet ? 1 : 2}
        maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
        style={isTablet ? styles.beside : styles.above}
      />
      <ThemedButton
        variant="primary"
        level="medium"
        stretch={isTablet ? undefined : 'fullWidth'}
        text={tStr('Add Activity')}
        allowFontScaling={false}
        isScrollable
        onPress={onDateItemPress}
      />
    </Pressable>
  );
}

/**
 * heightAdjustment adds the difference between this card's height and the plain empty card's. If
 * they were 100 and 60, the day would count 60 and then 40 more, so a card with another height
 * would not match its row.
 */
const styles = StyleSheet.create({
  card: {
    ...cardFrame,
    height: EMPTY_TODAY_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    gap: CARD_PADDING,
    paddingHorizontal: CARD_PADDING,
  },
  row: { flexDirection: 'row' },
  beside: { flex: 1 },
  above: { textAlign: 'center' },
});
