// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { ScrollModal } from './ScrollModal';

afterEach(cleanup);

// Both labels and a cancel text are given, so all three buttons are drawn at once.
it('offers its buttons in order, and a cancel button in place of the close control', () => {
  const [onPrimary, onSecondary, onClose] = [vi.fn(), vi.fn(), vi.fn()];
  // ScrollModal reads its UIStore from the container in the context, so it cannot render without
  // this provider.
  render(
    <ContainerProvider container={new Container()}>
      {() => (
        <ScrollModal
          message="A new version is here."
          extraScrollMessage="Scroll for more."
          primaryLabel="Install"
          onPrimary={onPrimary}
          secondaryLabel="Later"
          onSecondary={onSecondary}
          cancelButtonText="Never"
          onClose={onClose}
        />
      )}
    </ContainerProvider>,
  );
  // The query compares the whole text of an element and throws without a match, so it also shows
  // that the extra message was not appended.
  screen.getByText('A new version is here.');
  const buttons = screen.getAllByRole('button');
  // The whole list has to match, so a further element with the button role fails here just as a
  // wrong order does.
  expect(buttons.map(({ textContent }) => textContent)).toEqual(['Later', 'Install', 'Never']);
  buttons.forEach((button) => fireEvent.click(button));
  // With one click on each button, two buttons that shared a handler would leave one action called
  // twice and another not at all.
  for (const action of [onPrimary, onSecondary, onClose]) expect(action).toHaveBeenCalledOnce();
});
