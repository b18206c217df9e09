import { changedValues, sameValues } from '@app/core/tools/sameValues';
import { useRef, useState } from 'react';
import type { ChangeableFormState, FormState } from './FormState';

export type FormErrors<Values> = { readonly [Name in keyof Values & string]?: string };

export interface FormOptions<Values extends object> {
  /** The form starts afresh whenever their contents change, but keeps what was typed since its last submission. */
  readonly initialValues: Values;
  readonly validate?: (values: Values) => FormErrors<Values>;
  /** Corrects what is submitted, and the form shows it so. */
  readonly tidy?: (values: Values) => Values;
  /**
   * The form counts as submitting until the returned promise settles. It resolves with null if nothing was saved.
   * `before` is all that may be stored: the values of the last success, at first the initial ones, and the unconfirmed
   * ones of each failure since, of which only the answer may have been lost.
   */
  readonly onSubmit: (values: Values, before: readonly Values[]) => unknown;
}

export interface Form<Values extends object> extends ChangeableFormState {
  readonly values: Values;
  readonly isSubmitting: boolean;
  /** Merges the changes into the values. A function receives the newest values, also in a callback of an old render. */
  change(changes: Partial<Values> | ((values: Values) => Partial<Values>)): void;
  /** A field that goes wrong after a submission shows its error once it is touched, usually when the rider leaves it. */
  touch(name: keyof Values & string): void;
  /** Calls `onSubmit` if the values are valid. It does nothing while an earlier submission runs. */
  submit(): Promise<void>;
}

interface Draft<Values> {
  readonly initialValues: Values;
  readonly values: Values;
  readonly saved: Values;
  readonly unconfirmed: readonly Values[];
  /** By the last submission, whether it succeeded or not. */
  readonly submitted?: Values;
  readonly touched: Readonly<Record<string, boolean>>;
  readonly submitCount: number;
}

function freshDraft<Values>(initialValues: Values): Draft<Values> {
  return { initialValues, values: initialValues, saved: initialValues, unconfirmed: [], touched: {}, submitCount: 0 };
}

function restart<Values extends object>({ values, submitted }: Draft<Values>, initialValues: Values): Draft<Values> {
  const typedSince = submitted && changedValues(values, submitted);
  return { ...freshDraft(initialValues), values: { ...initialValues, ...typedSince } };
}

/** A form that keeps its own values. */
export function useForm<Values extends object>(options: FormOptions<Values>): Form<Values> {
  const { initialValues, validate, tidy, onSubmit } = options;
  const [draft, setDraft] = useState(() => freshDraft(initialValues));
  if (!sameValues(draft.initialValues, initialValues)) setDraft(restart(draft, initialValues));
  const [isSubmitting, setIsSubmitting] = useState(false);
  // A second press can arrive before the render that disables the button.
  const isLocked = useRef(false);

  const { values, saved, unconfirmed, touched, submitCount } = draft;
  const errors: FormState['errors'] = validate?.(values) ?? {};

  const submit = async () => {
    if (isLocked.current) return;
    const wrongFields = Object.keys(errors).filter((name) => errors[name]);
    const marks = Object.fromEntries(wrongFields.map((name) => [name, true]));
    const submitted = tidy?.(values) ?? values;
    setDraft((last) => ({
      ...last,
      values: tidy?.(last.values) ?? last.values,
      submitted,
      touched: marks,
      submitCount: last.submitCount + 1,
    }));
    if (wrongFields.length > 0) return;
    isLocked.current = true;
    setIsSubmitting(true);
    try {
      const isSaved = (await onSubmit(submitted, [saved, ...unconfirmed])) !== null;
      const outcome = isSaved ? { saved: submitted, unconfirmed: [] } : { unconfirmed: [...unconfirmed, submitted] };
      // The submission may have brought new initial values, with which the form has started afresh.
      setDraft((last) => (last.initialValues === draft.initialValues ? { ...last, ...outcome } : last));
    } finally {
      isLocked.current = false;
      setIsSubmitting(false);
    }
  };

  return {
    values,
    errors,
    touched,
    submitCount,
    isSubmitting,
    isChanged: !sameValues(values, saved),
    change: (changes) =>
      setDraft((last) => ({
        ...last,
        values: { ...last.values, ...(typeof changes === 'function' ? changes(last.values) : changes) },
      })),
    touch: (name) => setDraft((last) => ({ ...last, touched: { ...last.touched, [name]: true } })),
    submit,
  };
}
