import type { CustomPlanVolume } from '@app/core/enumerations';
import { isTriathlon } from '../../scheduling/PlanEvent';
import { type BlueprintInput, updateChange, withoutChange } from './BlueprintInput';
import type { BlockDates } from './planBlocks';

/** A choice for which the web service has to lay the plan out anew. */
export type BlockChange = { readonly volume: CustomPlanVolume } | { readonly planId: number };

export function withBlockChange(input: BlueprintInput, change: BlockChange, block?: BlockDates): BlueprintInput {
  const isTri = isTriathlon(input.discipline);
  if (!block) return input;

  const dates = { start: block.from, end: block.to };
  // Another catalogue plan has other activities in its week, so the days that were chosen for the old plan do not fit.
  const trainingDayChanges = updateChange(input.trainingDayChanges, { ...dates, change: null });
  if ('planId' in change) {
    const planChanges = updateChange(input.planChanges, { ...dates, change: change.planId });
    return { ...input, trainingDayChanges, planChanges };
  }
  return {
    ...input,
    trainingDayChanges,
    volumeChanges: updateChange(input.volumeChanges, { ...dates, change: change.volume }),
    planChanges: isTri && input.useMastersPlan ? input.planChanges : withoutChange(input.planChanges, block.from),
  };
}
