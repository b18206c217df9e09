import { ActivityType } from '@app/core/enumerations';
import { estimateTss } from '@app/core/training/trainingStress';
import { yardsPerMeter } from '@app/core/units/conversions';
import { getStandardisedTriathlonLegDistance, type LegType } from '@app/domain/events/disciplines';
import { validateDuration, validateIntensity, validateTss } from '@app/domain/events/eventValidation';
import { convertIntensityToIntensityValue } from '@app/domain/scheduling/effort';
import { type EventFormValues, isTriathlon, type PlanEventStage } from '@app/domain/scheduling/PlanEvent';
import { estimateTriathlonLegDuration } from '@app/domain/training-stress/estimates';
import { makeAutoObservable } from 'mobx';
import { Draft } from './Draft';
import { createStage, createStageFormValues, type StageForm } from './stageForms';

export const LEGS: readonly LegType[] = [ActivityType.Swimming, ActivityType.Cycling, ActivityType.Running];

/** The swim, the bike and the run of a triathlon, which the rider fills in in this order. Observable. */
export class TriathlonFormManager {
  readonly legs: readonly StageForm[];
  readonly isStored: boolean;
  currentIndex = 0;
  /** The legs up to this one can be chosen. */
  reachedIndex: number;

  constructor(
    private readonly event: () => EventFormValues,
    stored?: readonly PlanEventStage[],
    private readonly isMetric = true,
  ) {
    this.isStored = !!stored;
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
    makeAutoObservable<this, 'event' | 'isMetric'>(this, { legs: false, event: false, isMetric: false });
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

  /** Gives the legs of a new triathlon its standard distances, with the time and the stress that most athletes need. */
  prefill(): void {
    const { type: discipline, intensity } = this.event();
    if (this.isStored || discipline === undefined || !isTriathlon(discipline)) return;
    const level = convertIntensityToIntensityValue(intensity) ?? convertIntensityToIntensityValue('easy');
    for (const [index, type] of LEGS.entries()) {
      const distance = getStandardisedTriathlonLegDistance(discipline, type);
      const duration = estimateTriathlonLegDuration(type)(distance);
      const isSwim = type === ActivityType.Swimming;
      const effort = isSwim ? {} : { intensity, tss: estimateTss(level, duration) };
      const isInYards = isSwim && !this.isMetric;
      this.legs[index]!.updateValues({
        distance: isInYards ? Math.round(distance * yardsPerMeter) : distance,
        duration,
        ...effort,
      });
    }
  }
}
