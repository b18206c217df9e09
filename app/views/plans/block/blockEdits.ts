// The edits of a custom plan's blocks that need no answer from the web service, and whether they change anything.

import type { StoredDay } from '@app/core/dates/StoredDay';
import type { FtpEvaluationMode } from '@app/core/enumerations';
import { sameValues } from '@app/core/tools/sameValues';
import { type BlueprintInput, updateChange } from '@app/domain/plans/custom/BlueprintInput';
import type { PlanWithBlocks } from '@app/domain/plans/custom/BlueprintService';
import {
  findBlockAt,
  type SchedulingBlockAction,
  schedulingBlockReducer,
  toTrainingDays,
  WEEKDAY_KEYS,
} from '@app/domain/plans/custom/SchedulingBlock';

export type BlockEdit =
  | ({ readonly type: 'reset' } & PlanWithBlocks)
  | { readonly type: 'update-block-scheduling'; readonly blockStart: StoredDay; readonly action: SchedulingBlockAction }
  | { readonly type: 'update-ftp-evaluation-mode'; readonly mode: FtpEvaluationMode };

/**
 * Changes the plan's input and the blocks in one step, since the input is what gets saved and the
 * blocks are what the rider sees.
 */
export function customPlanBlockAnnotationReducer(state: PlanWithBlocks, edit: BlockEdit): PlanWithBlocks {
  if (edit.type === 'reset') return { plan: edit.plan, blocks: edit.blocks };
  const { plan, blocks } = state;
  // Copies the plan and its input, which leaves the fetched plan intact for later comparison.
  const planWith = (fields: Partial<BlueprintInput>) => ({ ...plan, Input: { ...plan.Input, ...fields } });
  if (edit.type === 'update-ftp-evaluation-mode') return { plan: planWith({ ftpEvaluationMode: edit.mode }), blocks };

  const block = findBlockAt(blocks, edit.blockStart);
  const edited = block && schedulingBlockReducer(block, edit.action);
  // An unknown block or an action without effect returns the same state object. React can then
  // skip the render, and saving still recognises the data it last stored.
  if (!edited || edited === block) return state;
  // The new days apply from the block's first date to its last, so the other blocks keep theirs.
  const days = { start: edited.dates.from, end: edited.dates.to, change: toTrainingDays(edited) };
  return {
    plan: planWith({ trainingDayChanges: updateChange(plan.Input.trainingDayChanges, days) }),
    blocks: blocks.map((each) => (each === block ? edited : each)),
  };
}

/** Whether the block differs in its plan, its volume or its days. */
export function hasBlockChanged(before: PlanWithBlocks, after: PlanWithBlocks, blockStart: StoredDay): boolean {
  // A missing block gives null: missing on both sides counts as unchanged, missing on one side as
  // a change.
  const essentials = ({ blocks }: PlanWithBlocks) => {
    const block = findBlockAt(blocks, blockStart);
    if (!block) return null;
    // Activities get new ids with every preview.
    const days = WEEKDAY_KEYS.map((key) => block.weekdays[key].map((activity) => ({ ...activity, id: null })));
    return [block.planId, block.volume, block.planOptions, days];
  };
  // Compares values, so a ride moved away and back again is no change.
  return !sameValues(essentials(before), essentials(after));
}
