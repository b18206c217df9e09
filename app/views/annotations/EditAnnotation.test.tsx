// @vitest-environment document
import { ModalContainer } from '@app/components/modal/ModalContainer';
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { parseDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import { AnnotationEditingService } from '@app/domain/annotations/AnnotationEditingService';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { afterEach, expect, it, vi } from 'vitest';
import { EditAnnotation } from './EditAnnotation';

afterEach(cleanup);

/**
 * Renders the form for a one-day note and returns the very object the form was given, so a test
 * can change it in place to stand for an update that arrives from elsewhere while the form is
 * open.
 */
async function editNote() {
  const { container } = await openDeviceAlone();
  const annotation = container.get(IAnnotationServiceType).createDomainEntity({
    id: 'note',
    memberId: 1,
    typeId: AnnotationTypes.Note,
    title: 'Sauna',
    date: parseDay('2026-03-10'),
    duration: moment.duration(1, 'day'),
    colorId: 5,
  });
  render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <EditAnnotation annotation={annotation} onUpdateSuccess={vi.fn()} />
          <ModalContainer />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  // The form calls updateAnnotation when it saves, not while it renders, so replacing the method
  // after render is still in time. Each save then resolves with the unchanged annotation and a
  // null adaptationType.
  const update = vi
    .spyOn(container.get(AnnotationEditingService), 'updateAnnotation')
    .mockResolvedValue({ annotation, adaptationType: null });
  return { annotation, update };
}

it('a note keeps what another device changes in it while its form is open', async () => {
  const { annotation, update } = await editNote();
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: 'Ice bath' } });
  // The form has already taken its initial values, so this changes the annotation behind its back.
  // The description and duration were not touched by the user and must therefore come from the
  // annotation at the time of saving.
  act(() => void Object.assign(annotation, { text: 'Cold', duration: moment.duration(2, 'days') }));
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  await screen.findByText('Saved');
  const [sent] = update.mock.lastCall!;
  expect(sent).toMatchObject({ name: 'Ice bath', description: 'Cold' });
  // The last day counts as part of the duration: two days from 10 March end on the 11th.
  expect(sent.endDate?.date()).toBe(11);
});

it('a note keeps its colour when its name is edited, and can get its old name again', async () => {
  const { update } = await editNote();
  const save = () => screen.getByRole('button', { name: 'Save' });
  // The second round goes back to the name the form was opened with, which must be sent like any
  // other change.
  for (const name of ['Ice bath', 'Sauna']) {
    fireEvent.change(screen.getByLabelText('Name'), { target: { value: name } });
    fireEvent.click(save());
    // Without this wait, the search for 'Saved' in the second round could be satisfied by the text
    // left from the first.
    await waitFor(() => expect(save().getAttribute('aria-disabled')).toBe('true'));
    await screen.findByText('Saved');
    expect(update.mock.lastCall![0]).toMatchObject({ name, colorId: 5 });
  }
});

it('a note gets its old name again also after a new one was stored without an answer', async () => {
  const { annotation, update } = await editNote();
  // Only the first call behaves this way: it stores the new title and then rejects, as when a
  // request succeeds but its answer is lost. Later calls fall back to the resolved value set up in
  // editNote.
  update.mockImplementationOnce(async ({ name }) => {
    annotation.title = name;
    throw new Error('Request failed');
  });
  for (const [name, outcome] of [
    ['Ice bath', 'Internet connection required for submission'],
    ['Sauna', 'Saved'],
  ] as const) {
    fireEvent.change(screen.getByLabelText('Name'), { target: { value: name } });
    fireEvent.click(screen.getByRole('button', { name: 'Save' }));
    await screen.findByText(outcome);
  }
  // The annotation is now titled 'Ice bath' while the form was opened with 'Sauna'. Comparing the
  // entry with the opening values alone would find no change and send 'Ice bath'.
  expect(update.mock.lastCall![0].name).toBe('Sauna');
});

it('a note that has got its old day again can be left without a question, in any zone', async () => {
  // Set before the note is created, so that its day is parsed and shown in this zone. It lies
  // behind UTC, where a day taken as UTC midnight would show as 9 March.
  vi.stubEnv('TZ', 'America/Los_Angeles');
  await editNote();
  // fireEvent returns false when a listener has called preventDefault on a cancelable event, so
  // the negation is true while the form would hold the user back.
  const isHeld = () => !fireEvent(window, new Event('beforeunload', { cancelable: true }));
  const pick = (day: string) => {
    fireEvent.click(screen.getByLabelText(/^Start Date/, { selector: 'button' }));
    fireEvent.click(screen.getByLabelText(day));
  };
  pick('March 9, 2026');
  expect(isHeld()).toBe(true);
  pick('March 10, 2026');
  expect(isHeld()).toBe(false);
});
