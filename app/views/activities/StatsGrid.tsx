/*
 * Lays out labelled figures in rows of three and gives each a spoken form. `StatsGrid` drops the
 * entries without data, turns the rest into `Stat` cells and leaves the rows to `Rows`, which the
 * loading state shares. The first three remaining entries are drawn larger, and in these a text
 * such as "72 / 80" is split so that the part after the slash is smaller. The spoken label is
 * built from the whole figure, before that split.
 */
import { SkeletonContent } from '@app/components/feedback/SkeletonContent';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { paginate } from '@app/core/tools/collections';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { numberFormat } from '@app/core/translation/numberFormat';
import { createDataGroupA11yLabel } from '@app/widgets/workout-card/dataGroups';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export interface StatEntry {
  /**
   * Also the React key and part of the test ID, so labels must be unique within a grid.
   */
  readonly label: string;
  /** A number is written as the member's language does, a text as it is. An entry without data is left out. */
  readonly data: number | string | null | undefined;
  /**
   * Written after the figure with a space between them.
   */
  readonly unit?: string;
  /**
   * Adds the sign and does not scale: 85 becomes "85%".
   */
  readonly percent?: boolean;
}

/**
 * Sets the length of a row, the width of a cell and the number of leading figures, which therefore
 * always fill exactly the first row.
 */
const COLUMNS = 3;

/** The figures of a completed ride or activity. The first three are the ones to read at a glance. */
export function StatsGrid({ entries }: { readonly entries: readonly StatEntry[] }) {
  // Filters before the positions are counted, so if the first entry has no data, the fourth moves
  // up among the leading ones. Zero and empty text count as data.
  const known = entries.filter(({ data }) => data !== null && data !== undefined);
  return (
    <Rows
      hasLead
      cells={known.map((entry, index) => (
        <Stat key={entry.label} {...entry} isLeading={index < COLUMNS} />
      ))}
    />
  );
}

/**
 * The 11 placeholders make rows of 3, 3, 3 and 2. Without `hasLead` the first row is laid out like
 * the others.
 */
export function StatsGridLoading() {
  const cells = Array.from({ length: 11 }, (_, index) => (
    <SkeletonContent key={index} containerStyle={[styles.cell, styles.placeholder]}>
      <View style={{ width: 75, height: 14 }} />
      <View style={{ width: 48, height: 12 }} />
    </SkeletonContent>
  ));
  return <Rows cells={cells} />;
}

/**
 * Shades the second, fourth and further even rows. `hasLead` affects the first row only, which may
 * then wrap.
 */
function Rows({ cells, hasLead }: { readonly cells: readonly ReactNode[]; readonly hasLead?: boolean }) {
  return (
    <View role="list" testID="statsGrid">
      {[...paginate(cells, COLUMNS)].map((row, index) => (
        <View
          key={index}
          style={[styles.row, hasLead && index === 0 && styles.leadingRow, index % 2 === 1 && styles.shaded]}
        >
          {row}
        </View>
      ))}
    </View>
  );
}

function Stat({ label, data, unit, percent, isLeading }: StatEntry & { readonly isLeading: boolean }) {
  // `activeLanguage()` below is a plain read at render, so this subscription is what makes the
  // figure follow a change of language.
  useSubscribeToLanguageChanges();
  const figure = typeof data === 'number' ? numberFormat(activeLanguage().locale).format(data) : String(data);
  // "72 / 80" is spoken as "72 out of 80". A missing unit joins as an empty string, and `trim`
  // removes the space that it leaves.
  const spokenValue = [figure.replace(' / ', ' out of ') + (percent ? '%' : ''), unit].join(' ').trim();
  // What the workout asked for follows what was done.
  const [done, asked] = isLeading ? figure.split(' / ') : [figure];
  // A leading "72 / 80" gives "72" with the remark " / 80"; in the other cells the figure stays
  // whole. The unit becomes the remark where there is no such second part.
  const remark = asked ? ` / ${asked}` : unit && ` ${unit}`;
  const value = (
    <>
      {done}
      {percent && '%'}
      {remark ? <BodyText text={remark} level="micro" color="grey9" style={styles.label} /> : null}
    </>
  );
  return (
    <View
      role="listitem"
      aria-label={`${createDataGroupA11yLabel(label)}, ${spokenValue}`}
      style={isLeading ? styles.leading : styles.cell}
    >
      {isLeading ? (
        <Heading level="4" role="none" color="white" testID={`stat:${label}`}>
          {value}
        </Heading>
      ) : (
        <BodyText weight="semibold" color="grey15" testID={`stat:${label}`} style={styles.value}>
          {value}
        </BodyText>
      )}
      <CapsLabel text={label} level="small" color="grey7" style={styles.label} />
    </View>
  );
}

/**
 * A cell takes a third of the row even when the row is not full, so the two figures of a short
 * last row stay under the first two columns.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingLeft: 24, paddingRight: 8 },
  // These figures are wider than a third of a tablet's panel, so each takes the room that it needs.
  leadingRow: { flexWrap: 'wrap', columnGap: 8 },
  leading: { flexGrow: 1, paddingVertical: 14 },
  shaded: { backgroundColor: colors.grey4 },
  cell: { width: `${100 / COLUMNS}%`, minHeight: 58, paddingVertical: 10, paddingRight: 4 },
  placeholder: { justifyContent: 'center', gap: 6 },
  value: { lineHeight: 22 },
  label: { lineHeight: 16 },
});
