/*
 * Computes an expression for an entity in memory by walking the same tree that is written as SQL.
 * `evaluate` resolves operands first and hands them to `compare` or `evaluateCall`. Where
 * JavaScript and SQL differ, above all on null, the code follows SQL.
 */
import { type DateTime, isDateTime, isDuration } from '@app/core/dates/DateTime';
import type { BinaryNode, CallNode, ExpressionNode } from './ExpressionNode';

/** The value of the expression for an entity in memory. It answers as the database does. */
export function evaluate(node: ExpressionNode, entity: object): unknown {
  switch (node.type) {
    case 'value':
      return node.value;
    case 'member': {
      const value = (entity as Record<string, unknown>)[node.properties[0]];
      return node.inverted ? !value : value;
    }
    case 'binary':
      return compare(node, comparable(evaluate(node.left, entity)), comparable(evaluate(node.right, entity)));
    case 'logical':
      return node.operator === '&&'
        ? evaluate(node.left, entity) && evaluate(node.right, entity)
        : evaluate(node.left, entity) || evaluate(node.right, entity);
    case 'call': {
      const value = evaluateCall(node, entity);
      return node.inverted ? !value : value;
    }
  }
}

function evaluateCall({ fnName, callee, arguments: args }: CallNode, entity: object): unknown {
  const on = evaluate(callee, entity);
  const argument = args[0] && evaluate(args[0], entity);
  // Lists come before the null check, so a null argument can match a null in the list.
  if (fnName === 'includes' && Array.isArray(on)) return on.map(comparable).includes(comparable(argument));
  // Null passes through as SQL's NULL does, and an inverted call then turns it into true.
  if (on === null || on === undefined) return null;
  switch (fnName) {
    case 'includes':
      // JavaScript would search for null as the text "null", so only strings are looked for.
      return typeof argument === 'string' && (on as string).includes(argument);
    case 'isAfter':
      // The clone leaves the entity's date alone. A value on 1 May at 12:34 UTC counts from 1 May
      // 00:00, so it is after 30 April 23:00 but not after 1 May 00:00.
      return (on as DateTime)
        .clone()
        .utc()
        .startOf('day')
        .isAfter(argument as DateTime);
    case 'trim':
      return (on as string).trim();
    case 'toLowerCase':
    case 'toLocaleLowerCase':
      return (on as string).toLowerCase();
  }
}

function compare({ operator }: BinaryNode, left: Comparable, right: Comparable): boolean {
  if (operator === '===' || operator === '==') return left === right;
  if (operator === '!==' || operator === '!=') return left !== right;
  // JavaScript reads null as 0 here, which would make `null < 5` true.
  if (left === null || right === null) return false;
  switch (operator) {
    case '>':
      return left > right;
    case '>=':
      return left >= right;
    case '<':
      return left < right;
    case '<=':
      return left <= right;
  }
}

type Comparable = string | number | boolean | null;

function comparable(value: unknown): Comparable {
  // Two date objects for the same moment are different references, so their numbers are compared.
  if (isDateTime(value) || isDuration(value)) return value.valueOf() as number;
  return (value ?? null) as Comparable;
}
