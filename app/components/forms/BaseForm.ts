import { isDateTime } from '@app/core/dates/DateTime';
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { Rule } from './rules';

export type FormRules<Form> = { readonly [Name in keyof Form]?: readonly Rule<Form>[] };

const isSame = (a: unknown, b: unknown) => (isDateTime(a) && isDateTime(b) ? a.isSame(b) : Object.is(a, b));

/**
 * A form whose fields are observable properties of the subclass. Knows what the rider has changed, and checks the
 * rules when asked.
 */
export abstract class BaseForm {
  /** The value of each field as it was loaded. */
  private readonly unchanged = observable.map<string, unknown>([], { deep: false });
  private failures: Readonly<Record<string, readonly (readonly [string, string])[]>> = {};
  private isMarkedDirty = false;

  protected constructor() {
    makeObservable<this, 'failures' | 'isMarkedDirty'>(this, {
      failures: observableRef,
      isMarkedDirty: observable,
      isDirty: computed,
      dirtyKeys: computed,
      initializeValue: action,
      updateModel: action,
      restore: action,
      dirtyForm: action,
      validateForm: action,
    });
  }

  protected abstract readonly rules: FormRules<any>;

  get dirtyKeys(): string[] {
    return [...this.unchanged.keys()].filter((name) => !isSame(this.read(name), this.unchanged.get(name)));
  }

  get isDirty(): boolean {
    return this.isMarkedDirty || this.dirtyKeys.length > 0;
  }

  /** Sets a loaded value, without overwriting what the rider has typed in the meantime. */
  initializeValue<Name extends keyof this & string>(name: Name, value: this[Name]): void {
    const isEdited = this.dirtyKeys.includes(name);
    this.unchanged.set(name, value);
    this.isMarkedDirty = false;
    if (!isEdited) this[name] = value;
  }

  updateModel<Name extends keyof this & string>(name: Name, value: this[Name]): void {
    if (!this.unchanged.has(name)) this.unchanged.set(name, this[name]);
    this[name] = value;
  }

  /** Gives a field its loaded value again. */
  restore(name: keyof this & string): void {
    if (this.unchanged.has(name)) this[name] = this.unchanged.get(name) as this[typeof name];
  }

  /** Lets the whole form count as changed. */
  dirtyForm(): void {
    this.isMarkedDirty = true;
  }

  /** Answers whether every rule holds. */
  async validateForm(): Promise<boolean> {
    const failures = Object.entries(this.rules as Record<string, readonly Rule<this>[]>).map(([name, rules]) => {
      const failed = rules.filter((rule) => !rule.holds(this.read(name), this));
      return [name, failed.map((rule) => [rule.name, rule.message] as const)] as const;
    });
    this.failures = Object.fromEntries(failures);
    return failures.every(([, failed]) => failed.length === 0);
  }

  /** The rules that a field broke when the form was last checked, each with its message. */
  getErrors(name: string): readonly (readonly [string, string])[] {
    return this.failures[name] ?? [];
  }

  private read(name: string): unknown {
    return this[name as keyof this];
  }
}
