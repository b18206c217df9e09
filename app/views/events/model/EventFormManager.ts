import { toStoredDay } from '@app/core/dates/StoredDay';
import { sameValues } from '@app/core/tools/sameValues';
import { type EventDateRules, validateEventDay, validateStageDay } from '@app/domain/events/eventValidation';
import { createEvent, isStageRace, isTriathlon, type PlanEvent } from '@app/domain/scheduling/PlanEvent';
import type { EventFormViewProps } from '@app/slots/scheduling';
import { action, makeObservable, observable } from 'mobx';
import { EventFormState } from './EventFormState';
import { StageRaceFormManager } from './StageRaceFormManager';
import { TriathlonFormManager } from './TriathlonFormManager';

export const EVENT_FORM_INDEX = 0;
export const TRIATHLON_FORM_INDEX = 1;
export const STAGE_RACE_FORM_INDEX = 2;

export type EventFormStart = Pick<
  EventFormViewProps,
  'event' | 'defaultDate' | 'startsOnStages' | 'currentStageFormId'
>;

/** All that the rider has entered about one event, and which of its three forms shows. Observable. */
export class EventFormManager {
  currentFormIndex = EVENT_FORM_INDEX;
  readonly eventForm: EventFormState;
  readonly triathlon: TriathlonFormManager;
  readonly stageRace: StageRaceFormManager;
  private readonly initialValues: object;

  constructor(start: EventFormStart, rules: EventDateRules, isMetric = true) {
    const { event, defaultDate, startsOnStages, currentStageFormId } = start;
    const date = defaultDate && toStoredDay(defaultDate);
    this.eventForm = new EventFormState(event ? { ...event, eventId: event.id } : { date }, {
      validateDay: (date, race) => validateEventDay(date, race, rules),
      // A corrected name must not undo what the rider has entered for the legs.
      onChange: (changes) => ('type' in changes || 'intensity' in changes) && this.triathlon.prefill(),
    });
    const values = () => this.eventForm.values;
    this.triathlon = new TriathlonFormManager(values, isTriathlon(event?.type) ? event?.stages : undefined, isMetric);
    const leg = this.triathlon.legs.findIndex((form) => form.values.id === currentStageFormId);
    if (leg >= 0) this.triathlon.select(leg);
    this.stageRace = new StageRaceFormManager(
      values,
      (date) => validateStageDay(date, values().race, rules),
      isStageRace(event?.type) ? event?.stages : undefined,
      currentStageFormId,
    );
    if (startsOnStages) this.currentFormIndex = this.furtherFormIndex;
    this.initialValues = this.values;
    makeObservable(this, { currentFormIndex: observable, show: action });
  }

  /** Of all steps, since leaving one leaves them all. */
  get isChanged(): boolean {
    return !sameValues(this.values, this.initialValues);
  }

  private get values(): object {
    const further = [...this.triathlon.legs, ...this.stageRace.stageForms];
    return [this.eventForm, ...further].map((form) => form.values);
  }

  /** A triathlon and a stage race need a further form before they can be saved. */
  get hasFurtherForm(): boolean {
    const { type } = this.eventForm.values;
    return isTriathlon(type) || isStageRace(type);
  }

  private get furtherFormIndex(): number {
    return isTriathlon(this.eventForm.values.type) ? TRIATHLON_FORM_INDEX : STAGE_RACE_FORM_INDEX;
  }

  get event(): PlanEvent {
    const { values } = this.eventForm;
    if (isTriathlon(values.type)) return createEvent(values, this.triathlon.stages);
    return createEvent(values, isStageRace(values.type) ? this.stageRace.stages : []);
  }

  show(formIndex: number): void {
    if (formIndex === STAGE_RACE_FORM_INDEX) this.stageRace.enter();
    this.currentFormIndex = formIndex;
  }

  showFurtherForm(): void {
    this.show(this.furtherFormIndex);
  }

  /** From a leg or a stage to the one before it, and from the first to the event's own form. */
  goBack(): void {
    const steps = this.currentFormIndex === TRIATHLON_FORM_INDEX ? this.triathlon : this.stageRace;
    if (steps.currentIndex > 0) steps.select(steps.currentIndex - 1);
    else this.show(EVENT_FORM_INDEX);
  }

  /** Without its only stage, the race goes back to its own form, and starts again with a new first stage. */
  deleteStage(index: number): void {
    this.stageRace.deleteAt(index);
    if (this.stageRace.stageForms.length === 0) this.show(EVENT_FORM_INDEX);
  }
}
