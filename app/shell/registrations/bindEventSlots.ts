import { AnnotationCard, CreateAnnotation } from '@app/slots/scheduling';

/** The calendar's entries other than activities: annotations, races and tracked days. */
export function bindEventSlots(): void {
  AnnotationCard.bindTo(async () => (await import('@app/views/annotations/AnnotationCard')).AnnotationCard);
  CreateAnnotation.bindTo(async () => (await import('@app/views/annotations/CreateAnnotation')).CreateAnnotation);
}
