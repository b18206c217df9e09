/** The lines of a text, whatever ends them. The end of the last line begins no further one. */
export function splitLines(text: string): string[] {
  const lines = text.split(/\r\n|\n|\r/);
  if (lines.at(-1) === '') lines.pop();
  return lines;
}

// Workout and ride files are read leniently: a number ends at the first character that does not belong to it, and a
// field without one is not a number.

export const readInteger = (field: string | undefined) => Number.parseInt(field ?? '', 10);

export const readDecimal = (field: string | undefined) => Number.parseFloat(field ?? '');
