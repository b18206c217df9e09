import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { useEffect, useRef, useState } from 'react';
import type { FormState } from './FormState';

type Errors = Readonly<Record<string, string | undefined>>;

export interface StatelessFormOptions<Values extends object> {
  /** The caller owns the values and passes them on every render. */
  readonly values: Values;
  readonly validate: (values: Values) => Errors | Promise<Errors>;
  readonly validateOnMount?: boolean;
  readonly validateOnChange?: boolean;
  readonly onSubmit: (values: Values) => unknown;
}

export interface StatelessForm<Values extends object> extends FormState {
  readonly values: Values;
  readonly hasErrors: boolean;
  /** Calls `onSubmit` if the values are valid. */
  submit(): Promise<void>;
  validateForm(): Promise<{ readonly hasErrors: boolean }>;
}

const isWrong = (errors: Errors) => Object.values(errors).some(Boolean);

/** The errors and the submissions of a form whose values live with its caller. */
export function useStatelessForm<Values extends object>(options: StatelessFormOptions<Values>): StatelessForm<Values> {
  const { values, validateOnMount = false, validateOnChange = false } = options;
  const latest = useRef(options);
  latest.current = options;
  const [state, setState] = useState<{ errors: Errors; submitCount: number }>({ errors: {}, submitCount: 0 });

  const [validations] = useState(() => new LatestOnly());
  const check = async (submissions: number): Promise<boolean> => {
    const isLatest = validations.begin();
    const errors = await latest.current.validate(latest.current.values);
    // A slow answer about older values must not replace a newer one.
    const shown = isLatest() ? { errors } : {};
    setState((last) => ({ ...last, ...shown, submitCount: last.submitCount + submissions }));
    return isWrong(errors);
  };
  const submit = async () => {
    const { values: submitted } = latest.current;
    if (!(await check(1))) await latest.current.onSubmit(submitted);
  };

  const isFirst = useRef(true);
  useEffect(() => {
    const isDue = isFirst.current ? validateOnMount : validateOnChange;
    isFirst.current = false;
    if (isDue) void check(0);
    // oxlint-disable-next-line react/exhaustive-deps -- Callers may pass a new record of the same values at each render.
  }, [...Object.values(values), validateOnMount, validateOnChange]);

  const { errors, submitCount } = state;
  return {
    values,
    errors,
    submitCount,
    hasErrors: isWrong(errors),
    submit,
    validateForm: async () => ({ hasErrors: await check(0) }),
  };
}
