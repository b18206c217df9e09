import type { Piece, ValuePiece } from '@app/i18n/Catalog';
import type { ActiveLanguage } from './activeLanguage';
import { englishCatalog } from './languageCatalogs';
import { type Decimals, numberFormat } from './numberFormat';

export type MessageFormats = Readonly<Record<string, Decimals>>;

/**
 * The pieces of a message in the given language, in order, numbers written and plurals chosen. Values stay what they
 * are, so that a screen can put an element among the words.
 */
export function renderMessage<Value>(
  { locale, catalog }: ActiveLanguage,
  id: string,
  values: Readonly<Record<string, Value>> = {},
  formats: MessageFormats = {},
): (string | Value)[] {
  const message = textOf(catalog.messages, id) ?? textOf(englishCatalog.messages, id) ?? id;
  if (typeof message === 'string') return [message];

  const writeNumber = (value: unknown, style?: string) =>
    numberFormat(locale, style ? formats[style] : undefined).format(Number(value));

  const render = (pieces: readonly Piece[], count?: string): (string | Value)[] =>
    pieces.flatMap((piece) => {
      if (typeof piece !== 'string') return renderValue(piece);
      return piece === '#' && count !== undefined ? count : piece;
    });

  const renderValue = (piece: ValuePiece): (string | Value)[] => {
    const value = values[piece[0]];
    if (value === undefined) return [`{${piece[0]}}`];
    if (piece.length === 1) return [value];
    if (piece[1] === 'number') return [writeNumber(value, piece[2])];
    const [, , cases] = piece;
    return render(cases[catalog.languageData.plurals(value as number)] ?? cases.other, writeNumber(value));
  };

  return render(message);
}

/** An id may be any text, also "constructor". */
function textOf<Message>(messages: Readonly<Record<string, Message>>, id: string): Message | undefined {
  return Object.hasOwn(messages, id) ? messages[id] : undefined;
}
