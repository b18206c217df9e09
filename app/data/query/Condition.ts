import type { DateTime } from '@app/core/dates/DateTime';
import { evaluate } from './evaluate';
import type { BinaryNode, CallNode, ExpressionNode } from './ExpressionNode';

/** A condition on entities in both its forms: the tree that SQL is made from, and the test on an entity in memory. */
export class Condition {
  constructor(readonly evalExpr: ExpressionNode) {}

  readonly expr = (entity: object): boolean => !!evaluate(this.evalExpr, entity);

  and(other: Condition): Condition {
    return this.joined('&&', other);
  }

  or(other: Condition): Condition {
    return this.joined('||', other);
  }

  private joined(operator: '&&' | '||', other: Condition): Condition {
    return new Condition({ type: 'logical', left: this.evalExpr, operator, right: other.evalExpr, group: true });
  }
}

/** One property of the entities that a condition is about. */
export class Field<Value> {
  constructor(readonly node: ExpressionNode) {}

  equals(value: Value | null): Condition {
    return this.compared('===', value);
  }

  differsFrom(value: Value | null): Condition {
    return this.compared('!==', value);
  }

  isAbove(value: NonNullable<Value>): Condition {
    return this.compared('>', value);
  }

  isAtLeast(value: NonNullable<Value>): Condition {
    return this.compared('>=', value);
  }

  isBelow(value: NonNullable<Value>): Condition {
    return this.compared('<', value);
  }

  isAtMost(value: NonNullable<Value>): Condition {
    return this.compared('<=', value);
  }

  isAfter(value: DateTime): Condition {
    return this.compared('>', value);
  }

  isBefore(value: DateTime): Condition {
    return this.compared('<', value);
  }

  /** The day in UTC begins after the moment. */
  isOnDayAfter(value: DateTime): Condition {
    return call('isAfter', this.node, valueOf(value), valueOf('days'));
  }

  isIn(values: Iterable<Value>): Condition {
    return call('includes', valueOf([...values]), this.node);
  }

  isNotIn(values: Iterable<Value>): Condition {
    return new Condition({ ...callNode('includes', valueOf([...values]), this.node), inverted: true });
  }

  /** The text contains the property's text. */
  isPartOf(text: string | Field<string>): Condition {
    return call('includes', text instanceof Field ? text.node : valueOf(text), this.node);
  }

  isTrue(): Condition {
    return new Condition(this.node);
  }

  isFalse(): Condition {
    return new Condition({ ...(this.node as CallNode), inverted: true });
  }

  toLowerCase(): Field<Value> {
    return new Field(callNode('toLowerCase', this.node));
  }

  trim(): Field<Value> {
    return new Field(callNode('trim', this.node));
  }

  private compared(operator: BinaryNode['operator'], value: unknown): Condition {
    return new Condition({ type: 'binary', left: this.node, operator, right: valueOf(value) });
  }
}

export type FieldsOf<Entity> = { readonly [Property in keyof Entity]-?: Field<Entity[Property]> };

/**
 * `rides.where((ride) => ride.isStable.isTrue().and(ride.updated.isAfter(lastSync)))`: written once, recorded when the
 * query is made, with the values of that moment.
 */
export type Predicate<Entity> = Condition | ((entity: FieldsOf<Entity>) => Condition);

export function conditionOf<Entity>(predicate: Predicate<Entity>): Condition {
  return typeof predicate === 'function' ? predicate(fields as FieldsOf<Entity>) : predicate;
}

/** A stand-in for an entity: reading any property yields a `Field` of that name. */
export const fields = new Proxy({}, { get: (_, property: string) => fieldOf(property) });

export function fieldOf<Value>(property: string): Field<Value> {
  return new Field({ type: 'member', properties: [property] });
}

function valueOf(value: unknown): ExpressionNode {
  return { type: 'value', value };
}

function callNode(fnName: CallNode['fnName'], callee: ExpressionNode, ...args: ExpressionNode[]): CallNode {
  return { type: 'call', fnName, callee, arguments: args };
}

function call(...args: Parameters<typeof callNode>): Condition {
  return new Condition(callNode(...args));
}
