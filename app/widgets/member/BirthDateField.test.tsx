// @vitest-environment document
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { todayOf } from '@app/core/dates/StoredDay';
import { DateService, IDateServiceType } from '@app/core/translation/DateService';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { BirthDateField } from './BirthDateField';

afterEach(cleanup);

it('opens the years among those of adults, and goes to a year that is typed', () => {
  const container = new Container();
  container.bind(IDateServiceType).toConstant(new DateService());
  const onChange = vi.fn();
  render(
    <ContainerProvider container={container}>
      {() => (
        <>
          <BirthDateField value={{ year: null, month: 5, day: 21 }} onChange={onChange} />
          <PickerContainer />
        </>
      )}
    </ContainerProvider>,
  );
  fireEvent.click(screen.getByTestId('birth-year'));
  // Focus moves when the list opens and again as keys arrive, so the focused element is looked up
  // anew at each use.
  const focused = () => document.activeElement!;
  // No year is chosen yet, so the list opens at this year less 40; in 2024 that would be 1984.
  expect(focused().textContent).toBe(String(todayOf().year() - 40));

  // The digits go one at a time to whichever element has focus at that moment, and together they
  // lead to 1979.
  for (const key of '1979') fireEvent.keyDown(focused(), { key });
  expect(focused().textContent).toBe('1979');
  fireEvent.click(focused());
  // The month and day come back as they were, since a pick replaces one part of the value and
  // copies the rest.
  expect(onChange).toHaveBeenCalledWith({ year: 1979, month: 5, day: 21 });
});
