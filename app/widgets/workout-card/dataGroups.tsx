import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import {
  DATA_GROUP_MARGIN,
  DISTANCE_WIDTH,
  DURATION_WIDTH,
  INTENSITY_FACTOR_WIDTH,
  KJ_WIDTH,
  TSS_WIDTH,
} from '@app/components/theme/layoutConstants';
import { tStr } from '@app/core/translation/tStr';
import { followWidth } from '@platform/layout/followWidth';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

type Metric = string | number;

export interface DataGroupItem {
  readonly key: string;
  readonly metric: Metric;
  readonly label: string;
  /** The room that the group needs. */
  readonly width: number;
}

export interface CardFigures {
  readonly durationFormatted?: string | null;
  readonly tss?: number | null;
  readonly intensityFactorFormatted?: string | null;
  readonly kj?: number | null;
  readonly distance?: Metric | null;
}

export function getWorkoutCardDataGroups(figures: CardFigures): DataGroupItem[] {
  return [
    { key: 'duration', metric: figures.durationFormatted, label: tStr('Duration'), width: DURATION_WIDTH },
    { key: 'tss', metric: Math.round(figures.tss ?? 0), label: 'TSS', width: TSS_WIDTH },
    { key: 'IF', metric: figures.intensityFactorFormatted, label: 'IF', width: INTENSITY_FACTOR_WIDTH },
    { key: 'KJ', metric: Math.max(0, figures.kj ?? 0), label: 'kJ(Cal)', width: KJ_WIDTH },
    { key: 'distance', metric: figures.distance, label: tStr('Distance'), width: DISTANCE_WIDTH },
  ].filter((group): group is DataGroupItem => !!group.metric);
}

/** A group that does not fit is skipped; a narrower one after it may still fit. */
export function fitDataGroups(groups: readonly DataGroupItem[], rowWidth: number): DataGroupItem[] {
  let room = rowWidth;
  return groups.filter(({ width }) => {
    const fits = room - width > 3 * DATA_GROUP_MARGIN;
    if (fits) room -= width;
    return fits;
  });
}

/** The figures share the room that is left, so that they do not read as one number. */
const MOST_SPARE_ROOM = 28;

/** The cards of a list are equally wide. A new one starts with its neighbour's width, and so renders only once. */
let lastRowWidth = 0;

export function WorkoutCardDataGroups({ data, testID }: { readonly data: readonly DataGroupItem[]; testID?: string }) {
  const [width, setWidth] = useState(lastRowWidth);
  const row = useRef<View>(null);
  // A screen that lies hidden under another one measures 0.
  useEffect(() => followWidth(row.current, (measured) => measured > 0 && setWidth((lastRowWidth = measured))), []);
  return (
    <View ref={row} style={styles.row}>
      {fitDataGroups(data, width).map(({ key, metric, label, width: needed }) => (
        <DataGroup
          key={key}
          metric={metric}
          label={label}
          testID={testID}
          style={[styles.spread, { flexBasis: needed, maxWidth: needed + MOST_SPARE_ROOM }]}
        />
      ))}
    </View>
  );
}

export interface DataGroupProps {
  readonly metric: ReactNode;
  readonly label: string;
  readonly testID?: string;
  readonly style?: StyleProp<ViewStyle>;
}

/** A small figure above its label, as every card shows it. */
export function DataGroup({ metric, label, testID, style }: DataGroupProps) {
  return (
    <View style={[styles.group, style]}>
      <BodyText
        level="small"
        weight="semibold"
        color="grey14"
        allowFontScaling={false}
        testID={testID && testID + label}
        style={styles.metric}
      >
        {metric}
      </BodyText>
      <CapsLabel
        text={label}
        level="small"
        color="grey7"
        allowFontScaling={false}
        accessibilityLabel={createDataGroupA11yLabel(label)}
        testID={`displayMetricName${label}`}
      />
    </View>
  );
}

const SPOKEN_LABELS = new Map<string, () => string>([
  ['if', () => 'I F'],
  ['kj(cal)', () => tStr('kilojoules')],
  ['np', () => tStr('normalized power')],
  ['hr', () => tStr('heart rate')],
  ['max hr', () => tStr('max heart rate')],
  ['max cad', () => tStr('max cadence')],
  ['power', () => tStr('average power')],
]);

/** Spells out the abbreviations that a screen reader would mispronounce. */
export function createDataGroupA11yLabel(label: string): string {
  return SPOKEN_LABELS.get(label.toLowerCase())?.() ?? label;
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', overflow: 'hidden' },
  spread: { flexGrow: 1, minWidth: 'auto' },
  group: { marginRight: DATA_GROUP_MARGIN },
  metric: { lineHeight: 14, marginBottom: 2, fontVariant: ['tabular-nums'] },
});
