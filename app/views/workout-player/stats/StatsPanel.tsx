/*
 * Draws the ride's figures and the power bar at fixed places in a panel whose size it measures
 * first. A table pairs the name of a figure with a function that reads its content from the view
 * model. The panel hands that function on uncalled, and the figure calls it while rendering, takes
 * its box from the panel's size and passes both to the component that draws the text. A function
 * that returns null leaves its place empty, and the neighbours stay where they are.
 */
import { useLayout } from '@app/components/feedback/useLayout';
import { tStr } from '@app/core/translation/tStr';
import {
  CADENCE_LINE_SERIES_COLOR,
  HEART_RATE_LINE_SERIES_COLOR,
  POWER_LINE_SERIES_COLOR,
  TARGET_LINE_SERIES_COLOR,
} from '@app/widgets/charts/seriesColors';
import type { Size } from '@platform/device/dimensions';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { PlayerProps } from '../layout/playerFrame';
import type { WorkoutPlayerViewModel } from '../model/WorkoutPlayerViewModel';
import { type PanelPiece, placeOf } from './panelLayouts';
import { PowerBar } from './PowerBar';
import { toAccessibilityDuration } from './spokenDuration';
import { Stat, type StatContent } from './Stat';
import { formatDuration, getIntegerStat } from './statTexts';

/**
 * The bar has a place in the layouts like the figures but no text content, so the panel renders it
 * separately.
 */
type Figure = Exclude<PanelPiece, 'powerBar'>;

/**
 * A null value becomes two dashes, in the spoken text as well. The spoken label differs from the
 * visible one where the short form would say too little, as with "Then".
 */
function reading(label: string, value: number | null, spokenLabel = label): StatContent {
  const text = getIntegerStat(value);
  return { label, value: text, spoken: `${spokenLabel}: ${text}` };
}

/**
 * A null time is shown and spoken as zero, not as dashes.
 */
function clock(label: string, seconds: number | null): StatContent {
  return { label, value: formatDuration(seconds), spoken: `${label}: ${toAccessibilityDuration(seconds ?? 0)}` };
}

/** In the order in which a screen reader meets them. */
const FIGURES: readonly [Figure, (viewModel: WorkoutPlayerViewModel) => StatContent | null][] = [
  ['power', ({ readings }) => ({ ...reading(tStr('Power'), readings.power), lineColor: POWER_LINE_SERIES_COLOR })],
  [
    'target',
    ({ readings }) => ({
      ...reading(tStr('Target'), readings.targetPower, tStr('Target Power')),
      lineColor: TARGET_LINE_SERIES_COLOR,
      // Two white figures side by side would be mistaken for each other.
      color: 'green1',
    }),
  ],
  ['intervalTime', ({ readings }) => clock(tStr('Interval Time'), readings.intervalDuration)],
  // The target may change long before the interval ends.
  ['timeToNext', ({ readings: { timeToNext } }) => (timeToNext === null ? null : clock(tStr('Next In'), timeToNext))],
  [
    'nextTarget',
    ({ readings: { nextTargetPower } }) =>
      nextTargetPower === null
        ? null
        : { ...reading(tStr('Then'), nextTargetPower, tStr('next interval')), color: 'green1' },
  ],
  [
    'heartRate',
    (viewModel) => ({
      ...(viewModel.showHeartRate
        ? { ...reading(tStr('Heart Rate'), viewModel.readings.heartRate), lineColor: HEART_RATE_LINE_SERIES_COLOR }
        : reading(tStr('HR (Hidden)'), null)),
      // Set for the shown and the hidden form alike, so that a press on the hidden figure brings
      // the heart rate back.
      onPress: () => viewModel.toggleShowHeartRate(),
    }),
  ],
  [
    'cadence',
    ({ readings }) => ({
      ...reading(tStr('Cadence'), readings.cadence),
      lineColor: readings.shouldDrawCadenceInWorkoutPlayerCharts ? CADENCE_LINE_SERIES_COLOR : undefined,
    }),
  ],
  ['totalTime', ({ readings }) => clock(tStr('Total Time'), readings.totalDuration)],
  [
    'endTime',
    ({ readings }) => {
      // The place stays reserved while the end time is switched off.
      if (!readings.showEndTime) return null;
      // The label brings its own colon, so the spoken text adds none.
      const [label, value] = [tStr('End Time:'), readings.endTime ?? '00:00 PM'];
      return { label, value, spoken: `${label} ${value}` };
    },
  ],
];

/** The live figures of the ride. Each observes only its own reading, so a second renders only those that changed. */
export function StatsPanel({ viewModel }: PlayerProps) {
  // Nothing is placed until the height is above zero, because placeOf divides by it to find the
  // panel's aspect.
  const [panel, onLayout] = useLayout();
  return (
    <View onLayout={onLayout} style={styles.panel}>
      {panel.height > 0 && (
        <>
          {FIGURES.map(([name, read]) => (
            <LiveStat key={name} name={name} panel={panel} read={() => read(viewModel)} />
          ))}
          <PowerBar ride={viewModel.controller} place={placeOf('powerBar', panel)} />
        </>
      )}
    </View>
  );
}

/**
 * The call to read has to stay inside this observer. Made in the panel, which observes nothing, it
 * would leave the figure without updates. Left and top go to the wrapper, while width, height and
 * the widest text go on to the figure.
 */
const LiveStat = observer(function LiveStat(props: { name: Figure; panel: Size; read: () => StatContent | null }) {
  const { left, top, ...box } = placeOf(props.name, props.panel);
  const content = props.read();
  return (
    <View style={[styles.place, { left, top }]}>
      {content && <Stat {...box} {...content} testID={`${props.name}Stat`} />}
    </View>
  );
});

const styles = StyleSheet.create({
  panel: { flex: 1, overflow: 'hidden' },
  place: { position: 'absolute' },
});
