// The language in which a characteristic's layout is written down, and its interpreter.

import { toNumber } from './bytes';

export type Props = Record<string, unknown>;
type Enumerations = readonly (readonly [number, unknown])[];

export interface BitEntry {
  readonly name?: string;
  /** With a prop, the entry's value is also stored beside the field. */
  readonly prop?: string;
  /** In bits; 1 by default. */
  readonly size?: number;
  readonly enumerations?: Enumerations;
}

export interface Field {
  /** A field without a prop is skipped. */
  readonly prop?: string;
  /** In bytes. */
  readonly length?: number;
  readonly signed?: boolean;
  readonly coefficient?: { readonly base: number; readonly exponent: number };
  readonly offset?: number;
  /** The field is present when this entry of an earlier bit field is set or, with 'clear', when it is not. */
  readonly condition?: readonly [prop: string, index: number, when?: 'clear'];
  /** The field is present when an earlier field has this value. */
  readonly discriminator?: readonly [prop: string, value: unknown];
  /** The field reads 0 when the value ends before it. Any other field that is cut off stays absent. */
  readonly zeroWhenCut?: boolean;
  readonly bitField?: readonly BitEntry[];
  readonly fields?: readonly Field[];
  /** The sub-fields are unsigned numbers that lie side by side. */
  readonly concat?: boolean;
  readonly enumerations?: Enumerations;
  readonly transform?: (target: Props, rest: Uint8Array) => readonly [result: unknown, length: number];
}

interface Interpretation {
  readonly result: unknown;
  readonly length: number;
  readonly extraProps?: Props;
}

export abstract class FieldDefinition {
  constructor(protected readonly field: Field) {}

  permit(target: Props): boolean {
    const { condition, discriminator } = this.field;
    if (!condition) return !discriminator || target[discriminator[0]] === discriminator[1];
    const [prop, index, when] = condition;
    const flags = target[prop];
    return Array.isArray(flags) && (when === 'clear' ? !flags[index] : !!flags[index]);
  }

  /** Stores the field in the target, and returns how many bytes it takes. */
  assign(target: Props, rest: Uint8Array): number {
    if (!this.permit(target)) return 0;
    const { result, length, extraProps } = this.interpret(rest, target);
    const { prop, zeroWhenCut } = this.field;
    if (length > rest.length && !zeroWhenCut) return rest.length;
    Object.assign(target, extraProps);
    if (prop) target[prop] = result;
    return length;
  }

  protected abstract interpret(rest: Uint8Array, target: Props): Interpretation;

  protected get length(): number {
    return this.field.length ?? 0;
  }

  protected numberIn(rest: Uint8Array): number {
    return toNumber(rest.subarray(0, this.length), this.field.signed);
  }
}

class PlainFieldDefinition extends FieldDefinition {
  protected interpret(rest: Uint8Array): Interpretation {
    return { result: scaled(this.numberIn(rest), this.field), length: this.length };
  }
}

class EnumerationsFieldDefinition extends FieldDefinition {
  protected interpret(rest: Uint8Array): Interpretation {
    return { result: lookUp(this.field.enumerations, this.numberIn(rest)), length: this.length };
  }
}

class BitFieldDefinition extends FieldDefinition {
  protected interpret(rest: Uint8Array): Interpretation {
    let word = this.numberIn(rest);
    const extraProps: Props = {};
    const result = this.field.bitField?.map(({ prop, size = 1, enumerations }) => {
      const bits = word % 2 ** size;
      word = Math.floor(word / 2 ** size);
      if (prop) extraProps[prop] = lookUp(enumerations, bits) ?? (size === 1 ? bits !== 0 : bits);
      return bits;
    });
    return { result, extraProps, length: this.length };
  }
}

class ComplexFieldDefinition extends FieldDefinition {
  private readonly members = (this.field.fields ?? []).map(createDefinition);

  protected interpret(rest: Uint8Array): Interpretation {
    const result: Props = {};
    const taken = assignAll(this.members, result, rest);
    // A packed group is one number, so it is there as a whole or not at all.
    const packed = this.field.concat ? this.field.fields?.reduce((sum, { length = 0 }) => sum + length, 0) : undefined;
    return { result, length: packed ?? taken };
  }
}

class FunctionFieldDefinition extends FieldDefinition {
  protected interpret(rest: Uint8Array, target: Props): Interpretation {
    const [result, length] = this.field.transform?.(target, rest) ?? [undefined, 0];
    return { result, length };
  }
}

export function createDefinition(field: Field): FieldDefinition {
  if (field.bitField) return new BitFieldDefinition(field);
  if (field.fields) return new ComplexFieldDefinition(field);
  if (field.enumerations) return new EnumerationsFieldDefinition(field);
  if (field.transform) return new FunctionFieldDefinition(field);
  return new PlainFieldDefinition(field);
}

/** Reads the fields one after another, and returns how many bytes they take. */
export function assignAll(fields: readonly FieldDefinition[], target: Props, bytes: Uint8Array): number {
  return fields.reduce((offset, field) => offset + field.assign(target, bytes.subarray(offset)), 0);
}

function scaled(number: number, { coefficient, offset = 0 }: Field): number {
  const { base = 1, exponent = 0 } = coefficient ?? {};
  // Dividing by a whole number gives the nearest decimal: 3 / 10 is 0.3, and 3 * 0.1 is not.
  return (exponent < 0 ? number / base ** -exponent : number * base ** exponent) + offset;
}

function lookUp(enumerations: Enumerations | undefined, number: number): unknown {
  return enumerations?.find(([key]) => key === number)?.[1];
}

/** An unsigned number of so many bytes. */
export function unsigned(prop: string, length: number, more?: Field): Field {
  return { prop, length, ...more };
}

export function signed(prop: string, length: number, more?: Field): Field {
  return { prop, length, signed: true, ...more };
}

/** Scales a number by a power of ten. */
export function decimals(places: number): Field {
  return { coefficient: { base: 10, exponent: -places } };
}

/** The field `flags`, a list of the bits with these names. */
export function flags(length: number, ...names: string[]): Field {
  return { prop: 'flags', length, bitField: names.map((name) => ({ name })) };
}

export function ifFlag(index: number, when?: 'clear'): Field {
  return { condition: ['flags', index, when] };
}
