/*
 * Draws levels as list rows, either a single figure or a change from one level to another. Both
 * kinds go through ZoneRow, which supplies the zone's mark, its name and one spoken label for the
 * whole row. The visible figures and the spoken text come from the same formatted values, so they
 * can't disagree.
 */
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import type { ProgressionId } from '@app/core/enumerations';
import { getRungmarksWithDelta } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import type { RungmarkChange } from '@app/domain/levels/CyclingRungmarksHistoryService';
import { ZoneMark } from '@app/widgets/levels/ProgressionInfo';
import { formatRungmark, getProgressionNameFromId } from '@app/widgets/levels/zones';
import { observer } from 'mobx-react-lite';
import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** Shows nothing without rows. */
export function LevelList({ title, children }: { readonly title?: string; readonly children: ReactNode }) {
  // toArray leaves out null, undefined and booleans, so an absent or empty map result counts as no
  // rows. An element that itself renders nothing still counts as one.
  if (Children.toArray(children).length === 0) return null;
  return (
    <View style={styles.list}>
      {title ? <CapsLabel text={title} level="small" color="grey8" style={styles.title} /> : null}
      <View role="list">{children}</View>
    </View>
  );
}

interface ZoneRowProps {
  readonly zone: ProgressionId;
  /** What a screen reader says after the zone's name. */
  readonly spoken: string;
  readonly children: ReactNode;
}

const ZoneRow = observer(function ZoneRow({ zone, spoken, children }: ZoneRowProps) {
  // The label reads as one phrase, such as "Threshold, increased from 4.2 to 4.6", because the
  // arrow and separate figures would make little sense when read out.
  const name = getProgressionNameFromId(zone) ?? tStr('Unknown');
  return (
    <View role="listitem" aria-label={`${name}, ${spoken}`} style={styles.row}>
      <ZoneMark progressionId={zone} />
      <BodyText text={name} level="small" numberOfLines={1} style={styles.name} />
      {children}
    </View>
  );
});

const Figure = ({ text }: { readonly text: string }) => (
  <BodyText text={text} level="small" weight="bold" color="grey15" style={styles.figure} />
);

export const LevelRow = observer(function LevelRow(props: { readonly zone: ProgressionId; readonly level: number }) {
  const level = formatRungmark(props.level);
  return (
    <ZoneRow zone={props.zone} spoken={level}>
      <Figure text={level} />
    </ZoneRow>
  );
});

/** As "Threshold 4.2 → 4.6 (+0.4)". */
export const LevelChangeRow = observer(function LevelChangeRow({ change }: { readonly change: RungmarkChange }) {
  // An absent level counts as 0, so the row can still be drawn.
  const levels = getRungmarksWithDelta(change.fromRungmark ?? 0, change.toRungmark ?? 0);
  const [from, to] = [formatRungmark(levels.from), formatRungmark(levels.to)];
  const direction = levels.delta > 0 ? tStr('increased from') : tStr('decreased from');
  // Zero is handled here, before the direction is used. Otherwise an unchanged level would be
  // announced as a decrease, since direction only tests for a positive delta.
  const spoken = levels.delta === 0 ? `${to}, ${tStr('no change')}` : `${direction} ${from} ${tStr('to')} ${to}`;
  // The difference is shown only if both levels are above 0. Going from 0 to 3.1 is a first level
  // and not a gain of 3.1, so that row ends after the new figure.
  return (
    <ZoneRow zone={change.progressionId} spoken={spoken}>
      <BodyText text={from} level="small" color="grey9" style={styles.figure} />
      <Icon name="arrow-tail-right" size={12} color="grey9" style={styles.arrow} />
      <Figure text={to} />
      {levels.from > 0 && levels.to > 0 && <Delta delta={levels.delta} />}
    </ZoneRow>
  );
});

function Delta({ delta }: { readonly delta: number }) {
  // The sign is chosen separately and the number formatted without one, so a delta of -0.4 becomes
  // "(-0.4)" with a single minus. An unchanged level gets "±".
  const [sign, color] =
    delta > 0 ? (['+', 'green1'] as const) : delta < 0 ? (['-', 'grey9'] as const) : (['±', 'grey12'] as const);
  const text = `(${sign}${formatRungmark(Math.abs(delta))})`;
  return (
    <BodyText text={text} level="small" color={color} allowFontScaling={false} style={[styles.figure, styles.delta]} />
  );
}

/**
 * Tabular figures have equal widths, and the delta has a minimum width, so the numbers line up
 * from row to row.
 */
const styles = StyleSheet.create({
  list: { marginTop: 12 },
  title: { marginBottom: 4 },
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 26 },
  name: { flex: 1 },
  figure: { fontVariant: ['tabular-nums'] },
  arrow: { marginHorizontal: 8 },
  delta: { minWidth: 50, textAlign: 'right' },
});
