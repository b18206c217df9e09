import type { DateTime } from '@app/core/dates/DateTime';
import type { StoredDay } from '@app/core/dates/StoredDay';
import type { DayColor } from '@app/core/enumerations';
import type { Annotation } from '@app/domain/calendar/Annotation';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { ExistingEvent, ExistingPlan } from '@app/domain/events/eventValidation';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { slot } from './slot';

/** The keys under which these panels are opened. */
export const MISC_ACTIVITY_FORM_KEY = 'MiscActivityFormView';
export const EVENT_FORM_KEY = 'EventFormView';
export const ANNOTATION_FORM_KEY = 'AnnotationFormView';

/** Moves the calendar to a day. The month counts from 0, and `source` names the caller. */
export type ScrollToDate = (month: number, year: number, day: number, source: string) => void;

export interface AddActivityProps {
  /** In the member's time zone. */
  readonly date: DateTime;
  readonly scrollToDate: ScrollToDate;
  readonly daylampColor?: DayColor;
}

/** The panel that lists all that can be added to a day. */
export const AddActivity = slot<AddActivityProps>('AddActivity');

export interface CalendarPlannedMiscDetailsProps {
  readonly plannedActivity: PlannedActivity;
}

/** The details of a planned activity without a workout: a run, a swim, an event. */
export const CalendarPlannedMiscDetails = slot<CalendarPlannedMiscDetailsProps>('CalendarPlannedMiscDetails');

export interface EditMiscActivityProps {
  readonly plannedActivity: PlannedActivity;
  readonly onUpdate?: (updated: PlannedActivity) => void;
}

export const EditMiscActivity = slot<EditMiscActivityProps>('EditMiscActivity');

/** The catalogue of plans as a side panel, to start one on a day. */
export const CalendarTrainingPlans = slot<{ readonly date: DateTime }>('CalendarTrainingPlans');

export interface CreateEventProps {
  readonly date: DateTime;
  readonly onSuccess: (event: PlanEvent) => void;
}

export const CreateEvent = slot<CreateEventProps>('CreateEvent');

/** Only the callbacks are read again after the first render. */
export interface EventFormViewProps {
  /** The event to edit. Without it, a new one is added. */
  readonly event?: PlanEvent;
  /** `event` is on the calendar, where a single race, a triathlon and a stage race cannot turn into each other. */
  readonly isStored?: boolean;
  /** Of a new event. */
  readonly defaultDate?: DateTime;
  /** Opens on the legs or the stages of `event`, instead of its own form. */
  readonly startsOnStages?: boolean;
  /** The id of the leg or stage of `event` that shows first. */
  readonly currentStageFormId?: string;
  /** The earliest day for a main race of the plan that the event belongs to. */
  readonly minDate?: DateTime;
  readonly existingEvents?: readonly ExistingEvent[];
  readonly existingPlans?: readonly ExistingPlan[];
  /** The forms stay as they are when it rejects, or resolves with null because nothing was sent. */
  readonly onSave: (event: PlanEvent) => Promise<unknown>;
  /** Receives the id of a stage race that the rider deletes. */
  readonly deleteEvent?: (eventId: string) => void;
}

/** The forms of a race. The caller stores the result. */
export const EventFormView = slot<EventFormViewProps>('EventFormView');

export interface EditSingleOrSubEventProps {
  readonly plannedActivity: PlannedActivity;
  /** Called when the web service has accepted the change. */
  readonly onSave: () => void;
}

/** The form of a single race, or of one stage or leg. */
export const EditSingleOrSubEvent = slot<EditSingleOrSubEventProps>('EditSingleOrSubEvent');

export interface CreateAnnotationProps {
  readonly date: DateTime;
  /** `customPlanId` names the custom plan in which new time off falls. The panels close once the promise resolves. */
  readonly onCreateSuccess: (created: { annotation: Annotation; customPlanId: string | null }) => Promise<void>;
}

export const CreateAnnotation = slot<CreateAnnotationProps>('CreateAnnotation');

export interface AnnotationCardProps {
  readonly annotation: Annotation;
  readonly scrollToDate: ScrollToDate;
  readonly onAnnotationDeleted?: () => void;
}

/** An annotation on a day of the calendar. A press opens its panel. */
export const AnnotationCard = slot<AnnotationCardProps>('AnnotationCard', null);

/** The form of a triathlon or a stage race as a whole. */
export const TriathlonOrStageRaceAnnotation = slot<{ readonly annotation: Annotation }>(
  'TriathlonOrStageRaceAnnotation',
);

/** A catalogue plan on the calendar, for a caller that does not hold its annotation. */
export interface AdHocPlanBlockData {
  readonly plannedActivityGroupId: string | null;
  readonly date: StoredDay;
  readonly title: string;
  readonly description?: string | null;
  readonly planId: number | null;
}

export type PlanStartAnnotationProps = {
  readonly onUpdateSuccess?: (annotation: Annotation) => void;
  readonly onDeleted?: () => void;
} & ({ readonly annotation: Annotation } | { readonly adHocPlanBlockData: AdHocPlanBlockData });

/** The panel of a catalogue plan that is on the calendar. */
export const PlanStartAnnotation = slot<PlanStartAnnotationProps>('PlanStartAnnotation');

export type CustomPlanStartAnnotationProps = { readonly onDeleted?: () => void } & (
  | { readonly annotation: Annotation }
  | { readonly customPlanId: string; readonly plannedActivityGroupId: string }
);

export const CustomPlanStartAnnotation = slot<CustomPlanStartAnnotationProps>('CustomPlanStartAnnotation');

export const EDIT_CUSTOM_PLAN_KEY = 'EditCustomPlanView';

/** The form that tracks the flow and the symptoms of a day. */
export const AddMenstrualCycleTrackingSymptom = slot<{ readonly date: DateTime }>('AddMenstrualCycleTrackingSymptom');
