/*
 * Provides the text pieces of a workout's details: title, subtitle, status and single figures. The
 * status is built on the subtitle, so props given to it pass through both layers down to BodyText.
 * Defaults such as level stand before the spread props, so a caller can replace them.
 */
import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading, type HeadingProps } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { LAYOUT_SPACING } from '@app/components/theme/layoutConstants';
import { FormattedNumber } from '@app/components/translation/FormattedNumber';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

/**
 * The caller's style comes last, so its marginBottom wins over the one set here.
 */
export function WorkoutDetailsTitle({ style, ...rest }: HeadingProps) {
  return <Heading level="6" {...rest} style={[styles.title, style]} />;
}

export function WorkoutDetailsSubtitle(props: BodyTextProps) {
  return <BodyText level="micro" {...props} />;
}

/** Ends in a space, so that a date can follow on the same line. */
export function WorkoutDetailsSubtitleStatus(props: BodyTextProps & { readonly status?: 'scheduled' | 'completed' }) {
  useSubscribeToLanguageChanges();
  const { status, ...rest } = props;
  // Only 'completed' is tested, so a missing status reads as "Scheduled". The text is set after
  // the spread props below, so a text passed by the caller has no effect.
  const text = status === 'completed' ? tStr('Completed') : tStr('Scheduled');
  return <WorkoutDetailsSubtitle weight="bold" {...rest} text={`${text} `} />;
}

export interface DetailsDataGroupProps {
  /**
   * Unless numberFormat is false, a string is turned into a number: '12.5' is formatted as 12.5,
   * but '1:05' would become NaN. An empty string is shown as it is, because Number('') is 0 and
   * would put a figure where there is none.
   */
  readonly metric: number | string;
  readonly label?: string;
  /**
   * Also the key of the matching entry in the style sheet, so the names must stay the same in both
   * places.
   */
  readonly variant?: 'primary' | 'secondary';
  /** A metric that is already a text, as a duration is, passes false. */
  readonly numberFormat?: boolean;
  readonly style?: StyleProp<ViewStyle>;
}

/** One figure above its label. Groups in a row share its width. */
export function DetailsDataGroup(props: DetailsDataGroupProps) {
  const { metric, label, variant = 'primary', numberFormat = true, style } = props;
  return (
    <View style={[styles.group, styles[variant], style]}>
      <BodyText weight="semibold" color="grey15">
        {numberFormat && metric !== '' ? <FormattedNumber value={Number(metric)} /> : metric}
      </BodyText>
      {label ? <CapsLabel text={label} level="small" color="grey7" style={styles.label} /> : null}
    </View>
  );
}

/**
 * On a tablet the primary group gets neither flex nor the black background, because spreading
 * false adds nothing to the style. The secondary group has flex 1 on every device.
 */
const styles = StyleSheet.create({
  title: { marginBottom: 4 },
  group: { height: 60, justifyContent: 'center' },
  primary: { paddingLeft: LAYOUT_SPACING, ...(!isTablet && { flex: 1, backgroundColor: colors.black }) },
  secondary: { flex: 1, paddingLeft: 24, backgroundColor: colors.grey2 },
  label: { lineHeight: 16 },
});
