export type PluralCategory = 'one' | 'two' | 'few' | 'many' | 'other';

/** A value as text, a value as a number in an optional named style, or a choice by count. */
export type ValuePiece =
  | readonly [name: string]
  | readonly [name: string, kind: 'number', style?: string]
  | readonly [name: string, kind: 'plural', cases: PluralCases];

/** Inside a case of a plural choice, the piece "#" stands for the count. */
export type Piece = string | ValuePiece;

export type PluralCases = { readonly other: readonly Piece[] } & Partial<
  Readonly<Record<PluralCategory, readonly Piece[]>>
>;

/** Plain text, or the pieces of a message that carries values. */
export type CompiledMessage = string | readonly Piece[];

export type PluralRule = (count: number | string, ordinal?: boolean) => PluralCategory;

/** The texts of one language, keyed by the English text that the code asks for. */
export interface Catalog {
  readonly messages: Readonly<Record<string, CompiledMessage>>;
  readonly languageData: { readonly plurals: PluralRule };
}
