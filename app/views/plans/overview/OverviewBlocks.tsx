/*
 * Draws a plan as a vertical timeline in which each block has a pill with its phase, a connector
 * and a card. The card's header sums up the block, and expanding it adds the weeks, each with its
 * totals and the days that hold activity cards. The only state is the expanded flag of each card,
 * so blocks open independently of each other. Weeks are mounted only while their block is
 * expanded, so the ride cards inside do not load their workouts before that.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { durationAsTime } from '@app/core/units/clockTexts';
import { getFullCustomPlanVolumeName } from '@app/domain/plans/custom/CustomPlan';
import { DataGroup } from '@app/widgets/workout-card/dataGroups';
import { isTablet } from '@platform/device/startFlags';
import { Fragment, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { WeekTotal } from '../WeekTotal';
import { OverviewActivityCard } from './OverviewActivityCard';
import type { OverviewBlock, OverviewWeek } from './OverviewData';
import { eventsNoun, OverviewSectionTitle } from './overviewParts';

export interface OverviewBlocksProps {
  /**
   * Drawn in the order given. The ids must be unique, because each one keys a block and thereby
   * the expanded state of its card.
   */
  readonly blocks: readonly OverviewBlock[];
  /** Blocks start collapsed, so without this only their headers show. */
  readonly allowCollapse: boolean;
}

/** The timeline of a plan. */
export function OverviewBlocks({ blocks, allowCollapse }: OverviewBlocksProps) {
  useSubscribeToLanguageChanges();
  // The long connector leads from the previous card to the next pill, so the first block has none,
  // and the short one joins a pill to its own card. Three blocks give two long and three short
  // connectors.
  return (
    <View>
      <OverviewSectionTitle text={tStr('Plan Timeline')} />
      {blocks.map((block, index) => (
        <Fragment key={block.id}>
          {index > 0 && <View style={[styles.connector, styles.longConnector]} />}
          <BodyText level="small" weight="semibold" color="grey15" text={block.phaseTitle} style={styles.pill} />
          <View style={styles.connector} />
          <BlockCard block={block} allowCollapse={allowCollapse} />
        </Fragment>
      ))}
    </View>
  );
}

function BlockCard({ block, allowCollapse }: { readonly block: OverviewBlock; readonly allowCollapse: boolean }) {
  const { withLocale } = useDateFormatter();
  // Lives in the card, so a block that is unmounted and shown again starts collapsed.
  const [isExpanded, setIsExpanded] = useState(false);
  const dates = [block.dates.from, block.dates.displayedToDate].map((date) => withLocale(date, 'll'));
  // An empty volume name is dropped before the parts are joined, which leaves the dates alone on
  // the line without a leading separator.
  const details = [getFullCustomPlanVolumeName(block.volumeType), dates.join(' - ')].filter(Boolean);
  return (
    <View style={styles.card} testID="overviewBlock">
      <View style={styles.header}>
        <Heading level="8" text={block.planTitle} style={allowCollapse && styles.besideToggle} />
        <BodyText level="micro" text={details.join(' · ')} />
        <View style={styles.figures}>
          <DataGroup metric={block.numWeeks} label={tStr('Weeks')} />
          <DataGroup metric={block.numWorkouts} label={tStr('Workouts (after a number)')} />
          <DataGroup metric={block.numEvents} label={eventsNoun(block.numEvents)} />
        </View>
        {allowCollapse && (
          <TouchableOpacityScrollable
            accessibilityRole="button"
            accessibilityLabel={block.phaseTitle}
            aria-expanded={isExpanded}
            onPress={() => setIsExpanded(!isExpanded)}
            style={styles.toggle}
          >
            <Icon name={isExpanded ? 'minus' : 'plus'} size={16} color="grey15" />
          </TouchableOpacityScrollable>
        )}
      </View>
      {isExpanded && block.weeks.map((week) => <BlockWeek key={week.weekOf.valueOf()} week={week} />)}
    </View>
  );
}

/**
 * Lists just the days it is given, so the dates may jump, for example from a Monday to a Thursday.
 * Activities have no id common to all their types and one workout could occur twice in a day, so
 * they are keyed by position. That relies on a day's activities keeping their order while they are
 * shown. The stress total is rounded for display only: 312.6 reads 313.
 */
function BlockWeek({ week }: { readonly week: OverviewWeek }) {
  const { withLocale } = useDateFormatter();
  return (
    <View style={styles.week}>
      <View style={styles.weekHeader}>
        <BodyText level="small" weight="bold" color="grey15" text={week.name} style={styles.weekName} />
        <WeekTotal value={Math.round(week.totalTss)} label="TSS" />
        <WeekTotal value={durationAsTime(week.duration)} label={tStr('Hours')} />
      </View>
      {week.weekdays.map(({ id, date, activities }) => (
        <View key={id} style={styles.day}>
          <View style={styles.date}>
            <BodyText level="micro" allowFontScaling={false} text={withLocale(date, 'ddd')} />
            <BodyText
              weight="semibold"
              allowFontScaling={false}
              text={withLocale(date, 'D')}
              style={styles.dayNumber}
            />
          </View>
          <View style={styles.activities}>
            {activities.map((activity, position) => (
              <OverviewActivityCard key={position} activity={activity} />
            ))}
          </View>
        </View>
      ))}
    </View>
  );
}

/**
 * Used for the button and for the space that the title leaves free beside it, so the two stay in
 * step.
 */
const TOGGLE_SIZE = 48;

/**
 * The toggle lies over the top right corner of the header, outside the normal flow, so the title
 * needs a margin to avoid running under it. The header's padding already covers 16 of the 48, and
 * `besideToggle` adds the other 32. A change to that padding has to be made in both places.
 */
const styles = StyleSheet.create({
  connector: { alignSelf: 'center', width: 4, height: 28, backgroundColor: colors.grey5 },
  longConnector: { height: 40 },
  pill: {
    alignSelf: 'center',
    paddingHorizontal: 16,
    paddingVertical: 4,
    borderRadius: 15,
    backgroundColor: colors.grey5,
  },
  card: { borderWidth: 1, borderColor: colors.grey5, borderRadius: 2, backgroundColor: colors.grey2 },
  header: { padding: 16 },
  besideToggle: { marginRight: TOGGLE_SIZE - 16 },
  toggle: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: TOGGLE_SIZE,
    height: TOGGLE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, marginTop: 12 },
  week: { gap: 8, padding: 16, borderTopWidth: 1, borderTopColor: colors.grey5 },
  weekHeader: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
  weekName: { flex: 1 },
  day: { flexDirection: 'row', gap: 12 },
  date: { width: 36, alignItems: 'center' },
  dayNumber: { fontSize: isTablet ? 24 : 18 },
  activities: { flex: 1, gap: 8 },
});
