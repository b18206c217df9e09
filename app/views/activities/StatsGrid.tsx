import { SkeletonContent } from '@app/components/feedback/SkeletonContent';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { paginate } from '@app/core/tools/collections';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { numberFormat } from '@app/core/translation/numberFormat';
import { createDataGroupA11yLabel } from '@app/widgets/workout-card/dataGroups';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export interface StatEntry {
  readonly label: string;
  /** A number is written as the member's language does, a text as it is. An entry without data is left out. */
  readonly data: number | string | null | undefined;
  readonly unit?: string;
  readonly percent?: boolean;
}

const COLUMNS = 3;

/** The figures of a completed ride or activity. */
export function StatsGrid({ entries }: { readonly entries: readonly StatEntry[] }) {
  const known = entries.filter(({ data }) => data !== null && data !== undefined);
  return (
    <Rows
      cells={known.map((entry) => (
        <Stat key={entry.label} {...entry} />
      ))}
    />
  );
}

export function StatsGridLoading() {
  const cells = Array.from({ length: 11 }, (_, index) => (
    <SkeletonContent key={index} containerStyle={[styles.cell, styles.placeholder]}>
      <View style={{ width: 75, height: 14 }} />
      <View style={{ width: 48, height: 12 }} />
    </SkeletonContent>
  ));
  return <Rows cells={cells} />;
}

function Rows({ cells }: { readonly cells: readonly ReactNode[] }) {
  return (
    <View role="list" testID="statsGrid">
      {[...paginate(cells, COLUMNS)].map((row, index) => (
        <View key={index} style={[styles.row, index % 2 === 1 && styles.shaded]}>
          {row}
        </View>
      ))}
    </View>
  );
}

function Stat({ label, data, unit, percent }: StatEntry) {
  useSubscribeToLanguageChanges();
  const figure = typeof data === 'number' ? numberFormat(activeLanguage().locale).format(data) : String(data);
  const spokenValue = [figure.replace(' / ', ' out of ') + (percent ? '%' : ''), unit].join(' ').trim();
  return (
    <View role="listitem" aria-label={`${createDataGroupA11yLabel(label)}, ${spokenValue}`} style={styles.cell}>
      <BodyText weight="semibold" color="grey15" testID={`stat:${label}`} style={styles.value}>
        {figure}
        {percent && '%'}
        {unit ? <BodyText text={` ${unit}`} level="micro" color="grey9" style={styles.label} /> : null}
      </BodyText>
      <CapsLabel text={label} level="small" color="grey7" style={styles.label} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingLeft: 24, paddingRight: 8 },
  shaded: { backgroundColor: colors.grey4 },
  cell: { width: `${100 / COLUMNS}%`, minHeight: 58, paddingVertical: 10, paddingRight: 4 },
  placeholder: { justifyContent: 'center', gap: 6 },
  value: { lineHeight: 22 },
  label: { lineHeight: 16 },
});
