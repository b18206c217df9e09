/*
 * Small building blocks for showing a plan overview: a section title, a figure with its icon, and
 * the row or stack of the three totals. OverviewFigures passes isViewOnly on to each figure, so
 * arrangement and size change together.
 */
import { Icon, type IconProps } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { StyleSheet, View } from 'react-native';
import type { OverviewData } from './OverviewData';

export function OverviewSectionTitle({ text }: { readonly text: string }) {
  return <Heading level={isTablet ? '6' : '7'} text={text} style={styles.title} />;
}

interface OverviewDataPointProps {
  /**
   * The label arrives complete, with number and translated noun.
   */
  readonly icon: IconProps['name'];
  readonly label: string;
  readonly isViewOnly?: boolean;
}

export function OverviewDataPoint({ icon, label, isViewOnly }: OverviewDataPointProps) {
  // A plan that is only viewed keeps the small size on tablets too. Leaving isViewOnly out counts
  // as false.
  const isLarge = isTablet && !isViewOnly;
  return (
    <View style={styles.point}>
      <Icon name={icon} size={isLarge ? 24 : 16} color="grey12" />
      <BodyText level={isLarge ? 'large' : 'small'} weight="semibold" text={label} />
    </View>
  );
}

/**
 * Gives the noun without the number, so callers put the number in front themselves. In English, 1
 * gives Event, and 0 gives Events.
 */
export const eventsNoun = (totalEvents: number) =>
  tStr({ id: '{totalEvents, plural, one {Event} other {Events}}', values: { totalEvents } });

/** The numbers of a plan's weeks, workouts and events: in a row, or stacked when the plan is only viewed. */
export function OverviewFigures({ data, isViewOnly }: { readonly data: OverviewData; readonly isViewOnly?: boolean }) {
  // The labels are plain strings built while rendering, so a change of language shows only after
  // another render.
  useSubscribeToLanguageChanges();
  const { totalWeeks, totalWorkouts, totalEvents } = data;
  return (
    <View style={isViewOnly ? styles.stack : styles.row}>
      <OverviewDataPoint icon="calendar" label={`${totalWeeks} ${tStr('Weeks')}`} isViewOnly={isViewOnly} />
      <OverviewDataPoint
        icon="bicycle"
        label={`${totalWorkouts} ${tStr('Workouts (after a number)')}`}
        isViewOnly={isViewOnly}
      />
      <OverviewDataPoint icon="race" label={`${totalEvents} ${eventsNoun(totalEvents)}`} isViewOnly={isViewOnly} />
    </View>
  );
}

/**
 * The styles are created once when the module loads.
 */
const styles = StyleSheet.create({
  title: { marginTop: 24, marginBottom: 12 },
  point: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  stack: { gap: 8 },
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: isTablet ? 32 : 20, rowGap: 8 },
});
