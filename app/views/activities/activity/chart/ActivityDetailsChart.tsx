/*
 * Draws the lines of a recorded activity over time and a cursor with the readings below the
 * pointer. ActivityDetailsChartViewModel prepares everything beforehand: the time range, the
 * scale, the points of each line and the rows of the cursor. The component only arranges them, or
 * shows a text if there is no time to draw.
 */
import { BodyText } from '@app/components/text/BodyText';
import { tStr } from '@app/core/translation/tStr';
import type { ActivityFileModel } from '@app/formats/activity-file/ActivityFileModel';
import { Ftp, XAxis, YAxis } from '@app/widgets/charts/axes';
import { Chart, SvgContainer } from '@app/widgets/charts/Chart';
import { ReadingsCursor } from '@app/widgets/charts/ReadingsCursor';
import { CourseSeries, LineSeries, RawLineSeries } from '@app/widgets/charts/series';
import {
  CADENCE_LINE_SERIES_COLOR,
  HEART_RATE_LINE_SERIES_COLOR,
  PACE_LINE_SERIES_COLOR,
  POWER_LINE_SERIES_COLOR,
  SPEED_LINE_SERIES_COLOR,
  TARGET_LINE_SERIES_COLOR,
} from '@app/widgets/charts/seriesColors';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { CHART_HEIGHT, ChartPlaceholder } from '../../chartPlace';
import { ActivityDetailsChartViewModel, type ChartedActivity } from './ActivityDetailsChartViewModel';

/** The lines begin to the right of the labels of the paces. */
const INSET = { left: 0.21, right: 0.02 };

/** The chart of an activity, with a cursor that shows the readings of any second. */
export const ActivityDetailsChart = observer(function ActivityDetailsChart(
  props: ChartedActivity & { readonly model: ActivityFileModel },
) {
  // Taken apart because props is a new object in each render; the memo below has to compare the
  // single values.
  const { model, type, isExternal, isMetric, ftp } = props;
  // The constructor walks all points several times, so the view model is rebuilt only when one of
  // its inputs changes.
  const viewModel = useMemo(
    () => new ActivityDetailsChartViewModel(model, { type, isExternal, isMetric, ftp }),
    [model, type, isExternal, isMetric, ftp],
  );
  const { series, fullDataTimeRange: time } = viewModel;
  // Without points, or with a single one at second 0, the range has no width and nothing could be
  // placed along it.
  if (time.to === 0) {
    return (
      <ChartPlaceholder>
        <BodyText text={tStr('This activity has no recorded data.')} level="small" color="grey9" />
      </ChartPlaceholder>
    );
  }
  // Chart takes an FTP rather than a top value, hence the half: a ride with an FTP of 250 has a
  // yAxisScale of 500 and passes 250. In SVG later elements cover earlier ones, so the filled
  // altitude lies behind the measured lines and speed is on top.
  return (
    <Chart time={time} ftp={viewModel.yAxisScale / 2} inset={INSET} height={CHART_HEIGHT}>
      <SvgContainer>
        <XAxis timeFormat="HH:mm" />
        {viewModel.has('speed') && viewModel.hasPaces && <YAxis label={viewModel.axisLabel} />}
        <CourseSeries data={series.course} />
        {viewModel.ftp > 0 && <Ftp ftp={viewModel.ftp} />}
        <LineSeries data={series.altitude} stroke="none" fill="#ffffff33" />
        <RawLineSeries data={series.targetPower} stroke={TARGET_LINE_SERIES_COLOR} />
        <LineSeries data={series.cadence} stroke={CADENCE_LINE_SERIES_COLOR} />
        <LineSeries data={series.heartRate} stroke={HEART_RATE_LINE_SERIES_COLOR} />
        <LineSeries data={series.power} stroke={POWER_LINE_SERIES_COLOR} />
        <LineSeries
          data={series.speed}
          stroke={viewModel.hasPaces ? PACE_LINE_SERIES_COLOR : SPEED_LINE_SERIES_COLOR}
        />
      </SvgContainer>
      <ReadingsCursor label={tStr('Activity chart')} readingsAt={viewModel.readingsAt} />
    </Chart>
  );
});
