// @vitest-environment jsdom
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { todayOf } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import { AnnotationEditingService } from '@app/domain/annotations/AnnotationEditingService';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import { expect, it, vi } from 'vitest';
import { EditAnnotation } from './EditAnnotation';

it('a note keeps its colour when its name is edited, and can get its old name again', async () => {
  Element.prototype.scrollIntoView = vi.fn();
  const { container } = await openDeviceAlone();
  const note = { id: 'note', memberId: 1, typeId: AnnotationTypes.Note, title: 'Sauna', date: todayOf(), colorId: 5 };
  const annotation = container.get(IAnnotationServiceType).createDomainEntity(note);
  const update = vi
    .spyOn(container.get(AnnotationEditingService), 'updateAnnotation')
    .mockResolvedValue({ annotation, adaptationType: null });
  render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <EditAnnotation annotation={annotation} onUpdateSuccess={vi.fn()} />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  const save = () => screen.getByRole('button', { name: 'Save' });
  for (const name of ['Ice bath', 'Sauna']) {
    fireEvent.change(screen.getByLabelText('Name'), { target: { value: name } });
    fireEvent.click(save());
    await waitFor(() => expect(save().getAttribute('aria-disabled')).toBe('true'));
    await screen.findByText('Saved');
    expect(update.mock.lastCall![0]).toMatchObject({ name, colorId: 5 });
  }
});
