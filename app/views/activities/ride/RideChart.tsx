/*
 * Draws the recorded ride as a chart, or a notice when there is nothing to draw. The recording is
 * first turned into series that come with a time range and a scale for the chart. The cursor, on
 * the other hand, looks its readings up in the recording itself, in the member's units.
 */
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { CyclingData } from '@app/formats/ride-file/CyclingData';
import { Ftp, XAxis, YAxis } from '@app/widgets/charts/axes';
import { Chart, SvgContainer } from '@app/widgets/charts/Chart';
import { ReadingsCursor } from '@app/widgets/charts/ReadingsCursor';
import { makeRideSeries } from '@app/widgets/charts/rideSeries';
import { CourseSeries, LineSeries, RawLineSeries } from '@app/widgets/charts/series';
import {
  CADENCE_LINE_SERIES_COLOR,
  HEART_RATE_LINE_SERIES_COLOR,
  POWER_LINE_SERIES_COLOR,
  TARGET_LINE_SERIES_COLOR,
} from '@app/widgets/charts/seriesColors';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { CHART_HEIGHT, ChartPlaceholder } from '../chartPlace';
import { rideReadingsAt } from './rideReadings';

export interface RideChartProps {
  readonly workoutRecord: WorkoutRecord;
  readonly cyclingData: CyclingData;
}

/** The readings of a ride over the course of its workout, with a cursor that shows those of any second. */
export const RideChart = observer(function RideChart({
  workoutRecord: { ftp, isOutside },
  cyclingData,
}: RideChartProps) {
  const isMetric = useContainer(MemberService).current?.isMetric ?? true;
  // Rebuilt when the recording or the FTP changes. A re-sync gets here by replacing the
  // cyclingData object; a change of units leaves the series alone.
  const series = useMemo(() => makeRideSeries(cyclingData, ftp), [cyclingData, ftp]);
  // Stands after the hooks, which have to run in the same order on every render. A time range that
  // ends at 0 has no width to draw on.
  if (series.time.to === 0) {
    return (
      <ChartPlaceholder>
        <BodyText text={tStr('This ride has no recorded data.')} level="small" color="grey9" />
      </ChartPlaceholder>
    );
  }
  // SVG paints in document order, so the course lies at the back and the power line on top. The
  // elevation is a filled shape without an outline. The FTP line is left out when the ride's FTP
  // is 0.
  return (
    <Chart time={series.time} ftp={series.scale} height={CHART_HEIGHT}>
      <SvgContainer>
        <XAxis timeFormat="HH:mm" />
        <YAxis />
        <CourseSeries data={series.course} />
        {ftp > 0 && <Ftp ftp={ftp} />}
        <LineSeries data={series.elevation} stroke="none" fill="rgba(255, 255, 255, 0.2)" />
        <RawLineSeries data={series.target} stroke={TARGET_LINE_SERIES_COLOR} />
        <LineSeries data={series.cadence} stroke={CADENCE_LINE_SERIES_COLOR} />
        <LineSeries data={series.heartRate} stroke={HEART_RATE_LINE_SERIES_COLOR} />
        <LineSeries data={series.power} stroke={POWER_LINE_SERIES_COLOR} />
      </SvgContainer>
      <ReadingsCursor
        label={tStr('Ride chart')}
        readingsAt={(time) => rideReadingsAt(time, cyclingData, { isOutside, isMetric })}
      />
    </Chart>
  );
});
