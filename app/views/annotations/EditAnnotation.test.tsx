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

it('a note keeps its colour when its name is edited', async () => {
  Element.prototype.scrollIntoView = vi.fn();
  const { container } = await openDeviceAlone();
  const update = vi.spyOn(container.get(AnnotationEditingService), 'updateAnnotation').mockResolvedValue(null);
  const note = { id: 'note', memberId: 1, typeId: AnnotationTypes.Note, title: 'Sauna', date: todayOf(), colorId: 5 };
  const annotation = container.get(IAnnotationServiceType).createDomainEntity(note);
  render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <EditAnnotation annotation={annotation} onUpdateSuccess={vi.fn()} />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: 'Ice bath' } });
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(update).toHaveBeenCalled());
  expect(update.mock.lastCall![0]).toMatchObject({ name: 'Ice bath', colorId: 5 });
});
