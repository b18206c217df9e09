// @vitest-environment document
import { OnlineService } from '@app/api/OnlineService';
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { DISK_FULL, SqliteError } from '@platform/sqlite/SqliteError';
import { act, cleanup, render, renderHook } from '@testing-library/react';
import { AxiosError } from 'axios';
import { makeObservable, observable } from 'mobx';
import { afterEach, expect, it, vi } from 'vitest';
import { BaseForm, type FormRules } from './BaseForm';
import type { FormState } from './FormState';
import { between, minLength, when } from './rules';
import { ScrollingForm } from './ScrollingForm';
import { ScrollingFormItem } from './ScrollingFormItem';
import { useSidePanelState } from './useSidePanelState';
import { useStatelessForm } from './useStatelessForm';

afterEach(cleanup);

/**
 * Two items, registered as name and then date. The inputs have no text of their own, so the text
 * of the whole form is exactly the errors shown.
 */
const fields = (formState: FormState) => (
  <ScrollingForm formState={formState}>
    {['name', 'date'].map((id) => (
      <ScrollingFormItem key={id} id={id}>
        <input aria-label={id} />
      </ScrollingFormItem>
    ))}
  </ScrollingForm>
);

// The first state has an error but a `submitCount` of 0, so nothing shows. The last marks only the
// date as touched, which leaves out the name's error. Messages run together because `textContent`
// puts nothing between them.
it.each<[state: FormState, shown: string]>([
  [{ errors: { name: 'Required' }, submitCount: 0 }, ''],
  [{ errors: { name: 'Required', date: 'Too late' }, submitCount: 1 }, 'RequiredToo late'],
  [{ errors: { name: 'Required', date: 'Too late' }, submitCount: 1, touched: { date: true } }, 'Too late'],
])('shows for %j: %s', (state, shown) => {
  expect(render(fields(state)).container.textContent).toBe(shown);
});

it('goes to the first wrong field once a submission has ended, and not again', () => {
  const form = render(fields({ errors: {}, submitCount: 0 }));
  // The count rises to 1 while the submission is still running, so the form must wait, even when
  // errors arrive in the next render.
  form.rerender(fields({ errors: {}, submitCount: 1, isSubmitting: true }));
  form.rerender(fields({ errors: { date: 'Required', name: 'Required' }, submitCount: 1, isSubmitting: true }));
  expect(document.activeElement).toBe(document.body);
  // Now the submission is over and the count of 1 has not been dealt with, so the focus moves. It
  // goes to the name, the first field in the form, although `errors` lists the date first.
  form.rerender(fields({ errors: { date: 'Required', name: 'Required' }, submitCount: 1 }));
  expect(document.activeElement).toBe(form.getByLabelText('name'));
  // The count is still 1, so the focus stays on the name, although only the date is wrong now.
  form.rerender(fields({ errors: { date: 'Required' }, submitCount: 1 }));
  expect(document.activeElement).toBe(form.getByLabelText('name'));
});

it('submits only values that nothing is wrong with, as the caller gives them last', async () => {
  const onSubmit = vi.fn();
  // Asynchronous, so the hook has to wait for the result before it can decide whether to call
  // `onSubmit`.
  const validate = async ({ name }: { name: string }): Promise<Record<string, string>> =>
    name ? {} : { name: 'Required' };
  const { result, rerender } = renderHook(
    ({ name }) => useStatelessForm({ values: { name }, validate, onSubmit, validateOnChange: true }),
    {
      initialProps: { name: '' },
    },
  );
  // The empty name would already fail `validate`, yet no error is reported before the first
  // submission.
  expect(result.current).toMatchObject({ hasErrors: false, submitCount: 0 });
  await act(() => result.current.submit());
  expect(result.current).toMatchObject({ errors: { name: 'Required' }, hasErrors: true, submitCount: 1 });
  expect(onSubmit).not.toHaveBeenCalled();

  // The values belong to the caller and arrive as props. The async `act` gives the renewed
  // validation time to settle before its result is read.
  await act(async () => rerender({ name: 'Hill climb' }));
  expect(result.current.hasErrors).toBe(false);
  await act(() => result.current.submit());
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith({ name: 'Hill climb' });
});

// The resolved value and the connection decide together. Offline, `undefined` ends in an error but
// `'saved'` in a success; online, `undefined` is a success but `null` an error.
it.each([
  { isOnline: true, submit: async () => undefined, outcome: { submissionStatus: 'success' } },
  {
    isOnline: false,
    submit: async () => undefined,
    outcome: { submissionStatus: 'error', error: 'Internet connection required for submission' },
  },
  { isOnline: false, submit: async () => 'saved', outcome: { submissionStatus: 'success' } },
  {
    isOnline: true,
    submit: async () => null,
    outcome: { submissionStatus: 'error', error: 'Internet connection required for submission' },
  },
  {
    isOnline: true,
    submit: () => Promise.reject(new Error('Taken')),
    outcome: { submissionStatus: 'error', error: 'Taken' },
  },
  {
    isOnline: true,
    // An error without a message gets a general text, so that the rider is not shown an empty
    // notice.
    submit: () => Promise.reject(new Error()),
    outcome: { submissionStatus: 'error', error: 'An error has occurred' },
  },
  {
    isOnline: true,
    // The message of an Axios error is technical, so it is replaced, unlike that of the plain
    // `Error` above.
    submit: () => Promise.reject(new AxiosError('timeout of 30000ms exceeded')),
    outcome: { submissionStatus: 'error', error: 'Something went wrong, please try again.' },
  },
  {
    isOnline: false,
    // The cause decides here, not the outer message: a full disk is recognised inside "Request
    // failed", and even being offline does not change the text.
    submit: () => Promise.reject(new Error('Request failed', { cause: new SqliteError('disk I/O error', DISK_FULL) })),
    outcome: {
      submissionStatus: 'error',
      error: 'There is no space left on this device. Free some space, then try again.',
    },
  },
])('ends a submission with $outcome', async ({ isOnline, submit, outcome }) => {
  const container = new Container();
  container.bind(OnlineService).toConstant({ isOnline } as OnlineService);
  const { result } = renderHook(() => useSidePanelState(), {
    wrapper: ({ children }) => <ContainerProvider container={container}>{() => children}</ContainerProvider>,
  });
  // The rows resolve to different types, hence `unknown`.
  await act(() => result.current.runFormSubmitFn<unknown>(submit));
  // `toEqual` treats a property that is undefined like a missing one, so a success may still carry
  // `error: undefined`.
  expect(result.current.sidePanelState).toEqual(outcome);
});

it('asks for another try once there is a connection again', async () => {
  // Observable, unlike the constant in the test above, because here the connection changes after
  // the submission has ended.
  const online = observable({ isOnline: false });
  const container = new Container();
  container.bind(OnlineService).toConstant(online as OnlineService);
  const { result } = renderHook(() => useSidePanelState(), {
    wrapper: ({ children }) => <ContainerProvider container={container}>{() => children}</ContainerProvider>,
  });
  await act(() => result.current.runFormSubmitFn(async () => null));
  expect(result.current.sidePanelState.submissionStatus).toBe('error');
  // The change of connection alone has to replace the message; `runFormSubmitFn` is not called
  // again.
  act(() => void (online.isOnline = true));
  const error = 'Something went wrong, please try again.';
  expect(result.current.sidePanelState).toEqual({ submissionStatus: 'error', error });
});

/**
 * Has one rule that applies at all times and one that depends on another field. With the gender
 * `custom`, a `genderText` of null counts as length 0 and fails the minimum of 1.
 */
class RiderForm extends BaseForm {
  ftp = 0;
  gender = 'none';
  genderText: string | null = null;
  protected readonly rules: FormRules<RiderForm> = {
    ftp: [between(1, 1000, 'FTP must be between 1 - 1000')],
    genderText: [when(({ gender }: RiderForm) => gender === 'custom', minLength(1, 'Required for your gender'))],
  };

  /**
   * The class fields get their values when `super()` returns, and `makeObservable` needs them to
   * exist, so the call belongs here and not in the base constructor.
   */
  constructor() {
    super();
    makeObservable(this, { ftp: observable, gender: observable, genderText: observable });
  }
}

it('knows what the rider has changed, and keeps it when the loaded value changes', () => {
  const form = new RiderForm();
  form.initializeValue('ftp', 250);
  form.initializeValue('gender', 'none');
  expect(form.isDirty).toBe(false);
  form.updateModel('ftp', 260);
  // The rider's 260 stays, because the field is dirty; only the value it is compared with becomes
  // 255.
  form.initializeValue('ftp', 255);
  expect(form).toMatchObject({ ftp: 260, dirtyKeys: ['ftp'] });
  // The loaded value now equals the typed 260, so the field stops being dirty without an edit.
  form.initializeValue('ftp', 260);
  expect(form.isDirty).toBe(false);
  // Marks the form as a whole, so it is dirty while no single field is listed.
  form.dirtyForm();
  expect(form).toMatchObject({ isDirty: true, dirtyKeys: [] });
});

it('checks each rule where it applies', async () => {
  const form = new RiderForm();
  // Both ends of the range are valid: 1 and 1000 pass, while 0 and 1001, just outside, fail.
  for (const [ftp, isValid] of [
    [0, false],
    [1, true],
    [1000, true],
    [1001, false],
  ] as const) {
    form.updateModel('ftp', ftp);
    expect(await form.validateForm()).toBe(isValid);
  }
  // The last round left 1001 in the field, so its error is still there.
  expect(form.getErrors('ftp').map(([, message]) => message)).toEqual(['FTP must be between 1 - 1000']);
  form.updateModel('ftp', 250);
  form.updateModel('gender', 'custom');
  // The FTP is fine again, but `genderText` is still null and its rule now applies. The earlier
  // FTP error must be gone after this validation.
  expect(await form.validateForm()).toBe(false);
  expect(form.getErrors('ftp')).toEqual([]);
});
