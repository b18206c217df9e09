// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { loggerTo, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { InitialUrlCheck } from './InitialUrlCheck';

// Unmounts the rendered tree, so that the screen queries of a later test would not find it.
afterEach(cleanup);

it('says that the first screen could not be chosen, and tries again', async () => {
  // Only the first call rejects. Later ones resolve without doing anything, as a successful
  // navigation would look to the component.
  const navigateToInitialRoute = vi.fn(async () => {}).mockRejectedValueOnce(new Error('no database'));
  const container = new Container();
  container.bind(InitialRouteService).toConstant({ navigateToInitialRoute } as unknown as InitialRouteService);
  container.bind(TaggedLogger).toConstant(loggerTo(() => {}) as TaggedLogger);
  render(<ContainerProvider container={container}>{() => <InitialUrlCheck />}</ContainerProvider>);

  // The button appears only after the rejected promise has led to another render, so the query has
  // to wait for it.
  fireEvent.click(await screen.findByRole('button', { name: 'Try Again' }));
  // These checks need no waiting, because the retry clears the failure before its first await. The
  // loading status also remains after success, since the component itself never leaves.
  expect(screen.getByRole('status')).toBeTruthy();
  expect(screen.queryByRole('alert')).toBeNull();
  // One call came from mounting and one from the button.
  expect(navigateToInitialRoute).toHaveBeenCalledTimes(2);
});
