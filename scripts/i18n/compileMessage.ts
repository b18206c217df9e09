/*
 * Turns a message text into data that can be shown without parsing: the text itself if it holds no
 * values, else a list of literal strings and tuples. A recursive descent over the text does this
 * with one shared position, which moves past whatever a step accepts and otherwise stays put.
 * Plural cases hold lists of pieces again, so the same loop reads the whole text and the inside of
 * a case.
 */
import type { CompiledMessage, Piece, PluralCases, PluralCategory } from '../../app/i18n/Catalog';

const CATEGORIES: readonly PluralCategory[] = ['one', 'two', 'few', 'many', 'other'];

/**
 * Breaks an ICU message into its pieces, so that the application needs no parser. An apostrophe is an ordinary
 * character, never an escape. Throws a SyntaxError that tells what is wrong.
 */
export function compileMessage(text: string): CompiledMessage {
  const pieces = new MessageParser(text).parse();
  // `Hi {name}` becomes `['Hi ', ['name']]`, while a text without values comes back unchanged.
  return pieces.every((piece) => typeof piece === 'string') ? text : pieces;
}

class MessageParser {
  private position = 0;

  constructor(private readonly text: string) {}

  parse(): Piece[] {
    const pieces = this.pieces(false);
    // The loop stops at the end or at a `}` it cannot consume, so any rest begins with a stray
    // brace.
    if (this.position < this.text.length) this.fail('a closing brace too many');
    return pieces;
  }

  private pieces(inPlural: boolean): Piece[] {
    const pieces: Piece[] = [];
    for (;;) {
      // Only inside a plural is `#` cut out as a piece of its own; elsewhere it stays part of the
      // literal.
      const literal = this.take(inPlural ? /[^{}#]*/y : /[^{}]*/y);
      if (literal) pieces.push(literal);
      if (inPlural && this.skip('#')) pieces.push('#');
      else if (this.skip('{')) pieces.push(this.value(inPlural));
      else return pieces;
    }
  }

  private value(inPlural: boolean): Piece {
    const name = this.word('the name of a value');
    if (this.skip('}')) return [name];
    this.expect(',');
    const kind = this.word('"number" or "plural"');
    if (kind === 'number') {
      const style = this.skip(',') ? this.word('the name of a number style') : undefined;
      this.expect('}');
      return style ? [name, kind, style] : [name, kind];
    }
    if (kind !== 'plural') this.fail(`the unknown kind "${kind}"`);
    if (inPlural) this.fail('a plural inside a plural');
    this.expect(',');
    return [name, 'plural', this.cases()];
  }

  private cases(): PluralCases {
    const cases: Partial<Record<PluralCategory, Piece[]>> = {};
    while (!this.skip('}')) {
      const word = this.word('a plural category');
      const category = CATEGORIES.find((known) => known === word) ?? this.fail(`the unknown plural category "${word}"`);
      this.expect('{');
      cases[category] = this.pieces(true);
      this.expect('}');
    }
    // `{n, plural, one {# ride} other {# rides}}` yields `['n', 'plural', { one: ['#', ' ride'],
    // other: ['#', ' rides'] }]`.
    return { ...cases, other: cases.other ?? this.fail('a plural without the case "other"') };
  }

  private word(expected: string): string {
    this.take(/\s*/y);
    const word = this.take(/\w+/y) || this.fail(`something else where ${expected} belongs`);
    this.take(/\s*/y);
    return word;
  }

  private expect(sign: string): void {
    if (!this.skip(sign)) this.fail(`no "${sign}" where one belongs`);
  }

  private skip(sign: string): boolean {
    const found = this.text[this.position] === sign;
    if (found) this.position += 1;
    return found;
  }

  private take(pattern: RegExp): string {
    // The patterns are sticky, so they match exactly at this index or not at all, and nothing is
    // skipped unnoticed.
    pattern.lastIndex = this.position;
    const taken = pattern.exec(this.text)?.[0] ?? '';
    this.position += taken.length;
    return taken;
  }

  private fail(found: string): never {
    throw new SyntaxError(`${JSON.stringify(this.text)} has ${found}, at character ${this.position + 1}`);
  }
}
