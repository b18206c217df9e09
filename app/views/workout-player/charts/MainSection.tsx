/*
 * Picks one of three layouts for the bottom of the player. Without interval previews it is the
 * main chart; with them it is a list for screen readers, or else a pager that holds chart and
 * previews. Each layout offers the extended stats in landscape only, the first two by a toggle
 * button and the pager as an additional page.
 */
import { Pager } from '@app/components/pager/Pager';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { IntervalPreviews } from '../intervals/IntervalPreviews';
import type { PlayerProps } from '../layout/playerFrame';
import { ExtendedStats } from '../stats/ExtendedStats';
import { MainChart } from './MainChart';
import { PageDots, StatsToggleButton } from './pageControls';

/** The bottom of the player. In landscape there is no interval section, so the extended stats move here. */
export const MainSection = observer(function MainSection({ viewModel }: PlayerProps) {
  // Tested first, so a ride without previews gets the chart even when a screen reader is on.
  if (!viewModel.hasIntervalPreviews) return <ChartOrStats viewModel={viewModel} />;
  if (viewModel.isScreenReaderEnabled) return <PreviewsOrStats viewModel={viewModel} />;
  return <MainSectionPreviews viewModel={viewModel} />;
});

const ChartOrStats = observer(function ChartOrStats({ viewModel }: PlayerProps) {
  const [wantsStats, setWantsStats] = useState(false);
  // The wish outlives a turn of the device: stats opened in landscape give way to the chart in
  // portrait, and are back when the device is turned again.
  const showsStats = wantsStats && viewModel.isLandscape;
  return (
    <View style={styles.row}>
      {showsStats ? <ExtendedStats viewModel={viewModel} /> : <MainChart viewModel={viewModel} />}
      {viewModel.isLandscape && (
        <StatsToggleButton
          label={showsStats ? tStr('hide extended stats') : tStr('show extended stats')}
          points={showsStats ? 'right' : 'left'}
          onPress={() => setWantsStats(!wantsStats)}
        />
      )}
    </View>
  );
});

const PreviewsOrStats = observer(function PreviewsOrStats({ viewModel }: PlayerProps) {
  const [wantsStats, setWantsStats] = useState(false);
  // Without the test for landscape, a turn to portrait would leave the list hidden and no button
  // to bring it back.
  const showsStats = wantsStats && viewModel.isLandscape;
  // The label names what a press will bring. Unlike the list, the stats are mounted only while
  // they are shown.
  return (
    <View style={styles.row}>
      {viewModel.isLandscape && (
        <StatsToggleButton
          label={showsStats ? tStr('show interval preview') : tStr('show extended stats')}
          points={showsStats ? 'left' : 'right'}
          onPress={() => setWantsStats(!wantsStats)}
        />
      )}
      {/* The list stays mounted, because it announces the intervals. */}
      <View style={showsStats ? styles.hidden : styles.fill}>
        <IntervalPreviews viewModel={viewModel} />
      </View>
      {showsStats && <ExtendedStats viewModel={viewModel} />}
    </View>
  );
});

const MainSectionPreviews = observer(function MainSectionPreviews({ viewModel }: PlayerProps) {
  // A drag on the chart cannot both move the cursor and turn the page.
  const isLocked = viewModel.cursor.isCursorDraggable;
  // The stats come last, so the chart and the previews keep their places and keys when a turn of
  // the device adds or removes that page.
  const pages = [
    <MainChart key="chart" viewModel={viewModel} />,
    <IntervalPreviews key="previews" viewModel={viewModel} />,
    ...(viewModel.isLandscape ? [<ExtendedStats key="stats" viewModel={viewModel} />] : []),
  ];
  // One flag locks the pager and dims its dots, so the rider can see that the page will not turn.
  // The dots also report their element to the tour.
  return (
    <Pager
      pages={pages}
      isLocked={isLocked}
      renderControls={(paging) => (
        <PageDots {...paging} isDimmed={isLocked} dotsRef={viewModel.tour.refReporter('main-page-indicator')} />
      )}
    />
  );
});

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row' },
  fill: { flex: 1 },
  hidden: { display: 'none' },
});
