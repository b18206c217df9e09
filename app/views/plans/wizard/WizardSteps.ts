import { tStr } from '@app/core/translation/tStr';
import { makeAutoObservable } from 'mobx';

export const PLAN_NAME_STEP_INDEX = 0;
export const TRAINING_LOAD_STEP_INDEX = 1;
export const VOLUME_STEP_INDEX = 2;
export const EXPERIENCE_STEP_INDEX = 3;
export const START_DATE_STEP_INDEX = 4;
export const EVENTS_STEP_INDEX = 5;
export const SCHEDULE_STEP_INDEX = 6;
export const OVERVIEW_STEP_INDEX = 7;

const STEPS = [
  { title: () => tStr('Plan Name'), screenName: 'plan_name' },
  { title: () => tStr('Training Load'), screenName: 'plan_load' },
  { title: () => tStr('Volume'), screenName: 'plan_volume' },
  { title: () => tStr('Experience'), screenName: 'plan_experience' },
  { title: () => tStr('Start Date'), screenName: 'plan_dates' },
  { title: () => tStr('Events'), screenName: 'plan_events' },
  { title: () => tStr('Schedule (noun)'), screenName: 'plan_days' },
  { title: () => tStr('Overview'), screenName: 'plan_review' },
];

/** Where the rider is in the wizard, and which steps are done. Observable. */
export class WizardSteps {
  currentStepIndex = PLAN_NAME_STEP_INDEX;
  /** The events step has a second page, for a plan without events. */
  isNoEventsPageChosen = false;
  /** Counts the changes of page, so that a request can tell whether the rider has left while it was under way. */
  moves = 0;
  private completed = STEPS.map(() => false);

  constructor() {
    makeAutoObservable(this);
  }

  get records() {
    return STEPS.map(({ title }, index) => ({ title: title(), isCompleted: this.completed[index] === true }));
  }

  get screenName(): string {
    return STEPS[this.currentStepIndex]?.screenName ?? '';
  }

  /** The steps before this one count as done. */
  startAt(index: number): void {
    this.completed = STEPS.map((_, each) => each < index);
    this.show(index);
  }

  markCompleted(index: number): void {
    this.completed[index] = true;
  }

  /** The caller names its own step, so that a second press cannot complete the step that follows. */
  stepForwardFrom(index: number): void {
    if (index !== this.currentStepIndex) return;
    this.markCompleted(index);
    this.show(Math.min(index + 1, OVERVIEW_STEP_INDEX));
  }

  stepBack(): void {
    if (this.currentStepIndex === EVENTS_STEP_INDEX && this.isNoEventsPageChosen) this.chooseNoEventsPage(false);
    else this.show(Math.max(this.currentStepIndex - 1, PLAN_NAME_STEP_INDEX));
  }

  /** Leads only backwards. The later steps have to be confirmed again. */
  stepTo(index: number): void {
    if (index >= this.currentStepIndex) return;
    this.completed.fill(false, index + 1);
    this.show(index);
  }

  chooseNoEventsPage(isChosen: boolean): void {
    this.isNoEventsPageChosen = isChosen;
    this.moves++;
  }

  private show(index: number): void {
    this.currentStepIndex = index;
    this.moves++;
  }
}
