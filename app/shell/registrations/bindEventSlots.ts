/*
 * Fills the scheduling slots for annotations, events and cycle symptoms. Each slot is handed a
 * loader that imports one view module and returns the export named like the slot, so the function
 * itself loads no view and the order of the bindings does not matter.
 */
import {
  AnnotationCard,
  CreateAnnotation,
  CreateEvent,
  EventFormView,
  AddMenstrualCycleTrackingSymptom,
  CustomPlanStartAnnotation,
  PlanStartAnnotation,
  EditSingleOrSubEvent,
  TriathlonOrStageRaceAnnotation,
} from '@app/slots/scheduling';

/** The calendar's entries other than activities: annotations, races and tracked days. */
export function bindEventSlots(): void {
  // The brackets around `await import(...)` matter: the module has to arrive before its export can
  // be read.
  AnnotationCard.bindTo(async () => (await import('@app/views/annotations/AnnotationCard')).AnnotationCard);
  CreateAnnotation.bindTo(async () => (await import('@app/views/annotations/CreateAnnotation')).CreateAnnotation);
  CreateEvent.bindTo(async () => (await import('@app/views/events/CreateEvent')).CreateEvent);
  EventFormView.bindTo(async () => (await import('@app/views/events/EventFormView')).EventFormView);
  EditSingleOrSubEvent.bindTo(
    async () => (await import('@app/views/events/EditSingleOrSubEvent')).EditSingleOrSubEvent,
  );
  TriathlonOrStageRaceAnnotation.bindTo(
    async () => (await import('@app/views/events/TriathlonOrStageRaceAnnotation')).TriathlonOrStageRaceAnnotation,
  );
  // The two start annotations have separate modules, so either can be loaded through its slot
  // without importing the other here.
  PlanStartAnnotation.bindTo(
    async () => (await import('@app/views/annotations/plans/PlanStartAnnotation')).PlanStartAnnotation,
  );
  CustomPlanStartAnnotation.bindTo(
    async () => (await import('@app/views/annotations/plans/CustomPlanStartAnnotation')).CustomPlanStartAnnotation,
  );
  AddMenstrualCycleTrackingSymptom.bindTo(
    async () => (await import('@app/views/cycle/AddMenstrualCycleTrackingSymptom')).AddMenstrualCycleTrackingSymptom,
  );
}
