/*
 * Draws the course, heart rate and power of an indoor ride as a chart without axes, or the stored
 * image of an outdoor one. The ride file is read by the ride's id and turned into series that
 * share one time axis. Until they arrive, an empty box of the same size holds the place, so the
 * layout around it does not jump.
 */
import { useContainer } from '@app/core/container/useContainer';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { AspectRatio } from '@app/domain/rides/rideFilePaths';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { Size } from '@platform/device/dimensions';
import { StyleSheet, View } from 'react-native';
import { Chart, SvgContainer } from '../charts/Chart';
import { makeRideSeries } from '../charts/rideSeries';
import { CourseSeries, LineSeries } from '../charts/series';
import { HEART_RATE_LINE_SERIES_COLOR, POWER_LINE_SERIES_COLOR } from '../charts/seriesColors';
import { RecordImage } from '../pictures/RecordImage';

export interface RideProfileProps extends Size {
  readonly workoutRecord: WorkoutRecord;
}

/** The picture of a ride on a shared card. An indoor one is drawn from the ride file: its stored picture comes later. */
export function RideProfile({ workoutRecord: ride, ...size }: RideProfileProps) {
  const files = useContainer(ActivityDataService);
  // The hook runs for outdoor rides too, with null for the id, because hooks must be called in the
  // same order on every render. The return for outdoor rides therefore comes after it.
  const { value: series, hasFailed } = useLoaded(ride.isOutside ? null : ride.id, async (id) =>
    makeRideSeries(await files.readData(id), ride.ftp),
  );
  if (ride.isOutside)
    return <RecordImage {...size} record={ride} ratio={AspectRatio.WideScreen} transparentBackground />;
  // After a failed load the box stays empty, but it is no longer marked as busy.
  if (!series) return <View aria-busy={!hasFailed} style={size} />;
  // Without axes the scale can end just above the highest point.
  const peak = [...series.course, ...series.power, ...series.heartRate].reduce(
    (most, { y }) => Math.max(most, y ?? 0),
    0,
  );
  // The lower value wins: a peak of 300 gives 156, which is used unless the scale of the series is
  // smaller.
  return (
    <Chart {...size} time={series.time} ftp={Math.min(0.52 * peak, series.scale)} xAxisHeight={0} style={styles.clear}>
      <SvgContainer>
        <CourseSeries data={series.course} />
        <LineSeries data={series.heartRate} stroke={HEART_RATE_LINE_SERIES_COLOR} />
        <LineSeries data={series.power} stroke={POWER_LINE_SERIES_COLOR} />
      </SvgContainer>
    </Chart>
  );
}

const styles = StyleSheet.create({ clear: { backgroundColor: 'transparent' } });
