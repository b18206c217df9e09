/*
 * Shows a single zone as a line of text behind a small coloured square, and supplies that square
 * and a general levels icon for use elsewhere. Names, colours and number format come from the
 * zones module, so a zone looks the same here as in the charts.
 */
import { BodyText } from '@app/components/text/BodyText';
import { colors, type ColorName, keepsColors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import type { ProgressionId } from '@app/core/enumerations';
import { StyleSheet, View } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { formatRungmark, getProgressionColor, getProgressionNameFromId } from './zones';

export interface ProgressionInfoProps {
  readonly progressionId?: ProgressionId | null;
  readonly rungmark?: number | null;
  readonly variant?: 'card' | 'details';
}

/** A zone with a level, as "Threshold 4.5", marked with the zone's colour. */
export function ProgressionInfo({ progressionId, rungmark, variant = 'card' }: ProgressionInfoProps) {
  useSubscribeToLanguageChanges();
  // The language subscription stands above this return because hooks must run in the same order on
  // every render.
  if (!progressionId) return null;
  const level = typeof rungmark === 'number' ? formatRungmark(rungmark) : '';
  // Either half may be missing: without a level only the name is left, and a zone without a name
  // leaves only the level. A level of 0 is still written, since the check above is for a number
  // and not for a truthy value.
  const text = [getProgressionNameFromId(progressionId), level].filter(Boolean).join(' ');
  if (!text) return null;
  const isCard = variant === 'card';
  return (
    <View style={styles.line}>
      <ZoneMark progressionId={progressionId} />
      <BodyText
        text={text}
        level={isCard ? 'micro' : 'small'}
        numberOfLines={1}
        allowFontScaling={!isCard}
        accessibilityLabel={`${text}, `}
        testID={isCard ? 'workoutZone' : `ridegrade:${level}`}
        style={[styles.text, isCard && styles.onCard]}
      />
    </View>
  );
}

/** Stands before a zone's name, wherever one is shown. */
export function ZoneMark({ progressionId }: { readonly progressionId: ProgressionId }) {
  // A zone without a colour of its own gets the grey that getProgressionColor falls back to.
  return <View style={[styles.mark, { backgroundColor: getProgressionColor(progressionId) }]} />;
}

/** The symbol of fitness levels as a whole. */
export function ProgressionIcon({
  size = 16,
  color = 'grey12',
}: {
  readonly size?: number;
  readonly color?: ColorName;
}) {
  // Hidden from screen readers, so text beside the icon has to carry the meaning.
  return (
    <Svg viewBox="0 0 16 16" width={size} height={size} aria-hidden>
      <Path d="M2.5 3h11M2.5 8h5M2.5 13h8" stroke={colors[color]} strokeWidth={3} strokeLinecap="round" />
    </Svg>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  mark: { ...keepsColors, width: 8, height: 8, marginRight: 6, borderRadius: 2 },
  text: { fontVariant: ['tabular-nums'] },
  onCard: { lineHeight: 14 },
});
