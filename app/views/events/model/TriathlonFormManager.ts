import { ActivityType, type CustomPlanDiscipline } from '@app/core/enumerations';
import { LEGS } from '@app/domain/events/disciplines';
import { validateDuration, validateIntensity, validateTss } from '@app/domain/events/eventValidation';
import { type EventFormValues, isTriathlon, type PlanEventStage } from '@app/domain/scheduling/PlanEvent';
import { standardLeg } from '@app/domain/scheduling/stageEvent';
import { makeAutoObservable } from 'mobx';
import { Draft } from './Draft';
import { createStage, createStageFormValues, type StageForm } from './stageForms';

/** The swim, the bike and the run of a triathlon, which the rider fills in in this order. Observable. */
export class TriathlonFormManager {
  readonly legs: readonly StageForm[];
  readonly isStored: boolean;
  currentIndex = 0;
  /** The type of triathlon that the legs are those of. */
  private discipline: CustomPlanDiscipline | undefined;
  /** The legs up to this one can be chosen. */
  reachedIndex: number;

  constructor(
    private readonly event: () => EventFormValues,
    stored?: readonly PlanEventStage[],
    private readonly isMetric = true,
  ) {
    this.isStored = !!stored;
    this.discipline = event().type;
    this.reachedIndex = stored ? LEGS.length - 1 : 0;
    this.legs = LEGS.map((type) => {
      const stage = stored?.find((each) => each.type === type);
      if (stored && !stage) throw new Error('An existing triathlon must have swim, bike and run stages');
      const leg: StageForm = new Draft(createStageFormValues({ ...stage, type }), ({ duration, intensity, tss }) => ({
        duration: validateDuration(duration),
        intensity:
          (type === ActivityType.Swimming ? undefined : validateIntensity(intensity ?? event().intensity)) ??
          validateTss(tss),
      }));
      if (stored) leg.submit();
      return leg;
    });
    makeAutoObservable(this, {}, { deep: false });
  }

  get current(): StageForm {
    return this.legs[this.currentIndex]!;
  }

  get isOnRun(): boolean {
    return this.currentIndex === LEGS.length - 1;
  }

  get hasErrorsBeforeRun(): boolean {
    return this.legs.slice(0, -1).some((leg) => leg.hasErrors);
  }

  get stages(): PlanEventStage[] {
    return this.legs.map(createStage);
  }

  select(index: number): void {
    this.currentIndex = index;
    this.reachedIndex = Math.max(this.reachedIndex, index);
  }

  next(): void {
    if (this.current.submit()) this.select(this.currentIndex + 1);
  }

  /** Gives whether the triathlon may be saved. */
  submit(): boolean {
    return this.legs.map((leg) => leg.submit()).every(Boolean);
  }

  /** Gives the legs the standard distances. A stored triathlon has its own, until it becomes one of another type. */
  prefill(): void {
    const { type: discipline, intensity } = this.event();
    if (discipline === undefined || !isTriathlon(discipline)) return;
    if (this.isStored && discipline === this.discipline) return;
    this.discipline = discipline;
    for (const [index, type] of LEGS.entries())
      this.legs[index]!.updateValues(standardLeg(discipline, type, intensity, this.isMetric));
  }
}
