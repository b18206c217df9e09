export type ExpressionNode = MemberNode | ValueNode | BinaryNode | LogicalNode | CallNode;

/** An entity's property. Alone it asks whether the value is true. */
export interface MemberNode {
  readonly type: 'member';
  readonly properties: readonly [string];
  readonly inverted?: boolean;
}

export interface ValueNode {
  readonly type: 'value';
  readonly value: unknown;
}

export interface BinaryNode {
  readonly type: 'binary';
  readonly left: ExpressionNode;
  readonly operator: '===' | '==' | '!==' | '!=' | '>' | '>=' | '<' | '<=';
  readonly right: ExpressionNode;
}

export interface LogicalNode {
  readonly type: 'logical';
  readonly left: ExpressionNode;
  readonly operator: '&&' | '||';
  readonly right: ExpressionNode;
  /** Written in parentheses. */
  readonly group?: boolean;
}

/**
 * "includes": the list, or the text, holds the argument. "isAfter": the callee's day begins after the first argument;
 * the second is "days". The others change a text.
 */
export interface CallNode {
  readonly type: 'call';
  readonly fnName: 'includes' | 'toLowerCase' | 'toLocaleLowerCase' | 'trim' | 'isAfter';
  readonly callee: ExpressionNode;
  readonly arguments: readonly ExpressionNode[];
  readonly inverted?: boolean;
}
