import { action, makeObservable, observableRef } from 'mobx';

/** By the name of the field. */
export type FieldErrors = Readonly<Record<string, string>>;

/** A form that works on a copy of a record of fields. */
export abstract class BaseFormV2<Fields extends object> {
  protected _draft: Fields;
  private initial: Fields;

  protected constructor(fields: Fields) {
    this._draft = fields;
    this.initial = fields;
    makeObservable<this, '_draft'>(this, { _draft: observableRef, init: action, updateField: action, reset: action });
  }

  init(fields: Fields): void {
    this.initial = fields;
    this._draft = fields;
  }

  updateField<Name extends keyof Fields>(name: Name, value: Fields[Name]): void {
    this._draft = { ...this._draft, [name]: value };
  }

  /** Resolves to what is wrong: an empty record when the fields may be sent. They are then what `reset` goes back to. */
  async save(): Promise<FieldErrors> {
    const errors = this.validate(this._draft);
    if (Object.keys(errors).length === 0) this.initial = this._draft;
    return errors;
  }

  reset(): void {
    this._draft = this.initial;
  }

  protected validate(_fields: Fields): FieldErrors {
    return {};
  }
}
