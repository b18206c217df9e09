import { Pager } from '@app/components/pager/Pager';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PlayerProps } from '../layout/playerFrame';
import { ExtendedStats } from '../stats/ExtendedStats';
import { IntervalChart } from './IntervalChart';
import { PageDots, StatsToggleButton } from './pageControls';

/** The middle of the player in portrait: the interval's chart, and on a second page the extended stats. */
export const IntervalSection = observer(function IntervalSection({ viewModel }: PlayerProps) {
  if (viewModel.isScreenReaderEnabled) {
    return viewModel.hasIntervalPreviews ? <StatsOnRequest viewModel={viewModel} /> : null;
  }
  return (
    <Pager
      pages={[<IntervalChart key="chart" viewModel={viewModel} />, <ExtendedStats key="stats" viewModel={viewModel} />]}
      renderControls={(paging) => <PageDots {...paging} />}
    />
  );
});

/** The stats are hidden at first, so that a screen reader gets quickly from the live figures to the intervals. */
const StatsOnRequest = observer(function StatsOnRequest({ viewModel }: PlayerProps) {
  const [isShown, setIsShown] = useState(false);
  return (
    <View style={styles.row}>
      <StatsToggleButton
        label={isShown ? tStr('hide extended stats') : tStr('show extended stats')}
        points={isShown ? 'left' : 'right'}
        onPress={() => setIsShown(!isShown)}
      />
      {isShown && <ExtendedStats viewModel={viewModel} />}
    </View>
  );
});

const styles = StyleSheet.create({ row: { flex: 1, flexDirection: 'row' } });
