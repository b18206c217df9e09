/** Identifies a service by its interface. Tokens of one name are the same token, wherever they are asked for. */
export class Token<T> {
  private static readonly known = new Map<string, Token<unknown>>();
  /** Carries the type only. */
  declare readonly serviceType: T;

  private constructor(readonly name: string) {}

  static for<T>(name: string): Token<T> {
    let token = Token.known.get(name);
    if (!token) Token.known.set(name, (token = new Token(name)));
    return token as Token<T>;
  }
}

export type AbstractClass<T> = abstract new (...args: never[]) => T;
export type ConcreteClass<T> = new (...args: never[]) => T;

/** The key under which a service is bound: a token, or the class itself. */
export type Identifier<T> = Token<T> | AbstractClass<T>;

export function identifierName(identifier: Identifier<unknown>): string {
  return identifier.name || '(anonymous class)';
}

/** Whether each rider has a service of their own, which ends with the sign-out. */
export function belongsToRider(identifier: Identifier<unknown>): boolean {
  return 'belongsToRider' in identifier && identifier.belongsToRider === true;
}
