/** What a form's fields need to know to show what is wrong with them. */
export interface FormState {
  /** By the name of the field; a field without an error has no entry. */
  readonly errors: Readonly<Record<string, string | undefined>>;
  /** A form that has this shows only the errors of the fields marked in it. */
  readonly touched?: Readonly<Record<string, boolean | undefined>>;
  /** No error is shown before the first submission. */
  readonly submitCount: number;
  readonly isSubmitting?: boolean;
}

/** A form that knows whether something would be lost with it. */
export interface ChangeableFormState extends FormState {
  /** Some value differs from what was saved. */
  readonly isChanged: boolean;
}

/** The message to show under a field now. */
export function visibleError({ errors, touched, submitCount }: FormState, id: string): string | undefined {
  const isDue = submitCount > 0 && (!touched || touched[id]);
  return isDue ? errors[id] || undefined : undefined;
}
