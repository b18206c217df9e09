import type { CompiledMessage, Piece } from '../../app/i18n/Catalog';

/** The values that a message takes, each with its kind and style: the same in every language. */
export function placeholdersOf(message: CompiledMessage): string[] {
  const inPieces = (pieces: readonly Piece[]): string[] =>
    pieces.flatMap((piece) => {
      if (typeof piece === 'string') return [];
      const [name, kind = 'text', detail = ''] = piece;
      if (typeof detail === 'string') return [`${name},${kind},${detail}`];
      return [`${name},${kind}`, ...Object.values(detail).flatMap(inPieces)];
    });
  return typeof message === 'string' ? [] : [...new Set(inPieces(message))].sort();
}
