// @vitest-environment document
import { act, renderHook } from '@testing-library/react';
import moment from 'moment';
import { expect, it, vi } from 'vitest';
import { visibleError } from './FormState';
import { useForm } from './useForm';

/**
 * A valid name still gives an entry, with the value undefined, which must not count as an error.
 * The date is a new object at each render, so initial values compared by identity would seem to
 * change every time.
 */
function openForm(onSubmit: () => unknown = vi.fn()) {
  const validate = ({ name }: { name: string }) => ({ name: name ? undefined : 'Required' });
  return renderHook(
    ({ name }) => useForm({ initialValues: { name, date: moment.utc('2024-06-07') }, validate, onSubmit }),
    { initialProps: { name: '' } },
  );
}

it('shows an error from the first submission until it is mended, and a new one when the field is left', async () => {
  const onSubmit = vi.fn();
  const { result } = openForm(onSubmit);
  const shown = () => visibleError(result.current, 'name');
  // Touching the field is not enough on its own: `submitCount` is still 0, so `visibleError`
  // returns nothing.
  act(() => result.current.touch('name'));
  expect(shown()).toBeUndefined();
  await act(() => result.current.submit());
  expect(shown()).toBe('Required');
  expect(onSubmit).not.toHaveBeenCalled();

  act(() => result.current.change({ name: 'Run' }));
  expect(shown()).toBeUndefined();
  await act(() => result.current.submit());
  // The name is wrong again, but the error waits until the field is left, so the rider is not
  // interrupted while typing.
  act(() => result.current.change({ name: '' }));
  expect(shown()).toBeUndefined();
  act(() => result.current.touch('name'));
  expect(shown()).toBe('Required');
});

it('submits once for two presses, and can submit again after a failure', async () => {
  const onSubmit = vi.fn(() => Promise.reject(new Error('Refused')));
  const { result } = openForm(onSubmit);
  act(() => result.current.change({ name: 'Run' }));
  // Both calls use the functions of the same render, so a check of the rendered `isSubmitting`
  // could not stop the second. `allSettled` absorbs the rejection, which would otherwise fail the
  // test.
  await act(() => Promise.allSettled([result.current.submit(), result.current.submit()]));
  expect(onSubmit).toHaveBeenCalledOnce();
  expect(result.current).toMatchObject({ isSubmitting: false, values: { name: 'Run' } });
  await act(() => Promise.allSettled([result.current.submit()]));
  expect(onSubmit).toHaveBeenCalledTimes(2);
});

it('compares with what was saved last, and passes that on with what may have been saved since', async () => {
  // The first submission resolves to null, which does not count as saved, so the form stays
  // changed. Later calls return undefined and do count.
  const onSubmit = vi.fn<(...submission: unknown[]) => unknown>().mockResolvedValueOnce(null);
  const { result } = openForm(onSubmit);
  act(() => result.current.change({ name: 'Run' }));
  await act(() => result.current.submit());
  expect(result.current.isChanged).toBe(true);
  await act(() => result.current.submit());
  expect(result.current.isChanged).toBe(false);
  act(() => result.current.change({ name: '' }));
  expect(result.current.isChanged).toBe(true);
  act(() => result.current.change({ name: 'Swim' }));
  await act(() => result.current.submit());
  // The list starts with the values saved last. "Run" was first submitted without a confirmed
  // save, so it follows as possibly saved; after the success it stands alone. `toMatchObject` lets
  // the dates go unmentioned.
  expect(onSubmit.mock.calls.map(([, before]) => before)).toMatchObject([
    [{ name: '' }],
    [{ name: '' }, { name: 'Run' }],
    [{ name: 'Run' }],
  ]);
});

it('submits tidied values, shows them, and then has nothing left to save', async () => {
  const onSubmit = vi.fn();
  // Turns "kim " into "kim" before submitting. The field takes over the tidied value too, or it
  // would still differ from what was saved.
  const tidy = ({ name }: { name: string }) => ({ name: name.trim() });
  const { result } = renderHook(() => useForm({ initialValues: { name: '' }, tidy, onSubmit }));
  act(() => result.current.change({ name: 'kim ' }));
  await act(() => result.current.submit());
  expect(onSubmit).toHaveBeenCalledWith({ name: 'kim' }, [{ name: '' }]);
  expect(result.current).toMatchObject({ values: { name: 'kim' }, isChanged: false });
});

it('keeps what was typed while a submission brought new initial values', async () => {
  let finish = () => {};
  const { result, rerender } = openForm(() => new Promise<void>((resolve) => (finish = resolve)));
  act(() => result.current.change({ name: 'Run' }));
  // Not awaited, because the promise stays open until `finish` is called below.
  act(() => void result.current.submit());
  act(() => result.current.change({ name: 'Run home' }));
  // Stands for the saved "Run" coming back as the initial value in mid-submission. The longer text
  // typed since must survive that and count as a change.
  rerender({ name: 'Run' });
  await act(async () => finish());
  expect(result.current).toMatchObject({ isChanged: true, values: { name: 'Run home' } });
});

it('compares by contents, and starts afresh only when the initial values differ', () => {
  const { result, rerender } = openForm();
  // The same day in a different object, so only a comparison by contents finds no change.
  act(() => result.current.change({ date: moment.utc('2024-06-07') }));
  expect(result.current.isChanged).toBe(false);
  act(() => result.current.change({ name: 'Run' }));
  // The name is the same and the date equal but new, so the typed "Run" stays. Only the really
  // different "Swim" below replaces it.
  rerender({ name: '' });
  expect(result.current).toMatchObject({ isChanged: true, values: { name: 'Run' } });
  rerender({ name: 'Swim' });
  expect(result.current).toMatchObject({ isChanged: false, values: { name: 'Swim' } });
});
