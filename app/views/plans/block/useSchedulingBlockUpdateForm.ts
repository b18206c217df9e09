/*
 * Keeps a plan and its blocks as form state, beginning with the plan as fetched. Moved days and a
 * new FTP mode go straight to the reducer, whereas a new plan or volume is first previewed by the
 * web service, and its answer replaces the whole state. The starting state is kept beside the
 * edited one, and comparing the two tells the caller what has changed.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { useContainer } from '@app/core/container/useContainer';
import type { StoredDay } from '@app/core/dates/StoredDay';
import type { FtpEvaluationMode } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import type { BlockChange } from '@app/domain/plans/custom/blockChanges';
import { BlueprintService, type PlanWithBlocks } from '@app/domain/plans/custom/BlueprintService';
import type { PreviewedPlan } from '@app/domain/plans/custom/PlanPreview';
import type { SchedulingBlock, SchedulingBlockAction } from '@app/domain/plans/custom/SchedulingBlock';
import { convertFetchedPlanToSchedulingBlocks } from '@app/domain/plans/custom/weeklyTemplates';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { useReducer, useState } from 'react';
import { customPlanBlockAnnotationReducer, hasBlockChanged } from './blockEdits';

/** Takes apart the name of a catalogue plan. Its short name is the same at every volume. */
export function parsePlanName(name: string): Readonly<Record<'shortName' | 'volume' | 'phase', string>> {
  // "Example Build - Mid Volume" gives "Example Build", "Mid Volume" and "build". A name without a
  // volume gives an empty one, and a name with neither base nor build counts as specialty.
  return {
    shortName: name.replaceAll(/ ?-? (?:low|mid|high) volume/gi, '').trim(),
    volume: /(?:low|mid|high) volume/i.exec(name)?.[0] ?? '',
    phase: /base|build/i.exec(name)?.[0].toLowerCase() ?? 'specialty',
  };
}

/**
 * Compares whole days and includes both ends, so the time of day does not matter.
 */
const blockOn = (blocks: readonly SchedulingBlock[], day: StoredDay) =>
  blocks.find(({ dates }) => day.isBetween(dates.from, dates.to, 'day', '[]'));

/** After a change of volume, the web service may choose another plan for the block. This selects the rider's again. */
async function keepingPlanFamily(
  blueprint: BlueprintService,
  before: PlanWithBlocks,
  answer: PlanWithBlocks,
  target: { readonly customPlanId: string; readonly blockStart: StoredDay },
): Promise<PlanWithBlocks> {
  const was = blockOn(before.blocks, target.blockStart);
  const chosen = was?.planOptions.find(({ id }) => id === was.planId);
  // Without a known plan before the change there is no family to keep, so the answer stands.
  if (!chosen) return answer;
  const block = blockOn(answer.blocks, target.blockStart);
  // The caller catches this and reports it like a failed preview.
  if (!block) throw new Error('Could not find block for start date');
  const { shortName } = parsePlanName(chosen.name);
  const relative = block.planOptions.find(({ name }) => parsePlanName(name).shortName === shortName);
  // Either the new volume has no plan of this family, or the service has already selected it; a
  // second preview would gain nothing.
  if (!relative || relative.id === block.planId) return answer;
  // Builds on the answer and not on the old plan, so the new volume is kept.
  return blueprint.previewCustomPlanAndBlockWithChanges({ ...answer, ...target, changes: { planId: relative.id } });
}

/** A plan whose blocks are being edited. Nothing is stored: the caller saves `data.plan`. */
export function useSchedulingBlockUpdateForm(plan: PreviewedPlan, customPlanId: string) {
  const blueprint = useContainer(BlueprintService);
  const banners = useContainer(BannerService);
  const logger = useContainer(TaggedLogger);
  // Fixed on the first render, so comparisons refer to the fetched plan even after several edits
  // and saves.
  const [initial] = useState<PlanWithBlocks>(() => ({ plan, blocks: convertFetchedPlanToSchedulingBlocks(plan) }));
  const [data, dispatch] = useReducer(customPlanBlockAnnotationReducer, initial);
  const [isLoading, setIsLoading] = useState(false);
  const [previews] = useState(() => new LatestOnly());

  /** Resolves with nothing after a failure, which a banner reports, and when a later preview has been asked for. */
  const handleRequestPreviewChange = async (
    changes: BlockChange,
    keepPlanFamily: boolean,
    blockStart?: StoredDay,
  ): Promise<PlanWithBlocks | undefined> => {
    // From here on, isWanted tells whether this is still the latest request.
    const isWanted = previews.begin();
    setIsLoading(true);
    try {
      let answer = await blueprint.previewCustomPlanAndBlockWithChanges({ ...data, customPlanId, changes, blockStart });
      if (keepPlanFamily && blockStart)
        answer = await keepingPlanFamily(blueprint, data, answer, { customPlanId, blockStart });
      // An answer that has been overtaken is dropped, or it would overwrite the newer choice.
      if (!isWanted()) return undefined;
      dispatch({ type: 'reset', ...answer });
      return answer;
    } catch (failure) {
      logger.log('A change of a plan was not previewed:', String(failure));
      banners.calendar.show(tStr('An error occurred updating your plan'), true);
      return undefined;
    } finally {
      // An overtaken request leaves the loading state alone, because the later one is still
      // running and ends it itself.
      if (isWanted()) setIsLoading(false);
    }
  };

  // The mode belongs to the whole plan and not to a block, so it is compared apart from
  // hasBlockChanged.
  const hasOtherMode = data.plan.Input.ftpEvaluationMode !== initial.plan.Input.ftpEvaluationMode;
  return {
    data,
    isLoading,
    handleRequestPreviewChange,
    /** Takes what the `DragAndDropContainer` of a block reports. */
    handleWeekChange: (action: SchedulingBlockAction, blockStart: StoredDay) =>
      dispatch({ type: 'update-block-scheduling', action, blockStart }),
    handleOnFtpEvaluationModeChanged: (mode: FtpEvaluationMode) =>
      dispatch({ type: 'update-ftp-evaluation-mode', mode }),
    hasChanges: (blockStart: StoredDay) => hasOtherMode || hasBlockChanged(initial, data, blockStart),
    didOnlyFtpEvaluationModeChange: (blockStart: StoredDay) =>
      hasOtherMode && !hasBlockChanged(initial, data, blockStart),
  };
}
