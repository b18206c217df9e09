// What the rider can change about a plan that is on the calendar already.

import { inject } from '@app/core/container/inject';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import type { FtpEvaluationMode } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { dayIdOf, toStoredDay } from '../calendar/calendarDays';
import { isTriathlon } from '../scheduling/PlanEvent';
import { type ICalendarBanner, ICalendarBannerType } from '../scheduling/schedulingFeedback';
import { type IMemberSettingService, IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { type ISyncService, ISyncServiceType } from '../sync/ISyncService';
import { type FetchedCustomPlan, type IBlueprintService, IBlueprintServiceType } from './IBlueprintService';

export type PlanEdits = Omit<
  IBlueprintService,
  'fetchCustomPlan' | 'fetchAdHocPlan' | 'updateCustomPlan' | 'addRaceToCustomPlan'
>;

export interface CustomPlanFormValues {
  readonly name: string;
  readonly ftpEvaluationMode: FtpEvaluationMode | null;
  readonly isMastersPlan: boolean;
}

/** The steps behind the form of a custom plan, wherever that is opened. */
export class CustomPlanEditor {
  static readonly singleton = true;

  constructor(
    private readonly edits: () => PlanEdits = inject.lazy(IBlueprintServiceType),
    private readonly sync: Pick<ISyncService, 'syncCustomPlanPhases'> = inject(ISyncServiceType),
    private readonly settings: Pick<IMemberSettingService, 'value' | 'addOrUpdate'> = inject(IMemberSettingServiceType),
    private readonly banner: Pick<ICalendarBanner, 'show'> = inject(ICalendarBannerType),
  ) {}

  valuesOf(plan: FetchedCustomPlan): CustomPlanFormValues {
    const { name, ftpEvaluationMode } = plan.Input;
    // A plan without a name fills the form with an empty text.
    return { name: name ?? '', ftpEvaluationMode, isMastersPlan: this.isMastersPlan(plan) };
  }

  /** A request that fails rejects, and nothing after it is sent. */
  async save(customPlanId: string, plan: FetchedCustomPlan, values: CustomPlanFormValues): Promise<void> {
    const edits = this.edits();
    const { name, ftpEvaluationMode, isMastersPlan } = values;
    // Both comparisons are with the plan as it was fetched, so `plan` must be the one the form was
    // filled from.
    const isRenamed = name !== plan.Input.name;
    const hasOtherMode = ftpEvaluationMode !== plan.Input.ftpEvaluationMode;
    const Input = { ...plan.Input, name, ftpEvaluationMode };
    // Only a rename by itself takes the short request. The other one sends the whole `Input`, new
    // name included, so a rename with a new mode needs no second request. It also goes out when
    // neither changed.
    if (isRenamed && !hasOtherMode) await edits.updateCustomPlanName({ customPlanId, name });
    else await edits.updateCustomPlanFtpEvaluationMode({ customPlanId, plan: { Input } });

    const isTri = edits.isTriPlan(plan);
    // Built on the new `Input`, since `plan.Input` would send the old name and mode back.
    const masters = { customPlanId, plan: { Input: { ...Input, useMastersPlan: isMastersPlan } } };
    await (isTri ? edits.updateMastersTriPlan(masters) : edits.updateMastersPlan(masters));
    await this.sync.syncCustomPlanPhases();

    const announcement = MemberSettingKey.DismissMastersTriathlonPlansAnnouncement;
    // Saving a triathlon plan dismisses the announcement, whatever the masters switch says. Once
    // the setting is there, later saves skip this.
    if (isTri && !this.settings.value(announcement))
      await this.settings.addOrUpdate(announcement, true, { sync: true });
    this.banner.show(
      isTri && !isRenamed && !hasOtherMode
        ? tStr('Plan updated beginning after next recovery week.')
        : tStr('Your plan has been updated!'),
    );
  }

  /** A triathlon plan counts by its next block, any other by all blocks that have not ended. */
  private isMastersPlan(plan: FetchedCustomPlan): boolean {
    const { discipline, defaultVolume } = plan.Input;
    const isTri = isTriathlon(discipline);
    const blocks = this.edits()
      .convertPlanFieldsToSchedulingBlocks({ plan, defaultVolume })
      .map(({ dates }) => dates);
    const isMasters = ({ from }: { from: DateTime }) => {
      // `WeekOf` can hold a time after the day, so the day of the block's start is searched for
      // inside the text. A block whose week is not found does not count as masters.
      const week = plan.Weeks.find(({ WeekOf }) => WeekOf.includes(dayIdOf(toStoredDay(from))));
      return !!week && (week.IsMasters || (!isTri && week.IsRecoveryWeek));
    };
    const now = utcNow();
    // A block under way still ends after now and counts. With no block left, `every` gives true.
    if (!isTri) return blocks.filter(({ to }) => to.isAfter(now)).every(isMasters);
    // Takes the first later start in the order given, so the blocks must come by date. With starts
    // 6 and 2 weeks ago and one in 2 weeks, it is the third. With none to come the answer is
    // false.
    const next = blocks.find(({ from }) => from.isAfter(now));
    return !!next && isMasters(next);
  }
}
