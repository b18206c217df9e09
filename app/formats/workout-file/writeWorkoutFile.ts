/*
 * Builds the text of a workout file from its parsed form, section by section, as tab-separated
 * records between a header and an end line. The field order here must match the one that
 * `parseWorkoutFile` expects, so the two have to change together.
 */
import type { ParsedWorkoutFile, TrainerModeTransition, WorkoutText } from './WorkoutFile';

/** Writes what `parseWorkoutFile` reads. Some readers know only lines that end in CR LF. */
export function writeWorkoutFile(file: ParsedWorkoutFile): string {
  const { sparsePoints, realIntervals, trainerModes, workoutTexts, cooldownTextStart } = file;
  // The cool-down line has to stand before the texts, because the parser compares each text with
  // it while reading.
  const lines = [
    ...section(
      'COURSE DATA',
      sparsePoints.map(({ seconds, ftpPercent }) => [seconds / 60, ftpPercent]),
    ),
    ...section(
      'INTERVAL DATA',
      realIntervals.map(({ start, end, name, isTest }) => [start, end, name, ...(isTest ? ['TEST'] : [])]),
    ),
    ...(cooldownTextStart === null ? [] : [`COOLDOWN TEXT START ${cooldownTextStart}`]),
    ...section('COURSE TEXT', workoutTexts.map(textFields)),
    ...section('MODE DATA', trainerModes.map(transitionFields)),
  ];
  return lines.map((line) => `${line}\r\n`).join('');
}

type Field = string | number;

/**
 * An empty list writes no header either; it reads back as an empty list.
 */
function section(name: string, records: readonly (readonly Field[])[]): string[] {
  if (records.length === 0) return [];
  return [`[${name}]`, ...records.map((fields) => fields.map(oneField).join('\t')), `[END ${name}]`];
}

/** A tab or a line end inside a name or a text would begin a new field. */
const oneField = (field: Field) => String(field).replace(/[\t\r\n]+/g, ' ');

function textFields({ startTicks, durationTicks, text, rampTestCooldownOffset }: WorkoutText): Field[] {
  if (rampTestCooldownOffset === null) return [startTicks, text, durationTicks];
  // The parser adds the offset to the start, so it is taken off here: 110 with offset 10 is
  // written as 100. Four empty fields put the offset in the eighth place.
  return [startTicks - rampTestCooldownOffset, text, durationTicks, '', '', '', '', rampTestCooldownOffset];
}

/**
 * The data decides the keyword, not `type`. Without `ergModeData`, `standardModeData` must be set.
 */
function transitionFields({ tick, ergModeData, standardModeData }: TrainerModeTransition): Field[] {
  return ergModeData ? [tick, 'ERG', ergModeData.power] : [tick, 'SLOPE', standardModeData!.level];
}
