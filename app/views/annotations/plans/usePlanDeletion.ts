import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { AnnotationApiService } from '@app/domain/annotations/AnnotationApiService';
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
  const ask = useDeletionQuestion();
  const remove = async () => {
    if (!(await api.deleteTrainingPlan({ plannedActivityGroupId }, failureText))) return;
    onDeleted?.();
    await plans.refresh();
  };
  return () =>
    ask({
      title: tStr('Delete This Plan?'),
      text: tStr('Are you sure you want to delete this plan? This action cannot be undone.'),
      remove,
    });
}
