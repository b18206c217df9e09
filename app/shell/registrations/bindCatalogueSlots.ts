import { OverlappingPlansView, PlanDetailsView } from '@app/slots/plans';
import { CalendarTrainingPlans } from '@app/slots/scheduling';

/** The panels in which a plan of the catalogue is found, read and put on the calendar. */
export function bindCatalogueSlots(): void {
  CalendarTrainingPlans.bindTo(
    async () => (await import('@app/views/plans/browse/calendarPanels')).CalendarTrainingPlans,
  );
  PlanDetailsView.bindTo(async () => (await import('@app/views/plans/browse/PlanDetailsView')).PlanDetailsView);
  OverlappingPlansView.bindTo(
    async () => (await import('@app/views/plans/schedule/OverlappingPlansView')).OverlappingPlansView,
  );
}
