/*
 * Turns an expression tree into SQL text for one table, while the values in it go to a parameter
 * list. `write` starts a recursion in which `expression` picks the SQL by node type and calls
 * itself for the operands. The text holds a `?` per parameter, so a value has to be pushed in the
 * order in which its `?` appears. The list belongs to the instance and is not emptied, so each
 * statement needs a writer of its own.
 */
import type { SqlValue } from '../connection/IDbConnection';
import type { DbValueConverter } from '../converters/DbValueConverter';
import type { DatabaseColumn, DatabaseTable } from '../tables/DatabaseTable';
import type { BinaryNode, CallNode, ExpressionNode, MemberNode } from './ExpressionNode';
import { listOf, listParameter, quoted, type Statement } from './Statement';

const TICKS_PER_DAY = 864_000_000_000;

const comparisons: Readonly<Record<BinaryNode['operator'], string>> = {
  '===': '=',
  '==': '=',
  // With IS NOT, a NULL column differs from every value, as it does in JavaScript.
  '!==': 'IS NOT',
  '!=': 'IS NOT',
  '>': '>',
  '>=': '>=',
  '<': '<',
  '<=': '<=',
};

/** Writes an expression over one table's columns as SQL. Its values become parameters, stored as the column stores them. */
export class ConditionWriter {
  private readonly params: SqlValue[] = [];

  constructor(
    private readonly table: DatabaseTable,
    private readonly valueConverter: DbValueConverter,
    private readonly alias: string,
  ) {}

  write(node: ExpressionNode): Statement {
    return { text: this.expression(node), params: this.params };
  }

  private expression(node: ExpressionNode, comparedWith?: string): string {
    switch (node.type) {
      case 'member':
        return inverted(node, this.column(node));
      case 'value':
        return this.bind(node.value, comparedWith);
      case 'binary':
        return this.comparison(node);
      case 'logical':
        // The parentheses are written whether or not the node has `group`, so that `(a OR b) AND
        // c` keeps its meaning although AND binds tighter in SQL.
        return `(${this.expression(node.left)} ${node.operator === '&&' ? 'AND' : 'OR'} ${this.expression(node.right)})`;
      case 'call':
        return inverted(node, this.call(node));
      default:
        throw new Error(`A query cannot express "${(node as { type: string }).type}"`);
    }
  }

  private comparison({ left, operator, right }: BinaryNode): string {
    const comparison = comparisons[operator];
    // A value is stored the way the property on the other side is stored, hence `sides[1 -
    // index]`: in `started > date` the date at index 1 takes the converter of `started` at index
    // 0.
    const operands = [left, right].map((side, index, sides) => this.expression(side, memberIn(sides[1 - index]!)));
    // In SQL `= NULL` matches no row, so equality with a null value becomes `IS ?`. Inequality
    // needs no such case, as it is `IS NOT` already.
    const isWithNull = [left, right].some((side) => side.type === 'value' && (side.value ?? null) === null);
    return operands.join(` ${isWithNull && comparison === '=' ? 'IS' : comparison} `);
  }

  private call({ fnName, callee, arguments: args }: CallNode): string {
    switch (fnName) {
      case 'includes':
        return this.includes(callee, args[0]!);
      case 'toLowerCase':
      case 'toLocaleLowerCase':
        return `lower(${this.expression(callee)})`;
      case 'trim':
        return `trim(${this.expression(callee)})`;
      case 'isAfter': {
        const member = this.expression(callee);
        // Subtracting the remainder of a day gives the tick at which the day began: 2.5 days less
        // 0.5 leaves 2. The column's text is written twice, which is possible because it contains
        // no `?`.
        return `${member} - ${member} % ${TICKS_PER_DAY} > ${this.expression(args[0]!, memberIn(callee))}`;
      }
      default:
        throw new Error(`A query cannot call "${fnName as string}"`);
    }
  }

  private includes(callee: ExpressionNode, argument: ExpressionNode): string {
    if (callee.type !== 'value' || !Array.isArray(callee.value)) {
      return `instr(${this.expression(callee)}, ${this.expression(argument)}) > 0`;
    }
    // The text is written before the list is pushed, because its own parameters come first in the
    // statement.
    const text = this.expression(argument);
    const values = callee.value.map((value) => this.stored(value, memberIn(argument)));
    this.params.push(listParameter(values));
    const isListed = `${text} IN ${listOf}`;
    // `IN` does not match a NULL column even when the list holds null, so a list such as [1, null]
    // needs the extra `IS NULL`.
    return values.includes(null) ? `(${isListed} OR ${text} IS NULL)` : isListed;
  }

  private bind(value: unknown, property?: string): string {
    this.params.push(this.stored(value, property));
    return '?';
  }

  private stored(value: unknown, property?: string): SqlValue {
    return property ? this.valueConverter.toStored(property, value) : ((value ?? null) as SqlValue);
  }

  private column({ properties: [property] }: MemberNode): string {
    const column = (this.table.columns as Record<string, DatabaseColumn | undefined>)[property];
    if (!column) throw new Error(`${this.table.tableName} has no property "${property}"`);
    return `${this.alias}.${quoted(column.columnName)}`;
  }
}

function memberIn(node: ExpressionNode): string | undefined {
  return node.type === 'member' ? node.properties[0] : undefined;
}

/** SQL's NULL counts as false before it is negated, as it does in memory. */
function inverted(node: MemberNode | CallNode, text: string): string {
  return node.inverted ? `(${text}) IS NOT TRUE` : text;
}
