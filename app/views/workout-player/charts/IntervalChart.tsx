import { Cursor } from '@app/widgets/charts/Cursor';
import { computed, compareStructural } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import type { PlayerProps } from '../layout/playerFrame';
import { getCurrentInterval } from './chartGeometry';
import { LiveChart } from './LiveChart';

/** The interval that is being ridden, with a margin on both sides. */
export const IntervalChart = observer(function IntervalChart({ viewModel }: PlayerProps) {
  const { controller } = viewModel;
  // The chart renders when the ride enters another interval, and not every second.
  const windows = useMemo(
    () =>
      computed(() => controller.course && getCurrentInterval(controller.course, controller.tickToDisplay ?? 0), {
        equals: compareStructural,
      }),
    [controller],
  ).get();
  if (!windows) return null;
  return (
    <LiveChart viewModel={viewModel} span={windows.chart} dimAfter={windows.interval[1]} testID="intervalChart">
      <TickLine viewModel={viewModel} />
    </LiveChart>
  );
});

const TickLine = observer(function TickLine({ viewModel }: PlayerProps) {
  return viewModel.isBackgrounded ? null : <Cursor currentTime={viewModel.readings.currentTime} />;
});
