/*
 * Chooses the panel for an annotation from its group id and its kind flags. Annotations that
 * belong to a planned activity group are tested against the special kinds in a fixed order, and
 * the first match wins. Whatever is left, in a group or not, gets the basic panel.
 */
import type { Annotation } from '@app/domain/calendar/Annotation';
import { CustomPlanBlockAnnotation } from '@app/slots/plans';
import { CustomPlanStartAnnotation, PlanStartAnnotation, TriathlonOrStageRaceAnnotation } from '@app/slots/scheduling';
import { BasicAnnotation, WeeklyTipsAnnotation } from './annotationPanels';

export interface AnnotationDisplayProps {
  readonly annotation: Annotation;
  readonly onUpdateSuccess: (annotation: Annotation) => void;
  readonly onDeleted?: () => void;
}

/** The panel that suits the annotation's kind. */
export function AnnotationDisplay(props: AnnotationDisplayProps) {
  const { annotation, onUpdateSuccess, onDeleted } = props;
  // The kind flags count only within a group; without a group id they are not looked at.
  if (annotation.plannedActivityGroupId) {
    if (annotation.isStageRace) return <TriathlonOrStageRaceAnnotation annotation={annotation} />;
    if (annotation.isPlanWeek || annotation.isCustomPlanWeek) return <WeeklyTipsAnnotation annotation={annotation} />;
    if (annotation.isPlanStart) return <PlanStartAnnotation {...props} />;
    const block = annotation.customPlanBlockData;
    // The block data serves as both test and input, as its id and start are what the panel needs.
    if (block) {
      return <CustomPlanBlockAnnotation customPlanId={block.id} blockStart={block.start} />;
    }
    if (annotation.isCustomPlanStart) {
      return <CustomPlanStartAnnotation annotation={annotation} onDeleted={onDeleted} />;
    }
  }
  return <BasicAnnotation annotation={annotation} onUpdateSuccess={onUpdateSuccess} />;
}
