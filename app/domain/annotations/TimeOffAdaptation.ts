import { INoticeServiceType } from '@app/api/INoticeService';
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import type { Annotation } from '../calendar/Annotation';
import { PlanAdaptationService } from '../plans/adaptation/PlanAdaptationService';
import { PlanAdaptationViewModel } from '../plans/adaptation/PlanAdaptationViewModel';
import { ICalendarBannerType } from '../scheduling/schedulingFeedback';
import type { AdaptationType } from './AnnotationEditingService';

/** Adapts the custom plan to time off that has changed. A failure is shown to the rider, and resolves with false. */
export class TimeOffAdaptation {
  static readonly singleton = true;

  constructor(
    private readonly plans = inject(PlanAdaptationService),
    private readonly adaptation = inject(PlanAdaptationViewModel),
    private readonly banner = inject(ICalendarBannerType),
    private readonly notices = inject.lazy(INoticeServiceType),
    private readonly logger = inject(ITaggedLoggerType, 'TimeOffAdaptation'),
  ) {}

  /** An adaptation can only be reverted if there was one, which the group id tells. */
  isWorthAsking({ plannedActivityGroupId }: Annotation, type: AdaptationType): boolean {
    return type === 'adapt' || (type === 'revert' && !!plannedActivityGroupId);
  }

  /** Nobody is asked about time off that is over, but the days after it may have to be easier. */
  checkReturn({ isHiatus }: Annotation): void {
    if (isHiatus) void this.adaptation.checkForAdaptations(true);
  }

  /** The rider has answered the question and left it, so a failure asks again. Adapting a plan twice does no harm. */
  followEdit(timeOff: Annotation, type: AdaptationType): Promise<boolean> {
    const { id, title } = timeOff;
    const request = type === 'revert' ? this.plans.revertVacation(id, true) : this.plans.adaptVacation(id);
    return this.outcomeOf(request, () =>
      this.notices().show({
        title: tStr('Adapt Plan?'),
        message: tStr({ id: 'Your plan may not take “{timeOff}” into account yet.', values: { timeOff: title } }),
        primaryLabel: tStr('Not Now'),
        isPatient: true,
        onRetry: () => void this.followEdit(timeOff, type),
      }),
    );
  }

  /** The rider wants to train on. If the web service does not learn of it, the plan offers once more to adapt. */
  async decline({ id, plannedActivityGroupId }: Annotation): Promise<void> {
    this.adaptation.noteTimeOffChanged();
    // A plan that was adapted to the time off before stays as it is.
    if (plannedActivityGroupId) return;
    await this.plans
      .ignoreVacation(id)
      .catch((failure: unknown) => this.logger.log('The plan still offers to adapt:', String(failure)));
  }

  /** Deletes the time off, and has the plan use its days again. */
  revertDeleted({ id }: Annotation): Promise<boolean> {
    const tell = () => this.banner.show(tStr('Error Deleting Annotation'), true);
    return this.outcomeOf(this.plans.revertVacation(id, false), tell);
  }

  private async outcomeOf(request: Promise<unknown>, tellFailure: () => void): Promise<boolean> {
    try {
      await request;
      this.adaptation.noteTimeOffChanged();
      return true;
    } catch (failure) {
      this.logger.log('The plan was not adapted:', String(failure));
      tellFailure();
      return false;
    }
  }
}
