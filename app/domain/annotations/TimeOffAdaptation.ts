import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import type { Annotation } from '../calendar/Annotation';
import { PlanAdaptationService } from '../plans/adaptation/PlanAdaptationService';
import { PlanAdaptationViewModel } from '../plans/adaptation/PlanAdaptationViewModel';
import { ICalendarBannerType } from '../scheduling/schedulingFeedback';
import type { AdaptationType } from './AnnotationEditingService';

/** Adapts the custom plan to time off that has changed. A failure shows a banner and resolves with false. */
export class TimeOffAdaptation {
  static readonly singleton = true;

  constructor(
    private readonly plans = inject(PlanAdaptationService),
    private readonly adaptation = inject(PlanAdaptationViewModel),
    private readonly banner = inject(ICalendarBannerType),
    private readonly logger = inject(ITaggedLoggerType, 'TimeOffAdaptation'),
  ) {}

  /** An adaptation can only be reverted if there was one, which the group id tells. */
  isWorthAsking({ plannedActivityGroupId }: Annotation, type: AdaptationType): boolean {
    return type === 'adapt' || (type === 'revert' && !!plannedActivityGroupId);
  }

  followEdit({ id }: Annotation, type: AdaptationType): Promise<boolean> {
    const request = type === 'revert' ? this.plans.revertVacation(id, true) : this.plans.adaptVacation(id);
    return this.outcomeOf(request, tStr('Something went wrong, please try again.'));
  }

  /** Deletes the time off, and has the plan use its days again. */
  revertDeleted({ id }: Annotation): Promise<boolean> {
    return this.outcomeOf(this.plans.revertVacation(id, false), tStr('Error Deleting Annotation'));
  }

  private async outcomeOf(request: Promise<unknown>, error: string): Promise<boolean> {
    try {
      await request;
      this.adaptation.noteTimeOffChanged();
      return true;
    } catch (failure) {
      this.logger.log('The plan was not adapted:', String(failure));
      this.banner.show(error, true);
      return false;
    }
  }
}
