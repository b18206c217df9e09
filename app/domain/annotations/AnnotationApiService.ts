/*
 * Carries out calendar changes through the scheduling service and turns their outcome into
 * banners. Additions and updates share one private path, which hands its banners to the base class
 * as callbacks. Deletions share another, which waits for the request to settle and then shows the
 * banner itself. Both paths check the connection first and send nothing without one.
 */
import { type ApiRequest, BaseApiService } from '@app/api/BaseApiService';
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { inject } from '@app/core/container/inject';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { DbAnnotation } from '@app/data/tables/calendarTables';
import type { Annotation } from '../calendar/Annotation';
import { CalendarSchedulingService } from '../scheduling/CalendarSchedulingService';
import { guidIsEmpty, IAdaptPlanPromptType, ICalendarBannerType } from '../scheduling/schedulingFeedback';

export interface BannerChoice {
  readonly showSuccess?: boolean;
  readonly showError?: boolean;
}

/**
 * `onError` is left out because `delete` shows the error banner itself. `onSuccess` stays
 * available for work beyond the banner.
 */
interface DeletionRequest<Answer> extends Omit<ApiRequest<Answer>, 'onError'>, BannerChoice {
  readonly success: string;
  readonly testID?: string;
  readonly error: string;
}

type Group = Pick<Annotation, 'plannedActivityGroupId'>;

/**
 * Sends the changes of annotations and of the groups that they stand for, and tells the rider how they ended.
 * Saving resolves with null when the device is offline and rejects when the request fails, so that the form stays open.
 * Deleting never rejects: it resolves with whether the web service has deleted them, and a banner tells the rider.
 */
export class AnnotationApiService extends BaseApiService {
  static readonly singleton = true;

  constructor(
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly online = inject(MobileOnlineService),
    private readonly banner = inject(ICalendarBannerType),
    private readonly prompt = inject(IAdaptPlanPromptType),
  ) {
    super();
  }

  addAnnotation(annotation: Annotation, { showSuccess = true, showError = true }: BannerChoice = {}) {
    const success = tStr('Annotation Added Successfully');
    return this.save(annotation, {
      // The date is taken from the answer to the request, not from the annotation that was passed
      // in.
      onSuccess: ({ date }) =>
        showSuccess && this.banner.showAddedToCalendarBanner(success, date, 'annotationAddedBanner'),
      onError: () => showError && this.banner.show(tStr('Error Adding Annotation'), true),
    });
  }

  /** `known` is the annotation as the rider found it. */
  updateAnnotation(
    annotation: Annotation,
    known: DbAnnotation,
    { showSuccess = true, showError = true }: BannerChoice = {},
  ) {
    const outcomes = {
      onSuccess: () => showSuccess && this.banner.show(tStr('Annotation Updated Successfully')),
      onError: () => showError && this.banner.show(tStr('Error Updating Annotation'), true),
    };
    // Only an update passes `known` on; for an addition it stays undefined.
    return this.save(annotation, outcomes, known);
  }

  deleteAnnotationById(id: string, banners?: BannerChoice): Promise<boolean> {
    // Without `banners` this spreads nothing, and the defaults in `delete` show both banners.
    return this.delete({
      ...banners,
      request: () => this.scheduling.deleteAnnotation(id),
      success: tStr('Annotation Deleted Successfully'),
      testID: 'annotationDeletedBanner',
      error: tStr('Error Deleting Annotation'),
    });
  }

  /** Deletes the tips of all weeks of a plan. */
  deleteGroupedAnnotations(tips: Annotation): Promise<boolean> {
    return this.delete({
      request: () => this.scheduling.deleteGroupedAnnotations(tips),
      success: tStr('Plan Week Tips Successfully Deleted'),
      testID: 'weekTipsDeletedBanner',
      error: tStr('An error occurred while deleting plan week tips'),
    });
  }

  deletePlannedGroupActivity({ plannedActivityGroupId: id }: Group, kind: 'triathlon' | 'stageRace'): Promise<boolean> {
    const isTriathlon = kind === 'triathlon';
    return this.delete({
      request: () => this.scheduling.deletePlannedGroupActivity(id),
      onSuccess: ({ CustomPlanId: customPlanId }) => {
        // Without a group id, or with an empty plan id in the answer, there is no plan to adjust,
        // and the deletion ends with its banner alone.
        if (!id || guidIsEmpty(customPlanId)) return;
        // The prompt is not awaited, so the result and the banner do not wait for the rider's
        // answer. If it fails, that is logged and the deletion still counts as done.
        logFailureOf(
          this.prompt.openAdjustPlanModal({ customPlanId, deletedStageEventId: id }),
          'No adaptation of the plan was offered',
        );
      },
      success: isTriathlon ? tStr('Triathlon Successfully Deleted') : tStr('Stage Event Successfully Deleted'),
      error: isTriathlon
        ? tStr('An error occurred while deleting the triathlon from your calendar')
        : tStr('An error occurred while deleting the Stage event from your calendar'),
    });
  }

  /**
   * Uses the same scheduling call as `deletePlannedGroupActivity`, but has no `onSuccess`, so no
   * adjustment of a plan is offered afterwards. A caller can replace the error text; the default
   * is translated anew at each call that leaves it out.
   */
  deleteTrainingPlan(
    { plannedActivityGroupId }: Group,
    error = tStr('An error occurred while deleting plan from your calendar'),
  ): Promise<boolean> {
    return this.delete({
      request: () => this.scheduling.deletePlannedGroupActivity(plannedActivityGroupId),
      success: tStr('Training Plan Successfully Deleted'),
      testID: 'planDeletedBanner',
      error,
    });
  }

  private async save(
    annotation: Annotation,
    outcomes: Omit<ApiRequest<Annotation>, 'request'>,
    known?: DbAnnotation,
  ): Promise<Annotation | null> {
    // Returns before the request is made, so neither outcome callback runs and this method shows
    // no error banner of its own.
    if (!this.online.ensureOnline()) return null;
    return this.makeRequest({
      ...outcomes,
      request: () => this.scheduling.addOrUpdateAnnotation(annotation, known),
    });
  }

  private async delete<Answer>(deletion: DeletionRequest<Answer>): Promise<boolean> {
    // Takes out what concerns the banners, so that `request` keeps only what the base class needs.
    // A flag that is missing or undefined counts as true, so a caller must pass false to silence a
    // banner.
    const { success, testID, error, showSuccess = true, showError = true, ...request } = deletion;
    if (!this.online.ensureOnline()) {
      // Silenced by the same flag as a failed deletion; the caller then learns of it only from the
      // false result.
      if (showError) this.banner.show(tStr('Internet connection required for submission'), true);
      return false;
    }
    // Turns a rejection into false, which is why callers need no catch for a failed request.
    const isDeleted = await this.makeRequest(request).then(
      () => true,
      () => false,
    );
    if (isDeleted && showSuccess) this.banner.show(success, false, testID);
    if (!isDeleted && showError) this.banner.show(error, true);
    return isDeleted;
  }
}
