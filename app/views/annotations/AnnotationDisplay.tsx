import type { Annotation } from '@app/domain/calendar/Annotation';
import {
  CustomPlanBlockAnnotationWrapper,
  CustomPlanOverview,
  CustomPlanStartAnnotation,
  PlanStartAnnotation,
  TriathlonOrStageRaceAnnotation,
} from '@app/slots/scheduling';
import { BasicAnnotation, WeeklyTipsAnnotation } from './annotationPanels';

export interface AnnotationDisplayProps {
  readonly annotation: Annotation;
  readonly onUpdateSuccess: (annotation: Annotation) => void;
  readonly onDeleted?: () => void;
}

/** The panel that suits the annotation's kind. */
export function AnnotationDisplay(props: AnnotationDisplayProps) {
  const { annotation, onUpdateSuccess, onDeleted } = props;
  if (annotation.plannedActivityGroupId) {
    if (annotation.isStageRace) return <TriathlonOrStageRaceAnnotation annotation={annotation} />;
    if (annotation.isPlanWeek || annotation.isCustomPlanWeek) return <WeeklyTipsAnnotation annotation={annotation} />;
    if (annotation.isPlanStart) return <PlanStartAnnotation {...props} />;
    if (annotation.isCustomPlanBlock && CustomPlanBlockAnnotationWrapper.isBound()) {
      return <CustomPlanBlockAnnotationWrapper annotation={annotation} />;
    }
    if (annotation.isCustomPlanStart && CustomPlanOverview.isBound()) {
      return <CustomPlanStartAnnotation annotation={annotation} onDeleted={onDeleted} />;
    }
  }
  return <BasicAnnotation annotation={annotation} onUpdateSuccess={onUpdateSuccess} />;
}
