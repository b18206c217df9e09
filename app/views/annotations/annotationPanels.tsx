/*
 * Shows an annotation in a side panel, together with the actions open to it. One shared panel
 * draws the content, and the two exported components give it different footers: edit and delete
 * for a single annotation, or one button that deletes a plan's tips. Both deletions begin with a
 * question. For a hiatus of a custom plan, confirming that question leads to a second one, about
 * adapting the plan, before anything is removed.
 */
import { useClick } from '@app/components/analytics/useClick';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelFooter } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelFooterButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { AnnotationApiService } from '@app/domain/annotations/AnnotationApiService';
import { AnnotationEditingService } from '@app/domain/annotations/AnnotationEditingService';
import { TimeOffAdaptation } from '@app/domain/annotations/TimeOffAdaptation';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { ANNOTATION_FORM_KEY } from '@app/slots/scheduling';
import { useDeletionQuestion } from '@app/widgets/scheduling/useDeletionQuestion';
import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { AnnotationDisplayContent } from './AnnotationDisplayContent';
import { EditAnnotation, type EditAnnotationProps } from './EditAnnotation';
import { EditDeleteFooter } from './EditDeleteFooter';

function AnnotationPanel({ annotation, footer }: { readonly annotation: Annotation; readonly footer: ReactElement }) {
  useSubscribeToLanguageChanges();
  return (
    <BasicSidePanel scroll title={tStr('Annotation')} titleIcon="edit" footer={{ type: 'custom', Component: footer }}>
      <AnnotationDisplayContent annotation={annotation} />
    </BasicSidePanel>
  );
}

/** A note, time off, an illness or an injury. */
export const BasicAnnotation = observer(function BasicAnnotation({ annotation, onUpdateSuccess }: EditAnnotationProps) {
  const panels = useContainer(SidePanelService);
  const click = useClick();
  const editing = useContainer(AnnotationEditingService);
  const adaptation = useContainer(TimeOffAdaptation);
  const overlay = useOverlayContext();
  const closePanels = useClosePanels();

  // The form gets the same onUpdateSuccess as this panel, so an edit and a deletion report to the
  // same caller.
  const edit = click('edit', () => {
    panels.openSlideOut(EditAnnotation, { annotation, onUpdateSuccess }, ANNOTATION_FORM_KEY);
  });
  // Shared end of both ways to delete. The caller is told first, with the annotation that was
  // removed, and then the question and the panels close.
  const finish = () => {
    onUpdateSuccess(annotation);
    overlay.close();
    closePanels();
  };
  // Finishing waits for the deletion to resolve, so the caller is not told of a removal that has
  // not happened.
  const remove = () => void editing.deleteAnnotation(annotation).then(finish);
  // A falsy answer from revertDeleted closes only the question. The panel stays open on the
  // annotation and the caller is not notified.
  const removeAndAdapt = async () => {
    if (await adaptation.revertDeleted(annotation)) finish();
    else overlay.close();
  };
  // Nothing has been deleted yet when this question appears, although its text speaks of it as
  // done. Confirming goes through removeAndAdapt, while declining runs the plain deletion, so
  // declining does not keep the annotation.
  const askAboutPlan = () =>
    overlay.openConfirmation({
      title: tStr('Update Adaptation?'),
      text: tStr(
        "You've deleted a previously scheduled time off. Would you like to update your adaptations to account for this change?",
      ),
      confirmText: tStr('Adapt Plan'),
      cancelText: tStr('Keep Time Off'),
      onConfirm: () => void removeAndAdapt(),
      onCancel: remove,
    });
  // The handler for confirming is picked when the question opens. A custom plan's hiatus goes on
  // to the second question, and other annotations are deleted at once.
  const askToDelete = click('delete', () => {
    overlay.openConfirmation({
      title: tStr('Delete This Annotation?'),
      text: tStr('Are you sure you want to delete this annotation? This action cannot be undone.'),
      confirmText: tStr('Delete'),
      onConfirm: annotation.isCustomPlanHiatus ? askAboutPlan : remove,
    });
  });

  // An annotation that belongs to a custom plan gets no edit handler, and the footer then leaves
  // the edit button out.
  const footer = <EditDeleteFooter onEdit={annotation.isCustomPlan ? undefined : edit} onDelete={askToDelete} />;
  return <AnnotationPanel annotation={annotation} footer={footer} />;
});

/** The tips for one week of a plan. */
export function WeeklyTipsAnnotation({ annotation }: { readonly annotation: Annotation }) {
  useSubscribeToLanguageChanges();
  const api = useContainer(AnnotationApiService);
  const ask = useDeletionQuestion();
  const askToDelete = () =>
    ask({
      title: tStr('Delete All Tips?'),
      text: tStr('Are you sure you want to delete all tips for this plan? This data will be lost forever.'),
      // The annotation shown is one week's, but the call removes its whole group, which is why the
      // question speaks of all tips.
      remove: () => api.deleteGroupedAnnotations(annotation),
    });
  const footer = (
    <SidePanelFooter>
      <SidePanelFooterButton stretch icon="delete" text={tStr('Delete All Tips')} onPress={askToDelete} />
    </SidePanelFooter>
  );
  return <AnnotationPanel annotation={annotation} footer={footer} />;
}
