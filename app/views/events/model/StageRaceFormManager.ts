import type { DateTime } from '@app/core/dates/DateTime';
import { validateDuration, validateIntensity, validateName, validateTss } from '@app/domain/events/eventValidation';
import type { EventFormValues, PlanEventStage } from '@app/domain/scheduling/PlanEvent';
import { makeAutoObservable } from 'mobx';
import { Draft } from './Draft';
import { createStage, createStageFormValues, type StageForm, type StageFormValues } from './stageForms';

/** The stages of a stage race, of which the rider edits one at a time. Observable. */
export class StageRaceFormManager {
  stageForms: readonly StageForm[];
  /** There is none before the rider has left the event's own form for the first time. */
  current: StageForm | undefined;
  readonly isStored: boolean;

  /** A stored race opens on the stage that is named, or else on a new one. */
  constructor(
    private readonly event: () => EventFormValues,
    private readonly validateDay: (date: DateTime | undefined) => string | undefined,
    stored?: readonly PlanEventStage[],
    currentStageId?: string,
  ) {
    if (stored?.length === 0) throw new Error('An existing stage race must have at least one stage');
    this.isStored = !!stored;
    this.stageForms = (stored ?? []).map((stage) => this.createStageForm(stage));
    for (const form of this.stageForms) form.submit();
    this.current = this.stageForms.find(({ values }) => values.id === currentStageId);
    makeAutoObservable(this, {}, { deep: false });
    if (stored && !this.current) this.append();
  }

  get currentIndex(): number {
    return this.stageForms.findIndex((form) => form === this.current);
  }

  get isOnLastStage(): boolean {
    return this.current === this.stageForms.at(-1);
  }

  get hasErrors(): boolean {
    return this.stageForms.some((form) => form.hasErrors);
  }

  get stages(): PlanEventStage[] {
    return this.stageForms.map(createStage);
  }

  select(index: number): void {
    this.current = this.stageForms[index];
  }

  /** The rider comes from the event's own form. */
  enter(): void {
    if (this.stageForms.length === 0) this.append();
    else this.select(this.stageForms.length - 1);
  }

  /** Goes on from a valid stage to the next, which after the last is a new one. */
  next(): void {
    if (!this.current?.submit()) return;
    if (this.isOnLastStage) this.append();
    else this.select(this.currentIndex + 1);
  }

  deleteAt(index: number): void {
    const deleted = this.stageForms[index];
    if (!deleted) throw new Error('Stage form index is out of range');
    this.stageForms = this.stageForms.filter((form) => form !== deleted);
    if (deleted === this.current) this.select(Math.max(0, index - 1));
  }

  /** Gives whether the race may be saved. If not, a stage with an error becomes the current one. */
  submit(): boolean {
    const wrong = this.stageForms.filter((form) => !form.submit());
    if (wrong.length > 0 && this.current?.isValid) this.current = wrong[0];
    return wrong.length === 0;
  }

  private append(): void {
    const { name, date } = this.event();
    this.current = this.createStageForm({
      name: `S${this.stageForms.length + 1} - ${name}`,
      date: this.stageForms.at(-1)?.values.date?.clone().add(1, 'day') ?? date,
    });
    this.stageForms = [...this.stageForms, this.current];
  }

  private createStageForm(fields: Partial<StageFormValues>): StageForm {
    return new Draft(createStageFormValues(fields), ({ name, date, duration, intensity, tss }) => ({
      name: validateName(name),
      date: this.validateDay(date),
      duration: validateDuration(duration),
      intensity: validateIntensity(intensity) ?? validateTss(tss),
    }));
  }
}
