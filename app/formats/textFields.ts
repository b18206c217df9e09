/** The lines of a text, with any kind of line end. A line end after the last line adds no empty line. */
export function splitLines(text: string): string[] {
  const lines = text.split(/\r\n|\n|\r/);
  if (lines.at(-1) === '') lines.pop();
  return lines;
}

// Workout and ride files are read leniently: a number ends at the first character that does not belong to it, and a
// field without one is not a number.

export const readInteger = (field: string | undefined) => Number.parseInt(field ?? '', 10);

export const readDecimal = (field: string | undefined) => Number.parseFloat(field ?? '');
