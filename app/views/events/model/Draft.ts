import type { ChangeableFormState, FormState } from '@app/components/forms/FormState';
import { changedValues, sameValues } from '@app/core/tools/sameValues';
import { withoutAbsent } from '@app/domain/entities/modelFields';
import { action, makeObservable, observable, observableRef } from 'mobx';

type Errors = FormState['errors'];

/**
 * The values of one step of an event, which outlive the step's fields: the rider goes back and forth between steps.
 * Its errors are always those of the present values, and show once it was submitted. Observable.
 */
export class Draft<Values extends object> {
  submitCount = 0;
  private readonly initialValues: Values;
  private readonly unconfirmed: Values[] = [];

  constructor(
    public values: Values,
    private readonly validate: (values: Values) => Errors,
  ) {
    this.initialValues = values;
    makeObservable(this, { values: observableRef, submitCount: observable, updateValues: action, submit: action });
  }

  /**
   * The values to send: what the rider has left alone is as it is now, since a synchronisation may have changed it. An
   * unconfirmed attempt counts as stored, because only its answer may have been lost.
   */
  valuesOver(current: Partial<Values>): Values {
    const changes = changedValues(this.values, this.initialValues, ...this.unconfirmed);
    this.unconfirmed.push(this.values);
    return { ...this.values, ...withoutAbsent(current), ...changes };
  }

  get hasSubmitted(): boolean {
    return this.submitCount > 0;
  }

  get isValid(): boolean {
    return !Object.values(this.formState.errors).some(Boolean);
  }

  /** The rider has been shown errors that are still there. */
  get hasErrors(): boolean {
    return this.hasSubmitted && !this.isValid;
  }

  get formState(): ChangeableFormState {
    const { values, submitCount } = this;
    return { errors: this.validate(values), submitCount, isChanged: !sameValues(values, this.initialValues) };
  }

  updateValues(changes: Partial<Values>): void {
    this.values = { ...this.values, ...changes };
  }

  /** Gives whether the rider may go on. */
  submit(): boolean {
    this.submitCount += 1;
    return this.isValid;
  }
}
