/*
 * Opens the annotation form on an existing annotation and saves only what was changed in it. The
 * changed fields are laid over the annotation as it stands when the save runs, so a synchronised
 * change to another field survives. After a successful update, control either goes to a question
 * about adapting the plan or straight to onUpdateSuccess. Both answers to that question report the
 * update and close the overlay, but only agreeing closes the panels too.
 */
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { changedValues, withWholeGroups } from '@app/core/tools/sameValues';
import { tStr } from '@app/core/translation/tStr';
import {
  type AdaptationType,
  AnnotationEditingService,
  type AnnotationFormValues,
} from '@app/domain/annotations/AnnotationEditingService';
import { TimeOffAdaptation } from '@app/domain/annotations/TimeOffAdaptation';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { AnnotationForm } from './AnnotationForm';

export interface EditAnnotationProps {
  readonly annotation: Annotation;
  readonly onUpdateSuccess: (annotation: Annotation) => void;
}

export function EditAnnotation({ annotation, onUpdateSuccess }: EditAnnotationProps) {
  useSubscribeToLanguageChanges();
  const editing = useContainer(AnnotationEditingService);
  const adaptation = useContainer(TimeOffAdaptation);
  const overlay = useOverlayContext();
  const closePanels = useClosePanels();

  const askAboutPlan = (saved: Annotation, type: AdaptationType) => {
    const finish = () => {
      onUpdateSuccess(saved);
      overlay.close();
    };
    overlay.openConfirmation({
      title: tStr('Update Adaptation?'),
      text: tStr(
        "You've updated a previously scheduled time off. Would you like to update your adaptations to account for this change?",
      ),
      confirmText: tStr('Adapt Plan'),
      cancelText: tStr("Don't Adapt"),
      onConfirm: () => {
        // The adaptation is started but not awaited, so the question and the panels close while it
        // is still running.
        void adaptation.followEdit(saved, type);
        finish();
        closePanels();
      },
      onCancel: () => {
        void adaptation.decline(saved);
        finish();
      },
    });
  };
  // A synchronisation may have changed the annotation since the form was opened.
  const save = async (entered: AnnotationFormValues, before: readonly AnnotationFormValues[]) => {
    // The start and end travel together: if only the start was edited, the entered end is sent
    // with it, so a new start is never paired with an end that came from a synchronisation.
    const changes = withWholeGroups(changedValues(entered, ...before), entered, ['date', 'endDate']);
    const values = { ...valuesOf(annotation), ...changes };
    const result = await editing.updateAnnotation(values, annotation);
    // Without a result there was no update to report, so neither the question nor onUpdateSuccess
    // follows.
    if (!result) return null;
    const { annotation: updated, adaptationType } = result;
    if (adaptation.isWorthAsking(updated, adaptationType)) askAboutPlan(updated, adaptationType);
    else {
      adaptation.checkReturn(updated);
      onUpdateSuccess(updated);
    }
    return result;
  };

  return <AnnotationForm title={tStr('Edit Annotation')} initialValues={valuesOf(annotation)} onSave={save} />;
}

/**
 * Maps the annotation's own names to those of the form: title becomes name and text becomes
 * description, with a null text shown as an empty field.
 */
function valuesOf({ id, title: name, typeId, date, endDate, text, colorId }: Annotation): AnnotationFormValues {
  return { id, name, typeId, date, endDate, description: text ?? '', colorId };
}
