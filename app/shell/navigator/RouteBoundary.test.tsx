// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { RouteBoundary } from './RouteBoundary';

// Restoring the mocks also brings back console.error, which the test silences.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

/**
 * Throws on every render, so an attempt by React to render it again fails as well.
 */
function BrokenScreen(): never {
  throw new Error('x is not a function');
}

// Each row gives the text for the title, whether a screen lies beneath, and the single move
// expected. With false, closing has to lead to the route that chooses the first screen.
it.each([
  ['the screen beneath', true, 'back'],
  ['the first screen, where none lies beneath', false, ROUTES.INITIAL_URL_CHECK],
])('closing a screen that failed leads to %s', (_where, canGoBack, expected) => {
  // React reports errors caught by a boundary to the console, which would clutter the output of a
  // passing test.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const moves: string[] = [];
  // Has just the three members that RouteBoundary uses. Both ways of leaving write to the same
  // list, so the test can tell which was taken.
  const navigation: Partial<NavigationService> = {
    canGoBack,
    goBack: () => void moves.push('back'),
    navigateToRootRoute: (route, ..._params) => void moves.push(route),
  };
  const container = new Container();
  container.bind(NavigationService).toConstant(navigation as NavigationService);
  container.bind(TaggedLogger).toConstant(new TaggedLogger('test', new LoggingToMessageBus(new MessageBus())));
  render(
    <ContainerProvider container={container}>
      {() => (
        <RouteBoundary>
          <BrokenScreen />
        </RouteBoundary>
      )}
    </ContainerProvider>,
  );
  expect(screen.getByRole('alert').textContent).toContain('This could not be shown');
  fireEvent.click(screen.getByText('Close'));
  // Compares the whole list, so a second move would fail the test too.
  expect(moves).toEqual([expected]);
});
