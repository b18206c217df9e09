/** A validation rule for a field, with the message that the rider sees when it fails. */
export interface Rule<Form, Value = any> {
  readonly name: string;
  readonly message: string;
  holds(value: Value, form: Form): boolean;
}

export function between(minimum: number, maximum: number, message: string): Rule<unknown, number> {
  return { name: 'between', message, holds: (value) => value >= minimum && value <= maximum };
}

/** Blanks at the ends do not count. */
export function minLength(length: number, message: string): Rule<unknown, string | null | undefined> {
  return { name: 'minLength', message, holds: (value) => (value?.trim().length ?? 0) >= length };
}

/** The rule applies only while the condition is true. */
export function when<Form, Value>(condition: (form: Form) => boolean, rule: Rule<Form, Value>): Rule<Form, Value> {
  return { ...rule, holds: (value, form) => !condition(form) || rule.holds(value, form) };
}
