import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useHasLeft } from '@app/components/side-panel/useHasLeft';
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
  const panels = useContainer(SidePanelService);
  const hasLeft = useHasLeft();
  const [id] = useState(() => crypto.randomUUID());
  const save = async (values: AnnotationFormValues) => {
    const created = await editing.addAnnotation(values);
    if (created) void onCreateSuccess(created).then(() => hasLeft() || panels.closeAll());
    return created;
  };
  const initialValues = { id, name: '', typeId: AnnotationTypes.Note, date: toStoredDay(date), description: '' };
  return <AnnotationForm title={tStr('Create Annotation')} initialValues={initialValues} onSave={save} />;
}
