/*
 * Loads the file of one workout by its id, parses it and draws its course as a chart with a cursor
 * that reads out the targets. The outer component handles loading, the failure text and the retry,
 * and hands the parsed file to the inner chart with the member's FTP and the zone's colour. The
 * inner chart converts the sparse points to milliseconds and watts for drawing. The cursor does
 * not use that drawn series: it goes back to the file for each time it is asked about, so its
 * percentages do not depend on the scale of the chart.
 */
import { InlineFailure } from '@app/components/failures/loadFailures';
import { Loading } from '@app/components/feedback/Loading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import type { ProgressionId } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { formatClock } from '@app/core/units/clockTexts';
import { secondsToMilliseconds } from '@app/core/units/conversions';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { WorkoutRepository } from '@app/data/repositories/WorkoutRepository';
import { MemberService } from '@app/domain/member/MemberService';
import { workoutDuration } from '@app/formats/pictures/chartLines';
import { splitLines } from '@app/formats/textFields';
import { parseWorkoutFile } from '@app/formats/workout-file/parseWorkoutFile';
import type { ParsedWorkoutFile } from '@app/formats/workout-file/WorkoutFile';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Ftp, XAxis, YAxis } from '../charts/axes';
import { Chart, SvgContainer } from '../charts/Chart';
import { type Reading, ReadingsCursor } from '../charts/ReadingsCursor';
import { CourseSeries } from '../charts/series';
import { getProgressionColor } from '../levels/zones';
import { findFtpPercentAtTime, findIntervalDurationAtTime } from './courseReadings';

/** The profile of a workout, with a cursor that shows its targets. */
export const WorkoutDetailsChartContainer = observer(function WorkoutDetailsChartContainer(props: {
  readonly workout: { readonly id: number; readonly progressionId: ProgressionId | null };
}) {
  const repository = useContainer(WorkoutRepository);
  // Zero covers both a missing member and a member without an FTP. The chart below tests for it
  // before it shows anything in watts.
  const ftp = useContainer(MemberService).current?.ftp ?? 0;
  const read = async (id: number) => parseWorkoutFile(splitLines(await repository.readData(id)));
  const { value: file, hasFailed, retry } = useLoaded(props.workout.id, read);
  return (
    <View style={styles.area}>
      {file && <ProfileChart file={file} ftp={ftp} color={getProgressionColor(props.workout.progressionId)} />}
      {!file && !hasFailed && <Loading />}
      {hasFailed && <InlineFailure text={tStr('The profile of this workout could not be loaded.')} onRetry={retry} />}
    </View>
  );
});

interface ProfileProps {
  readonly file: ParsedWorkoutFile;
  readonly ftp: number;
}

const ProfileChart = observer(function ProfileChart({ file, ftp, color }: ProfileProps & { readonly color: string }) {
  // A rider without an FTP still sees the shape, but no watts.
  const scale = ftp || 100;
  // With an FTP of 250, a point at 600 seconds and 50% becomes x 600000 and y 125. Without an FTP
  // the scale is 100, so y is simply the percentage. The memo keeps the same array until the file
  // or the scale changes.
  const courseSeriesData = useMemo(
    () =>
      file.sparsePoints.map(({ seconds, ftpPercent }) => ({
        x: secondsToMilliseconds(seconds),
        y: (scale * ftpPercent) / 100,
      })),
    [file, scale],
  );
  // The chart gets the scale, which is never zero, while the watt axis and the FTP line depend on
  // the real FTP and disappear without one.
  return (
    <Chart time={{ from: 0, to: secondsToMilliseconds(workoutDuration(file.sparsePoints)) }} ftp={scale}>
      <SvgContainer>
        <XAxis timeFormat="HH:mm" />
        {ftp > 0 && <YAxis />}
        <CourseSeries data={courseSeriesData} color={color} />
        {ftp > 0 && <Ftp ftp={ftp} />}
      </SvgContainer>
      <ReadingsCursor label={tStr('Workout profile')} readingsAt={(time) => readingsAt(time, { file, ftp })} />
    </Chart>
  );
});

/**
 * The time is in milliseconds. Watts are computed from the unrounded percentage: 87.5% of 250
 * reads as 88% and 219 watts, not the 220 that 88% would give.
 */
function readingsAt(time: number, { file, ftp }: ProfileProps): Reading[] {
  const percent = findFtpPercentAtTime(file.sparsePoints, time);
  return [
    { label: tStr('Time'), value: formatClock(time, 'hh:mm:ss') },
    { label: tStr('Target FTP'), value: `${Math.round(percent)}%` },
    ...(ftp > 0 ? [{ label: tStr('Target'), value: `${Math.round((percent * ftp) / 100)} ${tStr('watts')}` }] : []),
    { label: tStr('Interval Time'), value: formatClock(findIntervalDurationAtTime(file, time), 'mm:ss') },
  ];
}

const styles = StyleSheet.create({
  area: { height: 200, backgroundColor: colors.grey2 },
});
