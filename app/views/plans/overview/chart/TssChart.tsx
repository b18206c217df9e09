/*
 * Shows the stress of each week as a drawing that scrolls sideways, with a legend above it and a
 * tooltip for the selected week. The measured width of the scroller and the plan's blocks go into
 * `layOutTssChart`, and the drawing, the legend, the tooltip and the search for a pressed week all
 * work from that one layout. Presses and arrow keys set the same week index, which decides both
 * the highlight and the tooltip.
 */
import { useLayout } from '@app/components/feedback/useLayout';
import { BodyText } from '@app/components/text/BodyText';
import { colors, keepsColors } from '@app/components/theme/colors';
import { FormattedNumber } from '@app/components/translation/FormattedNumber';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { getPhaseText } from '@app/domain/plans/custom/planBlocks';
import { isTablet } from '@platform/device/startFlags';
import { useMemo, useRef, useState } from 'react';
import { type GestureResponderEvent, ScrollView, StyleSheet, View } from 'react-native';
import type { OverviewData } from '../OverviewData';
import { OverviewSectionTitle } from '../overviewParts';
import { type ChartWeek, findWeekAt, layOutTssChart, tssChartColors, type TssChartLayout } from './tssChartLayout';
import { DRAWING_TOP, TssDrawing } from './TssDrawing';

/** The planned training stress, week by week. It reaches into the side margins of its page. */
export function TssChart({ data }: { readonly data: OverviewData }) {
  useSubscribeToLanguageChanges();
  const [{ width }, onLayout] = useLayout();
  // Memoized so that selecting a week, which renders the chart again, does not repeat the layout.
  const layout = useMemo(() => layOutTssChart(data.blocks, width), [data, width]);
  // At -1 no week is selected. It also lets the first press of the right arrow land on week 0.
  const [selectedWeekIndex, setSelectedWeekIndex] = useState(-1);
  const scroller = useRef<ScrollView>(null);
  // Undefined for -1, and for an index past the end if the plan gets shorter, in which case the
  // tooltip is left out.
  const selected = layout.weeks[selectedWeekIndex];
  // The layout counts y from the top of the plot, which lies `DRAWING_TOP` below the top of the
  // pressed view.
  const select = ({ nativeEvent: { locationX, locationY } }: GestureResponderEvent) =>
    setSelectedWeekIndex(findWeekAt(layout, locationX, locationY - DRAWING_TOP));
  // Moves the selection by one week and stops at both ends. With 12 weeks, the right arrow on
  // index 11 asks for 12, finds no week and changes nothing.
  const selectByKey = (event: KeyboardEvent) => {
    // Other keys are not in the table and give undefined, which the check below turns away.
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    const index = selectedWeekIndex + (direction ?? 0);
    const week = layout.weeks[index];
    if (!direction || !week) return;
    // Reached only for a move that takes place. It keeps the browser from scrolling by itself as
    // well, while keys that do nothing here retain their usual effect.
    event.preventDefault();
    setSelectedWeekIndex(index);
    // Brings the week to the middle of the visible part: a centre at 500 in a width of 300 scrolls
    // to 350.
    scroller.current?.scrollTo({ x: week.centre - width / 2, animated: false });
  };
  // Has to stay below the hooks, which may not be skipped between renders.
  if (layout.weeks.length === 0) return null;

  return (
    <View>
      <OverviewSectionTitle text={tStr('Training Stress')} />
      <Legend layout={layout} />
      <ScrollView
        ref={scroller}
        horizontal
        onLayout={onLayout}
        style={styles.scroller}
        contentContainerStyle={styles.content}
      >
        <View
          role="img"
          aria-label={tStr('Training Stress')}
          testID="tssChart"
          tabIndex={0}
          onKeyDown={selectByKey}
          onStartShouldSetResponder={() => true}
          onResponderRelease={select}
        >
          {width > 0 && <TssDrawing layout={layout} selectedWeekIndex={selectedWeekIndex} />}
        </View>
        {selected && <Tooltip week={selected} drawingWidth={layout.width} />}
      </ScrollView>
    </View>
  );
}

/**
 * Names only what the chart contains: a phase needs a stretch in the layout, and each kind of bar
 * needs a week with more than 0 TSS.
 */
function Legend({ layout: { phases, weeks } }: { readonly layout: TssChartLayout }) {
  useSubscribeToLanguageChanges();
  // Recovery is counted as base, so a plan with recovery weeks lists the base line even if it has
  // no base phase.
  const shown = new Set(phases.map(({ phase }) => (phase === 'recovery' ? 'base' : phase)));
  // Filtering a fixed list keeps the entries in this order, whichever phase the plan begins with.
  const lines = (['base', 'build', 'specialty'] as const).filter((phase) => shown.has(phase));
  return (
    <View style={styles.legend}>
      {lines.map((phase) => (
        <LegendItem key={phase} shape="line" color={tssChartColors[phase]} text={getPhaseText(phase)} />
      ))}
      {weeks.some(({ eventTss }) => eventTss > 0) && (
        <LegendItem shape="square" color={tssChartColors.event} text={tStr('Event')} />
      )}
      {weeks.some(({ workoutTss }) => workoutTss > 0) && (
        <LegendItem shape="square" color={tssChartColors.workout} text="Velantor" />
      )}
    </View>
  );
}

/**
 * `shape` is also the name of the style to apply, so the two must match.
 */
function LegendItem(props: { readonly shape: 'line' | 'square'; readonly color: string; readonly text: string }) {
  return (
    <View style={styles.legendItem}>
      <View style={[styles[props.shape], { backgroundColor: props.color }]} />
      <BodyText level="micro" text={props.text} />
    </View>
  );
}

function Tooltip({ week, drawingWidth }: { readonly week: ChartWeek; readonly drawingWidth: number }) {
  const { withLocale } = useDateFormatter();
  const [{ width }, onLayout] = useLayout();
  // The average is a weekly figure, so the daily row divides it by 7: 420 a week reads 60 a day.
  const { centre, weekOf, totalTss, sixWeekAverageTss } = week;
  // The tooltip opens to the right of its week and flips to the left if it would pass the
  // drawing's end. In a drawing 600 wide, a tooltip of 170 at centre 500 would reach 670, so it
  // starts at 330. The lower bound of 0 keeps it from being cut off on the left in a narrow
  // drawing.
  const left = centre + width > drawingWidth ? Math.max(0, centre - width) : centre;
  // The variable's name is part of the translation id below, so renaming it means changing the
  // placeholder too.
  const tooltipWeekString = withLocale(weekOf, 'll');
  // Its width is known only after a first layout, so it is rendered transparent until then and
  // does not visibly jump when it flips.
  return (
    <View role="status" onLayout={onLayout} style={[styles.tooltip, { left, opacity: width > 0 ? 1 : 0 }]}>
      <BodyText
        level="micro"
        weight="bold"
        color="grey15"
        text={tStr({ id: 'Week of {tooltipWeekString}', values: { tooltipWeekString } })}
      />
      <TooltipItem label={tStr('Planned TSS')} value={totalTss} />
      <TooltipItem label={tStr('6 Week Avg')} value={sixWeekAverageTss} />
      <TooltipItem label={tStr('6 Week Daily Avg')} value={sixWeekAverageTss / 7} />
    </View>
  );
}

/**
 * The number is rounded by its format alone. The dotted leader takes up the free space and pushes
 * the values to the right edge.
 */
function TooltipItem({ label, value }: { readonly label: string; readonly value: number }) {
  return (
    <View style={styles.tooltipItem}>
      <BodyText level="micro" numberOfLines={1} text={label} />
      <View style={styles.leader} />
      <BodyText level="micro" weight="semibold" color="grey15" numberOfLines={1}>
        <FormattedNumber value={value} format={{ maximumFractionDigits: 0 }} />
      </BodyText>
    </View>
  );
}

/**
 * A legend square is 12 wide with margins of 4 on both sides, which equals the line's 20, so the
 * texts align when stacked. `pointerEvents` lets presses on the tooltip reach the chart beneath
 * it.
 */
const styles = StyleSheet.create({
  scroller: { marginHorizontal: -24, marginTop: 16 },
  content: { paddingBottom: 5 },
  legend: { flexDirection: isTablet ? 'row' : 'column', columnGap: 24 },
  legendItem: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  line: { ...keepsColors, width: 20, height: 3 },
  square: { ...keepsColors, width: 12, height: 12, marginHorizontal: 4 },
  tooltip: {
    position: 'absolute',
    top: 0,
    minWidth: 170,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: 1,
    borderColor: colors.grey6,
    borderRadius: 2,
    backgroundColor: colors.grey3,
    pointerEvents: 'none',
  },
  tooltipItem: { flexDirection: 'row', alignItems: 'baseline', gap: 4 },
  leader: { flex: 1, minWidth: 8, borderBottomWidth: 1, borderStyle: 'dotted', borderColor: colors.grey6 },
});
