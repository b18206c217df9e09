/*
 * Draws the marks of a red or yellow day: an icon, a tint over the parent and a coloured title.
 * The icon and the tint first test the colour with isWarningColor, while the title renders for any
 * colour. Icon and title share the colour names of dlColorName; the tint has its own rgba values.
 */
import { sign } from '@app/components/icons/sign';
import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import type { ColorName } from '@app/components/theme/colors';
import { DayColor } from '@app/core/enumerations';
import { StyleSheet, View } from 'react-native';

interface DayColorProps {
  readonly dlColor?: DayColor | null;
}

/** Green days get no tint and no icon. */
export function isWarningColor(color: DayColor | null | undefined): color is DayColor.Yellow | DayColor.Red {
  return color === DayColor.Yellow || color === DayColor.Red;
}

/**
 * Two-way choice: whatever is not red, null and undefined included, gets the second name. Callers
 * that want no mark on such days must test with isWarningColor first.
 */
export function dlColorName(color: DayColor | null | undefined): ColorName {
  return color === DayColor.Red ? 'annotationTagDark2' : 'annotationTagDark4';
}

export const NoIcon = sign(
  'M24 1a23 23 0 1 0 0 46a23 23 0 0 0 0-46zM14.3 10A17 17 0 0 1 38 33.7zM10 14.3L33.7 38A17 17 0 0 1 10 14.3z',
);
export const CautionIcon = sign(
  'M21.4 4.5a3 3 0 0 1 5.2 0l20.5 36a3 3 0 0 1-2.6 4.5h-41a3 3 0 0 1-2.6-4.5zM21.3 16l.7 15h4l.7-15zM21.3 34.5v5h5.4v-5z',
);

export function DlIcon({ dlColor, size = 16 }: DayColorProps & { readonly size?: number }) {
  if (!isWarningColor(dlColor)) return null;
  // The guard above leaves only yellow and red, so testing for red settles the icon.
  const Sign = dlColor === DayColor.Red ? NoIcon : CautionIcon;
  return <Sign size={size} color={dlColorName(dlColor)} />;
}

/** Tints its parent. */
export function DlWrapper({ dlColor }: DayColorProps) {
  if (!isWarningColor(dlColor)) return null;
  return <View style={[styles.tint, dlColor === DayColor.Red ? styles.redDay : styles.yellowDay]} />;
}

/**
 * The caller's props are spread last, so a color passed in wins over the colour of the day.
 */
export function DlTitle({ dlColor, ...rest }: DayColorProps & BodyTextProps) {
  return <BodyText weight="semibold" color={dlColorName(dlColor)} {...rest} />;
}

const styles = StyleSheet.create({
  tint: { ...StyleSheet.absoluteFill, borderWidth: 2, pointerEvents: 'none' },
  redDay: { backgroundColor: 'rgba(229, 63, 51, 0.1)', borderColor: 'rgba(229, 63, 51, 0.8)' },
  yellowDay: { backgroundColor: 'rgba(250, 200, 0, 0.1)', borderColor: 'rgba(250, 200, 0, 0.8)' },
});
