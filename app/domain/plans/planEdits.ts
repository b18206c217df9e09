// What the rider can change about a plan that is on the calendar already.

import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import type { CustomPlanDiscipline, FtpEvaluationMode } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { dayIdOf, toStoredDay } from '../calendar/calendarDays';
import { isTriathlon } from '../scheduling/PlanEvent';
import { type ICalendarBanner, ICalendarBannerType } from '../scheduling/schedulingFeedback';
import { type IMemberSettingService, IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { type ISyncService, ISyncServiceType } from '../sync/ISyncService';
import type { FetchedCustomPlan } from './IBlueprintService';

/** What a plan was built from. Fields that are not named here are sent back unchanged. */
export interface PlanInput {
  readonly name: string | null;
  readonly ftpEvaluationMode: FtpEvaluationMode | null;
  readonly discipline: CustomPlanDiscipline;
  readonly defaultVolume: number;
  readonly startDate: DateTime;
  readonly useMastersPlan?: boolean;
}

export interface EditableCustomPlan extends FetchedCustomPlan {
  readonly Input: PlanInput;
  readonly Weeks: readonly { readonly WeekOf: string; readonly IsMasters: boolean; readonly IsRecoveryWeek: boolean }[];
}

interface PlanChange {
  readonly customPlanId: string;
  readonly plan: { readonly Input: PlanInput };
}

/** Each update sends the change and stores what the web service answers. A failed request rejects. */
export interface IPlanEdits {
  fetchCustomPlan(customPlanId: string): Promise<EditableCustomPlan>;
  /** The custom plan behind a catalogue plan on the calendar, or null when it cannot be fetched. */
  fetchAdHocPlan(plannedActivityGroupId: string): Promise<{ customPlanId: string; input: PlanInput } | null>;
  /** Reads the rider's plans anew. */
  refresh(): Promise<unknown>;
  isTriPlan(plan: EditableCustomPlan): boolean;
  convertPlanFieldsToSchedulingBlocks(of: {
    plan: EditableCustomPlan;
    defaultVolume: number;
  }): readonly { readonly dates: { readonly from: DateTime; readonly to: DateTime } }[];
  updateCustomPlanName(change: { customPlanId: string; name: string }): Promise<unknown>;
  updateCustomPlanFtpEvaluationMode(change: PlanChange): Promise<unknown>;
  updateMastersPlan(change: PlanChange): Promise<unknown>;
  updateMastersTriPlan(change: PlanChange): Promise<unknown>;
}

/** No plan offers to be edited while this is unbound. */
export const IPlanEditsType = Token.for<IPlanEdits>('PlanEdits');

export interface CustomPlanFormValues {
  readonly name: string;
  readonly ftpEvaluationMode: FtpEvaluationMode | null;
  readonly isMastersPlan: boolean;
}

/** The steps behind the form of a custom plan, wherever that is opened. */
export class CustomPlanEditor {
  static readonly singleton = true;

  constructor(
    private readonly edits = inject.lazy(IPlanEditsType),
    private readonly sync: Pick<ISyncService, 'syncCustomPlanPhases'> = inject(ISyncServiceType),
    private readonly settings: Pick<IMemberSettingService, 'value' | 'addOrUpdate'> = inject(IMemberSettingServiceType),
    private readonly banner: Pick<ICalendarBanner, 'show'> = inject(ICalendarBannerType),
  ) {}

  valuesOf(plan: EditableCustomPlan): CustomPlanFormValues {
    const { name, ftpEvaluationMode } = plan.Input;
    return { name: name ?? '', ftpEvaluationMode, isMastersPlan: this.isMastersPlan(plan) };
  }

  /** A request that fails rejects, and nothing after it is sent. */
  async save(customPlanId: string, plan: EditableCustomPlan, values: CustomPlanFormValues): Promise<void> {
    const edits = this.edits();
    const { name, ftpEvaluationMode, isMastersPlan } = values;
    const isRenamed = name !== plan.Input.name;
    const hasOtherMode = ftpEvaluationMode !== plan.Input.ftpEvaluationMode;
    const Input = { ...plan.Input, name, ftpEvaluationMode };
    if (isRenamed && !hasOtherMode) await edits.updateCustomPlanName({ customPlanId, name });
    else await edits.updateCustomPlanFtpEvaluationMode({ customPlanId, plan: { Input } });

    const isTri = edits.isTriPlan(plan);
    const masters = { customPlanId, plan: { Input: { ...Input, useMastersPlan: isMastersPlan } } };
    await (isTri ? edits.updateMastersTriPlan(masters) : edits.updateMastersPlan(masters));
    await this.sync.syncCustomPlanPhases();

    const announcement = MemberSettingKey.DismissMastersTriathlonPlansAnnouncement;
    if (isTri && !this.settings.value(announcement))
      await this.settings.addOrUpdate(announcement, true, { sync: true });
    this.banner.show(
      isTri && !isRenamed && !hasOtherMode
        ? tStr('Plan updated beginning after next recovery week.')
        : tStr('Your plan has been updated!'),
    );
  }

  /** A triathlon plan counts by its next block, any other by all blocks that have not ended. */
  private isMastersPlan(plan: EditableCustomPlan): boolean {
    const { discipline, defaultVolume } = plan.Input;
    const isTri = isTriathlon(discipline);
    const blocks = this.edits()
      .convertPlanFieldsToSchedulingBlocks({ plan, defaultVolume })
      .map(({ dates }) => dates);
    const isMasters = ({ from }: { from: DateTime }) => {
      const week = plan.Weeks.find(({ WeekOf }) => WeekOf.includes(dayIdOf(toStoredDay(from))));
      return !!week && (week.IsMasters || (!isTri && week.IsRecoveryWeek));
    };
    const now = utcNow();
    if (!isTri) return blocks.filter(({ to }) => to.isAfter(now)).every(isMasters);
    const next = blocks.find(({ from }) => from.isAfter(now));
    return !!next && isMasters(next);
  }
}
