/*
 * Draws the header band of a calendar week: its title on the left and its totals on the right. The
 * week summary comes in as `item` and goes to two render functions, which are `hoursOf` and
 * `tssOf` unless the caller passes others. Both build their strings with the formatters of
 * `weekTexts` and hand them to `Total`, which lays out the figures and carries a separate sentence
 * for screen readers. The band has a fixed height, so its texts must stay within the limit on text
 * scaling that the height was computed with.
 */
import { LAYOUT_MAX_WIDTH } from '@app/components/layout/MaxWidthLayout';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { tStr } from '@app/core/translation/tStr';
import type { WeekSummary } from '@app/domain/calendar/calendarItems';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { WEEK_HEADER_HEIGHT } from './cardHeights';
import { formatWeekDuration, formatWeekDurationForScreenReader, formatWeekTss } from './weekTexts';

export interface WeekCardProps {
  readonly item: WeekSummary;
  readonly height?: number;
  /** These two replace the usual totals. */
  readonly renderDurations?: (item: WeekSummary) => ReactNode;
  readonly renderTss?: (item: WeekSummary) => ReactNode;
  readonly testID?: string;
}

/** A week's number, with what was done in it against what was planned. */
export const WeekCard = observer(function WeekCard(props: WeekCardProps) {
  // The defaults apply to undefined alone. A caller that wants no total at all can pass a function
  // that returns null, whereas leaving the prop out brings back the usual figures.
  const { item, height = WEEK_HEADER_HEIGHT, renderDurations = hoursOf, renderTss = tssOf, testID } = props;
  // ISO weeks are counted from the first one that holds a Thursday of the year, so a week that
  // starts on 30 December can be "Week 1". The band then shows 1 and not 53.
  const title = tStr({ id: 'Week {weekNumber}', values: { weekNumber: String(item.startDate.isoWeek()) } });
  return (
    <View role="group" aria-label={title} testID={testID} style={[styles.band, { height }]}>
      <View style={styles.row}>
        <BodyText text={title} {...small} weight="semibold" color="grey14" numberOfLines={1} style={styles.title} />
        <View style={styles.totals}>
          {renderDurations(item)}
          {renderTss(item)}
        </View>
      </View>
    </View>
  );
});

/**
 * The spoken and the visible text treat a missing plan differently: the sentence says "0 hours",
 * while the figure is a dash.
 */
function hoursOf({ relativeWeek, actualHours, plannedHours }: WeekSummary) {
  const spoken = tStr({
    id: 'Completed: {actualDurationForScreenReader}. Planned: {plannedDurationForScreenReader}.',
    values: {
      actualDurationForScreenReader: formatWeekDurationForScreenReader(actualHours, '0 hours'),
      plannedDurationForScreenReader: formatWeekDurationForScreenReader(plannedHours, '0 hours'),
    },
  });
  // A future week has null here, so `Total` leaves out the slash too. With 5 h 30 min done of 7 h
  // planned, a past week reads "5:30 / 7:00" and a future one "7:00".
  const actual = relativeWeek === 'future' ? null : formatWeekDuration(actualHours, '0:00');
  return (
    <Total actual={actual} planned={formatWeekDuration(plannedHours, '-')} label={tStr('Hours')} spoken={spoken} />
  );
}

function tssOf({ relativeWeek, actualTss, plannedTss }: WeekSummary) {
  const spoken = tStr({
    id: 'Completed: {actualTssForScreenReader} TSS. Planned: {plannedTssForScreenReader} TSS.',
    values: {
      actualTssForScreenReader: formatWeekTss(actualTss, '0'),
      plannedTssForScreenReader: formatWeekTss(plannedTss, '0'),
    },
  });
  // A TSS of 0 and a missing one both read "0" here, but in the planned figure 0 stays "0" and
  // null becomes a dash.
  const actual = relativeWeek === 'future' ? null : formatWeekTss(actualTss, '0');
  return <Total actual={actual} planned={formatWeekTss(plannedTss, '-')} label="TSS" spoken={spoken} />;
}

interface TotalProps {
  /**
   * Null drops the figure together with its slash. An empty string would not do so, because
   * `Total` compares with null, and " / 7:00" would remain.
   */
  readonly actual: string | null;
  readonly planned: string;
  readonly label: string;
  readonly spoken: string;
}

/**
 * The label belongs to the outer box because the visible "5:30 / 7:00" does not tell which figure
 * is done and which is planned.
 */
function Total({ actual, planned, label, spoken }: TotalProps) {
  return (
    <View role="img" aria-label={spoken} style={styles.total}>
      <BodyText {...small} color="grey9" style={styles.figures}>
        {actual !== null && <BodyText text={actual} {...small} weight="bold" color="grey15" style={styles.figures} />}
        {actual === null ? planned : ` / ${planned}`}
      </BodyText>
      <CapsLabel text={label} level="small" color="grey7" maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL} />
    </View>
  );
}

/**
 * `as const` keeps 'small' a literal type when the object is spread into the text props. The
 * components above read this constant when they render, by which time the module has been
 * evaluated.
 */
const small = { level: 'small', maxFontSizeMultiplier: MAX_TEXT_SCALING_FACTOR_SMALL } as const;

/**
 * The automatic left margin of `totals` keeps them at the right edge even after they wrap below
 * the title. Tabular digits have equal widths, so figures line up from one week to the next.
 */
const styles = StyleSheet.create({
  band: {
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: colors.grey4,
    backgroundColor: colors.grey2,
  },
  row: {
    width: '100%',
    maxWidth: LAYOUT_MAX_WIDTH,
    // A narrow screen has the totals below the title, and the band has room for both lines.
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    columnGap: 16,
    paddingHorizontal: 16,
  },
  title: { flexGrow: 1, lineHeight: 18 },
  totals: { flexDirection: 'row', alignItems: 'baseline', columnGap: 16, marginLeft: 'auto' },
  total: { flexDirection: 'row', alignItems: 'baseline', columnGap: 5 },
  figures: { lineHeight: 18, fontVariant: ['tabular-nums'] },
});
