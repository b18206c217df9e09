/*
 * Opens the annotation form for a new note on the given day and adds the result through the
 * editing service. After a successful save the caller is told first, and the panels close once its
 * callback has resolved.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { AnnotationEditingService, type AnnotationFormValues } from '@app/domain/annotations/AnnotationEditingService';
import type { CreateAnnotationProps } from '@app/slots/scheduling';
import { useState } from 'react';
import { AnnotationForm } from './AnnotationForm';

export function CreateAnnotation({ date, onCreateSuccess }: CreateAnnotationProps) {
  useSubscribeToLanguageChanges();
  useSendScreenViewEvent('add_annotation');
  const editing = useContainer(AnnotationEditingService);
  const closePanels = useClosePanels();
  // Generated once per mounted form, so saving again after a failure sends the same id.
  const [id] = useState(() => crypto.randomUUID());
  const save = async (values: AnnotationFormValues) => {
    const created = await editing.addAnnotation(values);
    // A null result means that nothing was created, so the panels stay open. The callback is not
    // awaited, and the form gets its result without waiting for it.
    if (created) void onCreateSuccess(created).then(closePanels);
    return created;
  };
  // Leaves out the end date and the colour, so the note starts without an end and the form picks
  // the default colour.
  const initialValues = { id, name: '', typeId: AnnotationTypes.Note, date: toStoredDay(date), description: '' };
  return <AnnotationForm title={tStr('Create Annotation')} initialValues={initialValues} onSave={save} />;
}
