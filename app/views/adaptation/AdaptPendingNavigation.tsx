import Button from '@app/components/buttons/Button';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';

const BAR_HEIGHT = 44;
const BAR_BOTTOM = 32;
/** The list leaves this much room after its last day, so that the bar never hides it for good. */
export const NAVIGATION_ROOM = BAR_BOTTOM + BAR_HEIGHT + 24;

interface AdaptPendingNavigationProps {
  /** Counts from 1, and is 0 before the first adapted day. */
  readonly position: number;
  readonly total: number;
  readonly onMove: (position: number) => void;
}

/** Floats over the list, and leads from one adapted day to the next. */
export function AdaptPendingNavigation({ position, total, onMove }: AdaptPendingNavigationProps) {
  useSubscribeToLanguageChanges();
  const arrow = (to: number) =>
    ({
      type: 'basic',
      size: 'medium',
      isSquare: true,
      isDisabled: to < 1 || to > total,
      iconColor: to < 1 || to > total ? 'grey10' : 'grey1',
      style: styles.arrow,
      onPress: () => onMove(to),
    }) as const;
  return (
    <View style={styles.bar}>
      <Button {...arrow(position - 1)} icon="arrow-tail-thick-up" accessibilityLabel={tStr('Previous')} />
      <BodyText
        text={`${tStr('Adaptation')} ${position}/${total}`}
        level="small"
        weight="semibold"
        color="grey1"
        allowFontScaling={false}
      />
      <Button {...arrow(position + 1)} icon="arrow-tail-thick-down" accessibilityLabel={tStr('Next')} />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    zIndex: 1,
    bottom: BAR_BOTTOM,
    alignSelf: 'center',
    width: 240,
    height: BAR_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 4,
    borderRadius: BAR_HEIGHT / 2,
    backgroundColor: colors.white,
    boxShadow: '0 2px 12px rgba(0, 0, 0, 0.7)',
  },
  arrow: { borderWidth: 0, backgroundColor: 'transparent' },
});
