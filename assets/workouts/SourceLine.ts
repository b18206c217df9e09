/** A line of a catalogue's source with the lines that are indented below it. */
export interface SourceLine {
  readonly text: string;
  /** The file and the line, for error messages. */
  readonly place: string;
  readonly children: readonly SourceLine[];
}

export const keyword = ({ text }: SourceLine) => text.split(' ', 1)[0]!;
/** What follows the keyword. */
export const value = ({ text }: SourceLine) => text.slice(text.indexOf(' ') + 1);

export function sourceError({ text, place }: Pick<SourceLine, 'text' | 'place'>, problem: string): Error {
  return new Error(`${place}: ${problem}: ${text}`);
}

/** Skips empty lines and comments, which begin with "#". */
export function readSourceLines(source: string, file: string): readonly SourceLine[] {
  const top: SourceLine[] = [];
  const open: { indent: number; children: SourceLine[] }[] = [{ indent: -1, children: top }];
  source.split('\n').forEach((line, index) => {
    const text = line.trim();
    if (!text || text.startsWith('#')) return;
    const indent = line.search(/\S/);
    while (open.at(-1)!.indent >= indent) open.pop();
    const children: SourceLine[] = [];
    open.at(-1)!.children.push({ text, place: `${file}:${index + 1}`, children });
    open.push({ indent, children });
  });
  return top;
}
