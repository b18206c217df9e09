// @vitest-environment document
import { OverlayContainer } from '@app/components/overlay/OverlayContainer';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { LoginService } from '@app/domain/session/LoginService';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { afterEach, expect, it, vi } from 'vitest';
import { useLogOut } from './useLogOut';

// Each case looks up its button by text, so a menu left from the case before would make that
// ambiguous.
afterEach(cleanup);

/**
 * A hook runs only inside a component, and this one also needs the providers around it.
 */
const Menu = () => <button onClick={useLogOut()}>Log me out</button>;

// Each text in says must appear in the confirmation; an empty list means that logging out happens
// without a question.
it.each([
  { isOnline: true, isSent: true, says: [] },
  { isOnline: true, isSent: false, says: [/has a ride that has not been uploaded/] },
  { isOnline: false, isSent: false, says: [/has a ride that has not been uploaded/, /cannot log in again/] },
])('online: $isOnline, ride sent: $isSent', async ({ isOnline, isSent, says }) => {
  const { container, members, network } = await openDeviceAlone();
  const ride = { id: 'ride', memberId: members.memberId!, dateTime: moment.utc(), isStable: true };
  await container.get(WorkoutRecordRepository).save({ ...ride, isSynchronized: isSent });
  network.setConnected(isOnline);
  // The hook takes the service from this same container, so it meets the spy. The spy has to
  // return a promise, because the hook attaches a failure handler to the result.
  const logout = vi.spyOn(container.get(LoginService), 'logout').mockResolvedValue();
  render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <Menu />
          <OverlayContainer />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  fireEvent.click(screen.getByText('Log me out'));
  // The dialog opens only after the stored rides have been read, so the test waits for its texts.
  for (const text of says) await screen.findByText(text);
  if (says.length > 0) {
    // While the question is open, nothing may have been logged out yet.
    expect(logout).not.toHaveBeenCalled();
    fireEvent.click(screen.getByRole('button', { name: 'Log Out' }));
  }
  // Without a question, too, the logout comes only after the rides are read, hence the wait.
  await waitFor(() => expect(logout).toHaveBeenCalledOnce());
});
