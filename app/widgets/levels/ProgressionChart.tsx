/*
 * Draws training levels as horizontal bars, one for each row, along with the legend and the FTP
 * line that go with them. Two kinds of row come in, and toBar turns both into one Bar shape, so
 * LevelBar can draw a bar without knowing which kind it was. Most switches in the props are
 * settled in that step. No component here keeps state of its own.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { SkeletonContent } from '@app/components/feedback/SkeletonContent';
import { BodyText } from '@app/components/text/BodyText';
import { colors, keepsColors, lightFigure } from '@app/components/theme/colors';
import type { ProgressionId } from '@app/core/enumerations';
import { clamp } from '@app/core/tools/numbers';
import { getRungmarkDelta, HIGHEST_RUNGMARK } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import type { RideLevelRow, ZoneLevelRow } from './levelChartRows';
import { formatRungmark, getProgressionColor } from './zones';

export interface ProgressionChartProps {
  /**
   * A row's zone is the React key of its bar, so a zone may occur only once in the list.
   */
  readonly levels: readonly (ZoneLevelRow | RideLevelRow)[];
  readonly isLoading?: boolean;
  /** How many placeholders stand in while the zones themselves are still loading. */
  readonly expectedRows?: number;
  readonly showWorkoutTarget?: boolean;
  /** For zone rows: the bar shows the way from the initial level to the current one. */
  readonly showInitial?: boolean;
  /** For zone rows. Ride rows always state their change. */
  readonly showDelta?: boolean;
  /** For zone rows: those that are not highlighted are dimmed. */
  readonly showHighlights?: boolean;
  /** Marks the highest level. */
  readonly showEndLine?: boolean;
  /** For ride rows: the change has happened, and is not a projection. */
  readonly isRide?: boolean;
  /** Writes the exact values under each bar, for staff. */
  readonly showDebug?: boolean;
  /** The FTP that the levels refer to, stated above the bars. */
  readonly ftpValue?: number | null;
  /** Makes each bar a button. */
  readonly onZonePress?: (zone: ProgressionId) => void;
  readonly style?: StyleProp<ViewStyle>;
}

interface Bar {
  readonly zone: ProgressionId;
  readonly name: string;
  readonly from: number;
  readonly to: number;
  /** The level that is written beside the bar. */
  readonly level: number;
  /**
   * Signed change for the caption. At 0 neither the caption nor the spoken label mentions a
   * change.
   */
  readonly delta: number;
  readonly target?: number | null;
  readonly isDimmed?: boolean;
}

function toBar(row: ZoneLevelRow | RideLevelRow, props: ProgressionChartProps): Bar {
  const target = props.showWorkoutTarget ? row.workoutTarget : null;
  // Ride rows have a progressionId where zone rows have an id, so this test also narrows the type.
  if ('progressionId' in row) {
    const { progressionId: zone, zoneName: name, levelBeforeActivity: from, levelAfterActivity: to, delta } = row;
    // With 3 before and 2.5 after, a finished ride writes 2.5 beside the bar and a projection
    // writes 3; the bar itself is the same for both.
    return { zone, name, from, to, level: props.isRide ? to : from, delta, target };
  }
  const { value: level, label: name } = row.current;
  // Both fallbacks end at the current level, so a row with neither an initial nor a projected
  // value shows no change. With initial 3, current 3.4 and no projection, showInitial draws the
  // bar from 3 to 3.4 and showDelta states a gain of 0.4.
  const initial = row.initial?.value ?? level;
  const to = row.projected?.value ?? level;
  return {
    zone: row.id,
    name,
    from: props.showInitial ? initial : level,
    to,
    level,
    delta: props.showDelta ? getRungmarkDelta(initial, to) : 0,
    target,
    isDimmed: props.showHighlights && !row.highlighted,
  };
}

/** One bar for each zone, in the zone's colour. A gain is a paler end of the bar, a loss a hollow one. */
export const ProgressionChart = observer(function ProgressionChart(props: ProgressionChartProps) {
  const { levels, isLoading, expectedRows = 0, ftpValue, showEndLine, showDebug, onZonePress, style } = props;
  const bars = levels.map((row) => toBar(row, props));
  // Loading wins over rows that are already there: they only set the number of placeholders, and
  // expectedRows counts when there are none.
  if (isLoading) {
    return (
      <SkeletonContent containerStyle={[styles.chart, style]}>
        {Array.from({ length: bars.length || expectedRows }, (_, row) => (
          <View key={row} style={styles.skeleton} />
        ))}
      </SkeletonContent>
    );
  }
  // The list drops its gap when the bars are buttons, as each button's minimum height already
  // holds them apart. An FTP of 0 prints no line.
  return (
    <View style={[styles.chart, style]}>
      {ftpValue ? <RungmarksFtp ftp={ftpValue} /> : null}
      <View role="list" style={!onZonePress && styles.chart}>
        {bars.map((bar) => (
          <View key={bar.zone} role="listitem">
            {onZonePress ? (
              <TouchableOpacityScrollable role="button" onPress={() => onZonePress(bar.zone)} style={styles.button}>
                <LevelBar {...bar} showEndLine={showEndLine} />
              </TouchableOpacityScrollable>
            ) : (
              <LevelBar {...bar} showEndLine={showEndLine} />
            )}
            {showDebug && <DebugValues {...bar} />}
          </View>
        ))}
      </View>
    </View>
  );
});

/** A bar without a change is read as it is written. */
function spokenChange(name: string, from: number, to: number): ViewProps {
  // The label gives the whole change in one sentence, with both levels rounded in the same way as
  // the written ones.
  const values = { from: formatRungmark(from), to: formatRungmark(to) };
  return { role: 'img', 'aria-label': `${name}, ${tStr({ id: 'From {from} to {to}', values })}` };
}

function DebugValues({ zone, from, to, level, delta, target }: Bar) {
  return <BodyText level="micro" color="grey9" text={JSON.stringify({ zone, from, to, level, delta, target })} />;
}

/**
 * Turns a level into a width or an offset along the track. Half of HIGHEST_RUNGMARK gives 50%, and
 * a level beyond either end is held at 0% or 100%, so no bar leaves the track.
 */
const share = (level: number) => `${clamp(level / HIGHEST_RUNGMARK, 0, 1) * 100}%` as const;

/**
 * Two bars start at the left end and overlap. The first reaches the higher level in the style of
 * the change; the second is painted over it in solid colour up to the lower level, so only the
 * difference stays visible. From 3 to 3.4 the pale part lies between those two, and from 3 to 2.5
 * the hollow part does. Swapping the two would cover the solid bar.
 */
function LevelBar({
  zone,
  name,
  from,
  to,
  level,
  delta,
  target,
  isDimmed,
  showEndLine,
}: Bar & { showEndLine?: boolean }) {
  const color = getProgressionColor(zone);
  const change = to < from ? styles.loss : [styles.pale, { backgroundColor: color }];
  return (
    <View {...(delta !== 0 && spokenChange(name, from, to))}>
      <View style={styles.caption}>
        <BodyText text={name} level="small" color={isDimmed ? 'grey7' : 'grey12'} style={styles.name} />
        {delta !== 0 && (
          <BodyText
            text={(delta > 0 ? '+' : '−') + formatRungmark(Math.abs(delta))}
            level="small"
            weight="semibold"
            color={delta > 0 ? 'green1' : 'red3'}
          />
        )}
        <BodyText text={formatRungmark(level)} level="small" weight="bold" color={isDimmed ? 'grey7' : 'grey15'} />
      </View>
      <View style={[styles.track, isDimmed && styles.pale]}>
        <View style={[styles.bar, change, { width: share(Math.max(from, to)) }]} />
        <View style={[styles.bar, { width: share(Math.min(from, to)), backgroundColor: color }]} />
        {showEndLine && <View style={[styles.mark, styles.end]} />}
        {target ? <View style={[styles.mark, { left: share(target) }]} /> : null}
      </View>
    </View>
  );
}

export const RungmarksFtp = observer(function RungmarksFtp({ ftp }: { readonly ftp: number }) {
  return <BodyText text={tStr({ id: 'Based on an FTP of {ftp}', values: { ftp } })} level="micro" color="grey9" />;
});

export interface LegendProps {
  readonly ftp?: number | null;
  readonly showCurrent?: boolean;
  readonly showProjected?: boolean;
  readonly showAdjusted?: boolean;
  readonly showWorkoutTarget?: boolean;
  readonly labels?: Partial<Record<'current' | 'projected' | 'adjusted' | 'workoutTarget', string>>;
}

/** Explains the marks of a level chart. */
export const Legend = observer(function Legend({ ftp, labels, ...props }: LegendProps) {
  // The label is also the React key, so the entries shown need different labels. Current has no
  // look of its own and keeps the plain swatch, which the other styles modify.
  const entries = [
    { isShown: props.showCurrent, label: labels?.current ?? tStr('Current'), look: null },
    { isShown: props.showProjected, label: labels?.projected ?? tStr('Projected'), look: styles.pale },
    { isShown: props.showAdjusted, label: labels?.adjusted ?? tStr('Adjusted'), look: styles.loss },
    { isShown: props.showWorkoutTarget, label: labels?.workoutTarget ?? tStr('Workout Target'), look: styles.tick },
  ].filter(({ isShown }) => isShown);
  return (
    <View style={styles.legend}>
      {entries.map(({ label, look }) => (
        <View key={label} style={styles.entry}>
          <View style={[styles.swatch, look]} />
          <BodyText text={label} level="micro" color="grey9" />
        </View>
      ))}
      {ftp ? <BodyText text={`FTP ${ftp}`} level="micro" color="grey9" /> : null}
    </View>
  );
});

const BAR_HEIGHT = 6;

/**
 * Bars and marks are placed absolutely within the track. A mark extends 3 above and below it, and
 * 3 + 6 + 3 = 12 is also the height of the legend's tick. The left margin of -1 centres a mark of
 * width 2 on its target.
 */
const styles = StyleSheet.create({
  chart: { gap: 10 },
  button: { minHeight: MIN_TOUCH_SIDE, justifyContent: 'center' },
  skeleton: { height: BAR_HEIGHT, marginTop: 24 },
  caption: { flexDirection: 'row', alignItems: 'baseline', gap: 10, marginBottom: 2 },
  name: { flex: 1 },
  track: { ...keepsColors, height: BAR_HEIGHT, borderRadius: 2, backgroundColor: colors.grey5 },
  bar: { position: 'absolute', height: BAR_HEIGHT, borderRadius: 2 },
  pale: { opacity: 0.45 },
  loss: { borderWidth: 1, borderColor: colors.grey9, backgroundColor: 'transparent' },
  mark: { position: 'absolute', top: -3, bottom: -3, width: 2, marginLeft: -1, backgroundColor: lightFigure },
  end: { right: 0, backgroundColor: colors.grey6 },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  swatch: { ...keepsColors, width: 12, height: BAR_HEIGHT, borderRadius: 2, backgroundColor: lightFigure },
  tick: { width: 2, height: 12 },
});
