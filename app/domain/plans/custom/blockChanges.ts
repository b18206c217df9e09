import { getStartOfWeek } from '@app/core/dates/StoredDay';
import type { CustomPlanVolume } from '@app/core/enumerations';
import { isTriathlon } from '../../scheduling/PlanEvent';
import { type BlueprintInput, type DatedChange, updateChange, withoutChange } from './BlueprintInput';
import type { BlockDates, PlanBlock } from './planBlocks';

/** A choice for which the web service has to lay the plan out anew. */
export type BlockChange = { readonly volume: CustomPlanVolume } | { readonly planId: number };

/**
 * Another start or race moves the blocks. A block keeps the change that covers its middle week, as the web service
 * lays the plan out, and the change gets the block's dates, by which it is found.
 */
export function withChangesOnBlocks(input: BlueprintInput, blocks: readonly PlanBlock[]): BlueprintInput {
  const follow = <Change>(changes: readonly DatedChange<Change>[]) =>
    blocks.flatMap(({ dates: { from, to, length } }) => {
      const middle = from.clone().add(Math.floor(length / 2), 'weeks');
      const change = changes.findLast(({ start, end }) => middle.isBetween(getStartOfWeek(start), end, null, '[]'));
      return change ? { ...change, start: from, end: to } : [];
    });
  return {
    ...input,
    volumeChanges: follow(input.volumeChanges),
    trainingDayChanges: follow(input.trainingDayChanges),
  };
}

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
