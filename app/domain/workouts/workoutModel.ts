/*
 * Translates a workout from the web service into columns of the workout table. Plain fields are
 * renamed, dates and durations are parsed, and the text of the workout file is reduced to
 * intervals, a compact course and filter columns. Both sections of that text go through
 * `sectionOf`, which splits it into lines and tab-separated fields.
 */
import { parseTimeSpan } from '@app/core/dates/timeSpan';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { IInterval } from '@app/data/tables/storedRecords';
import type { workoutTable } from '@app/data/tables/workoutTables';
import { readDecimal, readInteger } from '@app/formats/textFields';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import { getFilterIntervalData } from '@app/formats/workout-file/intervalLengths';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import { ifPresent, parseInstant, withoutAbsent } from '../entities/modelFields';

type WorkoutRow = RowOf<typeof workoutTable>;
/**
 * Follows from what `summarize` returns, so a column added there leaves the copied fields of the
 * model by itself.
 */
type Derived = keyof ReturnType<typeof summarize>;
type Copied = Omit<WorkoutRow, Derived | 'alternateDescription' | 'creatorId' | 'created' | 'updated' | 'duration'>;

/** A workout as the web service sends it. */
export type WorkoutModel = { [Name in keyof Copied as Capitalize<Name>]?: Copied[Name] } & {
  Id: number;
  /** The creator. */
  MemberId?: number;
  WorkoutAlternateDescription?: string | null;
  Created?: string | null;
  Updated?: string | null;
  Duration?: string | null;
  /** The text of the workout file. */
  Data?: string | null;
};

/** Fields that the model lacks stay absent. */
export function toPartialEntity(model: WorkoutModel): Partial<WorkoutRow> {
  // An empty or null date or duration counts as absent, not as a cleared value. `Data` differs: an
  // empty string is still summarised, into no intervals and an empty course, while null or a
  // missing text leaves those columns out.
  return withoutAbsent({
    id: model.Id,
    alternateDescription: ifPresent(model.WorkoutAlternateDescription, (text) => text || null),
    averageFtpPercent: model.AverageFtpPercent,
    clientSupportLevel: model.ClientSupportLevel,
    creatorId: model.MemberId,
    description: model.Description,
    externalProviderType: model.ExternalProviderType,
    externalWorkoutId: model.ExternalWorkoutId,
    ftpMultiplier: model.FtpMultiplier,
    goals: model.Goals,
    hasText: model.HasText,
    intensityFactor: model.IntensityFactor,
    isActive: model.IsActive,
    name: model.Name,
    outsideEquivalentId: model.OutsideEquivalentId,
    profileId: model.ProfileId,
    progressionId: model.ProgressionId,
    rungmark: model.Rungmark,
    tss: model.Tss,
    type: model.Type,
    created: model.Created ? parseInstant(model.Created) : undefined,
    updated: model.Updated ? parseInstant(model.Updated) : undefined,
    duration: model.Duration ? parseTimeSpan(model.Duration) : undefined,
    ...(typeof model.Data === 'string' && summarize(model.Data)),
  });
}

/**
 * Minutes become seconds: a line with 5 and 75 gives 300 seconds at 75 percent, which `summarize`
 * writes as '300,75'.
 */
export function getCourseData(text: string): CoursePoint[] {
  return sectionOf(text, '[COURSE DATA]').map(([minutes, percent]) => ({
    seconds: readDecimal(minutes) * 60,
    ftpPercent: readInteger(percent),
  }));
}

/**
 * Start and end are taken unscaled, unlike the minutes of the course. A line without a third field
 * gets an empty name.
 */
export function getIntervalData(text: string): IInterval[] {
  return sectionOf(text, '[INTERVAL DATA]').map(([start, end, name = '']) => ({
    start: readInteger(start),
    end: readInteger(end),
    name,
  }));
}

/** The columns from which lists draw and filter a workout without reading its file. */
function summarize(text: string) {
  // The stored list keeps the interval of the whole workout; it is left out only for the filter
  // columns.
  const intervals = getIntervalData(text);
  return {
    intervals,
    coursePoints: getCourseData(text)
      .map(({ seconds, ftpPercent }) => `${seconds},${ftpPercent}`)
      .join(';'),
    // The interval of the whole workout would make every workout one of long intervals.
    ...getFilterIntervalData(intervals.filter((interval) => !isWorkoutInterval(interval))),
  };
}

/** The fields of each line. The web service ends lines with CR LF, and no other end counts. */
function sectionOf(text: string, heading: string): string[][] {
  const lines = text.split('\r\n');
  const start = lines.findIndex((line) => line.includes(heading));
  // A text with bare LF ends is one single line. The heading is then found in it, but nothing
  // follows, so the section is empty as well.
  if (start < 0) return [];
  const rest = lines.slice(start + 1);
  // Any end marker closes the section, whatever name it carries. Without one the section runs to
  // the end of the text.
  const end = rest.findIndex((line) => /\[END.+\]/.test(line));
  return (end < 0 ? rest : rest.slice(0, end)).filter(Boolean).map((line) => line.split('\t'));
}
