/*
 * Lays out two groups of figures, those of the current interval and those of the ride, as equally
 * sized cells. Values come from the view model's readings and, where a live FTP is calculated,
 * from the ride itself; helpers turn each into a label, a written value and a spoken text. The
 * measured size of the page then determines the size of the cells.
 */
import { useLayout } from '@app/components/feedback/useLayout';
import { Icon } from '@app/components/icons/Icon';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { PlayerProps } from '../layout/playerFrame';
import { LiveFtpViewModel } from './LiveFtpViewModel';
import { toAccessibilityDuration } from './spokenDuration';
import { Stat, type StatContent } from './Stat';
import { formatDuration, getIntegerStat } from './statTexts';

/** Few rides reach a thousand kilojoules, and that one figure then shrinks. */
const WIDEST = '0:00';
/** The share of a row's height that label and figure may take. */
const CELL_HEIGHT = 0.6;

/** The averages of the interval, and the figures of the whole ride so far. */
export const ExtendedStats = observer(function ExtendedStats({ viewModel }: PlayerProps) {
  const [{ width, height }, onLayout] = useLayout();
  const stats = viewModel.readings.extendedStats;
  // Creating it on each render is cheap and loses nothing, as it keeps only a reference to the
  // ride.
  const liveFtp = new LiveFtpViewModel(viewModel.controller);
  const ofInterval = [
    ...(liveFtp.liveFtpCapable ? [liveFtpStat(liveFtp)] : []),
    integerStat(tStr('Int Pow'), stats.power, tStr('interval power')),
    {
      ...integerStat(tStr('Int HR'), viewModel.showHeartRate ? stats.heartRate : null, tStr('interval heart rate')),
      // A hidden heart rate is passed as null but its cell remains, so that another tap can bring
      // it back.
      onPress: () => viewModel.toggleShowHeartRate(),
    },
    integerStat(tStr('Int Cad'), stats.cadence, tStr('interval cadence')),
  ];
  const ofRide = [
    integerStat(tStr('TSS'), stats.tss),
    integerStat(tStr('Total Kj'), stats.kj, tStr('total kilojoules')),
    integerStat(tStr('NP'), stats.np, tStr('normalized power')),
    integerStat(tStr('Avg Pow'), stats.averagePower, tStr('average power')),
  ];
  // Only a phone in landscape puts everything into one row.
  const rows = !isTablet && viewModel.isLandscape ? [[...ofInterval, ...ofRide]] : [ofInterval, ofRide];
  // The last row is never the shorter one, so its length sets the width for all. A page of 400 by
  // 300 with two rows gives cells of 100 by 90.
  const cell = { width: width / rows.at(-1)!.length, height: (CELL_HEIGHT * height) / rows.length };
  // Until the layout is measured the height is 0 and no cells are drawn.
  return (
    <View onLayout={onLayout} style={styles.page}>
      {height > 0 &&
        rows.map((row, index) => (
          <View key={index} style={styles.row}>
            {row.map((stat) => (
              <Stat key={stat.label} {...cell} {...stat} widest={WIDEST} />
            ))}
          </View>
        ))}
    </View>
  );
});

function integerStat(label: string, stat: number | null | undefined, spokenLabel = label): StatContent {
  const text = getIntegerStat(stat);
  // The spoken text keeps the plain form, while a shown number goes through writeNumber.
  const value = typeof stat === 'number' ? writeNumber(stat) : text;
  return { label, value, spoken: `${spokenLabel}: ${text}` };
}

function liveFtpStat({ liveFtpAvailable, liveFtp, waitTimeRemaining, isAboveStartingFtp }: LiveFtpViewModel) {
  if (liveFtpAvailable) {
    const arrow = <Icon name="arrow-tail-thick-up" color="green1" size={isTablet ? 24 : 12} />;
    return { ...integerStat(tStr('Live FTP'), liveFtp), badge: isAboveStartingFtp && arrow };
  }
  // Until the estimate is available, the cell counts down: at tick 300, 480 - 300 = 180 seconds
  // remain.
  const label = tStr('FTP (ETA)');
  const spoken = `${label}: ${toAccessibilityDuration(waitTimeRemaining)}`;
  return { label, value: formatDuration(waitTimeRemaining), spoken };
}

const styles = StyleSheet.create({
  // The button that extends an interval floats over the top of the page.
  page: { flex: 1, paddingTop: 48, justifyContent: 'space-evenly', overflow: 'hidden', backgroundColor: colors.grey2 },
  row: { flexDirection: 'row', justifyContent: 'space-around' },
});
