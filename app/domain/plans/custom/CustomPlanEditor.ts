// What the rider can change about a plan that is on the calendar already.

import { inject } from '@app/core/container/inject';
import { type StoredDay, todayOf } from '@app/core/dates/StoredDay';
import type { FtpEvaluationMode } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { changedFields } from '../../entities/changedFields';
import { MemberService } from '../../member/MemberService';
import { isTriathlon } from '../../scheduling/PlanEvent';
import { type ICalendarBanner, ICalendarBannerType } from '../../scheduling/schedulingFeedback';
import { type IMemberSettingService, IMemberSettingServiceType } from '../../settings/IMemberSettingService';
import { MemberSettingKey } from '../../settings/MemberSettingKey';
import { isTriPlan } from './BlueprintInput';
import { BlueprintService } from './BlueprintService';
import { getPlanBlocks, type PlanBlock } from './planBlocks';
import type { PreviewedPlan } from './PlanPreview';

export type PlanEdits = Pick<
  BlueprintService,
  | 'fetchLatestPlan'
  | 'updateCustomPlanName'
  | 'updateCustomPlanFtpEvaluationMode'
  | 'updateMastersPlan'
  | 'updateMastersTriPlan'
>;

export interface CustomPlanFormValues {
  readonly name: string;
  readonly ftpEvaluationMode: FtpEvaluationMode;
  readonly isMastersPlan: boolean;
}

/** The steps behind the form of a custom plan, wherever that is opened. */
export class CustomPlanEditor {
  static readonly singleton = true;

  constructor(
    private readonly edits: PlanEdits = inject(BlueprintService),
    private readonly settings: Pick<IMemberSettingService, 'value' | 'addOrUpdate'> = inject(IMemberSettingServiceType),
    private readonly banner: Pick<ICalendarBanner, 'show'> = inject(ICalendarBannerType),
    private readonly members: Pick<MemberService, 'timezoneId'> = inject(MemberService),
  ) {}

  valuesOf(plan: PreviewedPlan): CustomPlanFormValues {
    const { name, ftpEvaluationMode } = plan.Input;
    return { name, ftpEvaluationMode, isMastersPlan: hasMastersBlocks(plan, todayOf(this.members)) };
  }

  isUnderWay({ Input: { startDate } }: PreviewedPlan): boolean {
    return !startDate.isAfter(todayOf(this.members));
  }

  /**
   * `before` is what may be stored. What the rider has left alone stays as other devices have made it. A request that
   * fails rejects, and nothing after it is sent.
   */
  async save(
    customPlanId: string,
    values: CustomPlanFormValues,
    before: readonly CustomPlanFormValues[],
  ): Promise<void> {
    const { edits } = this;
    const plan = await edits.fetchLatestPlan(customPlanId);
    const { name, ftpEvaluationMode, isMastersPlan } = { ...this.valuesOf(plan), ...changedFields(values, ...before) };
    const isRenamed = name !== plan.Input.name;
    const hasOtherMode = ftpEvaluationMode !== plan.Input.ftpEvaluationMode;
    const Input = { ...plan.Input, name, ftpEvaluationMode };
    if (isRenamed && !hasOtherMode) await edits.updateCustomPlanName({ customPlanId, name });
    else await edits.updateCustomPlanFtpEvaluationMode({ customPlanId, plan: { Input } });

    const isTri = isTriPlan(plan);
    const masters = { customPlanId, plan: { Input: { ...Input, useMastersPlan: isMastersPlan } } };
    await (isTri ? edits.updateMastersTriPlan(masters) : edits.updateMastersPlan(masters));

    const announcement = MemberSettingKey.DismissMastersTriathlonPlansAnnouncement;
    if (isTri && !this.settings.value(announcement))
      await this.settings.addOrUpdate(announcement, true, { sync: true });
    this.banner.show(
      isTri && !isRenamed && !hasOtherMode
        ? tStr('Plan updated beginning after next recovery week.')
        : tStr('Your plan has been updated!'),
    );
  }
}

/** For a triathlon plan the next block decides, for any other plan all the blocks that have not ended. */
function hasMastersBlocks(plan: PreviewedPlan, today: StoredDay): boolean {
  const isTri = isTriathlon(plan.Input.discipline);
  const isMasters = ({ weeks: [first] }: PlanBlock) => first.IsMasters || (!isTri && first.IsRecoveryWeek);
  const blocks = getPlanBlocks(plan);
  const deciding = isTri
    ? blocks.filter(({ dates }) => dates.from.isAfter(today)).slice(0, 1)
    : blocks.filter(({ dates }) => !dates.displayedToDate.isBefore(today));
  // Every save sends this value. If no block decides it, it must stay as it is in the plan.
  return deciding.some((block) => isTri || !isOnlyRecovery(block))
    ? deciding.every(isMasters)
    : plan.Input.useMastersPlan;
}

const isOnlyRecovery = ({ weeks }: PlanBlock) => weeks.every(({ IsRecoveryWeek }) => IsRecoveryWeek);
