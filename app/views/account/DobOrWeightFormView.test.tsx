// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { MemberSyncService } from '@app/domain/member/MemberSyncService';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { afterEach, expect, it, vi } from 'vitest';
import { DobOrWeightFormView } from './DobOrWeightFormView';

afterEach(cleanup);

// The member starts at 7 kg, below the allowed range, so the error shows before anything is typed.
it('says at once that a weight is wrong, and continues when the corrected one has been sent', async () => {
  const member = { isMetric: true, weightKg: 7, dateOfBirth: moment.utc('1990-06-21') };
  const { container, members } = await openDeviceAlone(member);
  const outcome = { member: members.loggedInMember };
  // The first exchange ends unsent and every later one succeeds, which gives one failed save
  // followed by a good one.
  vi.spyOn(container.get(MemberSyncService), 'exchange')
    .mockResolvedValueOnce({ ...outcome, isSent: false })
    .mockResolvedValue({ ...outcome, isSent: true });
  const onUpdated = vi.fn();
  render(
    <ContainerProvider container={container}>{() => <DobOrWeightFormView onUpdated={onUpdated} />}</ContainerProvider>,
  );
  await screen.findByRole('region', { name: /^Please Verify .+ third parties\.$/ });
  screen.getByText(/^Weight must be between/);

  const weight = screen.getByRole<HTMLInputElement>('textbox', { name: /^Weight/ });
  fireEvent.change(weight, { target: { value: '' } });
  // Each key is added to what the field shows by then, as in real typing: the comma turns into a
  // point and the x is refused, which leaves 71.05.
  for (const key of '71,05x') fireEvent.change(weight, { target: { value: weight.value + key } });
  expect(weight.value).toBe('71.05');
  fireEvent.blur(weight);
  // The mark appears on leaving the field, before anything has been saved.
  screen.getByText('Saved');

  fireEvent.click(screen.getByText('Next'));
  await screen.findByText(/could not be sent/);
  expect(onUpdated).not.toHaveBeenCalled();
  screen.getByText('Not Now');
  // The button reads "Saving…" during a save, so its usual text has to be awaited.
  fireEvent.click(await screen.findByText('Next'));
  await waitFor(() => expect(onUpdated).toHaveBeenCalledOnce());
  // The stored weight has one decimal, so 71.05 is kept as 71.1.
  expect(members.current?.weightKg).toBe(71.1);
}, 60_000);
