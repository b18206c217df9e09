/*
 * Builds the press handler that asks before a planned activity is deleted and then carries the
 * deletion out. The request, the follow-up and the failure text branch on whether the activity
 * recurs: a recurring one is deleted through its recurrence with the member's selection, a single
 * one directly. Only the deletion of a single activity leads on to a check of the member's custom
 * plans.
 */
import { useClick } from '@app/components/analytics/useClick';
import { useContainer } from '@app/core/container/useContainer';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useConfirmedChange } from './useConfirmedChange';

export function useOpenDeleteConfirmation(activity: PlannedActivity): () => void {
  const adaptation = useContainer(PlanAdaptationViewModel);
  const plans = useContainer(CustomPlansService);
  const click = useClick();
  const scheduling = useContainer(ActivitySchedulingService);
  const settings = useContainer(IMemberSettingServiceType);
  const confirm = useConfirmedChange();

  // A custom plan may have to be adapted to the deletion.
  const reviewPlan = async () => {
    if (!plans.hasCurrentOrFuturePlans) return;
    // The setting is awaited first, so the check starts only after it has been stored. If storing
    // fails, the check is skipped and the failure reaches logFailureOf.
    await settings.addOrUpdate(MemberSettingKey.NeedsAdaptation, true, { sync: true, highPriority: true });
    await adaptation.checkForAdaptations(true);
  };

  return click('delete', () => {
    // Read once at the press, so that the request and the follow-up agree even if the activity
    // changes while the question is open.
    const { isRecurring } = activity;
    confirm(activity, {
      single: {
        title: tStr('Delete Activity?'),
        text: tStr('Are you sure you want to delete this activity? This action cannot be undone.'),
        confirmText: tStr('Delete'),
      },
      recurring: { title: tStr('Delete Recurrent Activity?'), confirmText: tStr('Delete') },
      send: (selection) =>
        isRecurring ? scheduling.deleteRecurrence(activity, selection) : scheduling.deletePlannedActivity(activity),
      onAccepted: isRecurring ? undefined : () => logFailureOf(reviewPlan(), 'The plan was not reviewed'),
      failureText: isRecurring ? tStr('Error Deleting Recurrent Activity') : undefined,
    });
  });
}
