/*
 * Deletes a training plan, but only puts the question when its callback is called. The request and
 * what follows it sit in `remove`, which is handed to the question to carry out. The adaptation
 * status, the listeners on the bus and the list of plans are brought up to date after that.
 */
import { useContainer } from '@app/core/container/useContainer';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { tStr } from '@app/core/translation/tStr';
import { AnnotationApiService } from '@app/domain/annotations/AnnotationApiService';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { CustomPlansService } from '@app/domain/plans/custom/CustomPlansService';
import { useDeletionQuestion } from '@app/widgets/scheduling/useDeletionQuestion';

export interface PlanDeletion {
  readonly plannedActivityGroupId: string | null;
  readonly onDeleted?: () => void;
  /** Replaces the usual text of the banner. */
  readonly failureText?: string;
}

/** Gives what the delete button of a plan's panel does. */
export function usePlanDeletion({ plannedActivityGroupId, onDeleted, failureText }: PlanDeletion): () => void {
  const api = useContainer(AnnotationApiService);
  const plans = useContainer(CustomPlansService);
  const adaptation = useContainer(PlanAdaptationViewModel);
  const bus = useContainer(MessageBus);
  const ask = useDeletionQuestion();
  const remove = async () => {
    // A falsy result ends it here, so neither the caller's `onDeleted` nor the message goes out
    // for a plan that is still there.
    if (!(await api.deleteTrainingPlan({ plannedActivityGroupId }, failureText))) return;
    onDeleted?.();
    // An adaptation that was pending may have belonged to this plan.
    adaptation.resetStatus();
    void adaptation.checkForAdaptations();
    void bus.publish({ type: MessageTypes.PlanWasDeleted });
    // Awaited, unlike the two calls above, so `remove` stays pending until the plans are
    // refreshed.
    await plans.refresh();
  };
  return () =>
    ask({
      title: tStr('Delete This Plan?'),
      text: tStr('Are you sure you want to delete this plan? This action cannot be undone.'),
      remove,
    });
}
