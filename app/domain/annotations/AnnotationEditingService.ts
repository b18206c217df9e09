import { inject } from '@app/core/container/inject';
import { type DateTime, type Duration, durationOf, utcNow } from '@app/core/dates/DateTime';
import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import type { AnnotationTypes } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { type Annotation, AnnotationTypeDefaultColorIds } from '../calendar/Annotation';
import { IAnnotationServiceType } from '../calendar/AnnotationService';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import { MemberService } from '../member/MemberService';
import { PlanAdaptationService } from '../plans/adaptation/PlanAdaptationService';
import { AnnotationApiService, type BannerChoice } from './AnnotationApiService';

/** The dates count as the days that they show, whatever their zone. */
export interface AnnotationFormValues {
  /** A form keeps one id, so that a second attempt after a lost answer makes no second annotation. */
  readonly id: string;
  readonly name: string;
  readonly typeId: AnnotationTypes;
  readonly date: DateTime;
  /** Without it, the annotation lasts one day. */
  readonly endDate?: DateTime;
  readonly description: string;
  readonly colorId?: number;
}

/** How the custom plan should follow a change of time off. */
export type AdaptationType = 'adapt' | 'revert' | null;

export function computeDurationFromEndDate(start: DateTime, endDate = start): Duration {
  return durationOf(toStoredDay(endDate).diff(toStoredDay(start)) + SINGLE_DAY_DURATION * 1000);
}

/** Whether the change frees days for which a plan may have been adapted. */
export function shouldRevertAdaptation(previous: Annotation, changed: Annotation): boolean {
  if (!changed.isHiatus) return previous.isTimeOff;
  return changed.duration.asSeconds() < previous.duration.asSeconds() || !changed.date.isSame(previous.date);
}

/**
 * Turns what the rider entered into annotations. Saving resolves with null when the device is offline and rejects
 * when the request fails.
 */
export class AnnotationEditingService {
  static readonly singleton = true;

  constructor(
    private readonly members = inject(MemberService),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly adaptation = inject(PlanAdaptationService),
    private readonly api = inject(AnnotationApiService),
    private readonly logger = inject(ITaggedLoggerType, 'AnnotationEditingService'),
  ) {}

  /** `customPlanId` names the custom plan in which new time off falls. */
  async addAnnotation(values: AnnotationFormValues, banners?: BannerChoice) {
    const memberId = this.members.loggedInMember.id;
    const draft = this.annotations.createDomainEntity({ id: values.id, memberId, ...toFields(values) });
    const annotation = await this.api.addAnnotation(draft, banners);
    return annotation && { annotation, customPlanId: await this.planDuring(annotation) };
  }

  /** The given annotation is not changed before the web service has accepted the values. */
  async updateAnnotation(values: AnnotationFormValues, stored: Annotation, banners?: BannerChoice) {
    const previous = stored.clone();
    const draft = this.annotations.createDomainEntity({ ...stored.toJS(), ...toFields(values), updated: utcNow() });
    const annotation = await this.api.updateAnnotation(draft, previous, { showSuccess: false, ...banners });
    return annotation && { annotation, adaptationType: this.adaptationFor(previous, annotation) };
  }

  /** Resolves with whether it was deleted. A banner tells the rider either way, unless `banners` leaves that out. */
  deleteAnnotation({ id }: Pick<Annotation, 'id'>, banners?: BannerChoice): Promise<boolean> {
    return this.api.deleteAnnotationById(id, banners);
  }

  /** Whether the annotation is time off that covers activities of a custom plan, today or later. */
  shouldAdapt({ isHiatus, date, endDate }: Annotation): boolean {
    if (!isHiatus) return false;
    const today = todayOf(this.members);
    return this.plannedActivities.entityList.some(
      ({ customPlanId, date: day }) =>
        customPlanId && !day.isBefore(today) && day.isBetween(date, endDate, 'day', '[]'),
    );
  }

  private adaptationFor(previous: Annotation, changed: Annotation): AdaptationType {
    if (shouldRevertAdaptation(previous, changed)) return 'revert';
    return this.shouldAdapt(changed) ? 'adapt' : null;
  }

  /** The annotation is saved already, so a failure here must not make the rider save it again. */
  private async planDuring({ isHiatus, date, endDate }: Annotation): Promise<string | null> {
    if (!isHiatus) return null;
    return this.adaptation.getOverlappingPlan(date, endDate).catch((failure: unknown) => {
      this.logger.log('The plan during new time off was not found:', String(failure));
      return null;
    });
  }
}

function toFields({ name, typeId, date, endDate, description, colorId }: AnnotationFormValues) {
  return {
    date: toStoredDay(date),
    duration: computeDurationFromEndDate(date, endDate),
    title: name,
    text: description,
    typeId,
    colorId: colorId ?? AnnotationTypeDefaultColorIds[typeId] ?? 1,
  };
}
