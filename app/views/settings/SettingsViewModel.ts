import { LoadFailed } from '@app/components/feedback/onDemand';
import { inject } from '@app/core/container/inject';
import type { Locale } from '@app/core/enumerations';
import { loadLanguage } from '@app/core/translation/activeLanguage';
import { ILocaleServiceType } from '@app/core/translation/LocaleService';
import type { DbMember } from '@app/data/tables/memberTables';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { TranslationService } from '@app/domain/language/TranslationService';
import { MemberService } from '@app/domain/member/MemberService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { action, makeObservable, observableRef, runInAction } from 'mobx';

/** The settings that are fields of the member. */
export type SettingsFormValues = Pick<
  DbMember,
  | 'powerSmoothingPeriod'
  | 'isCadenceTriggeringPermitted'
  | 'isWorkoutTextHidden'
  | 'isWorkoutTextSoundMuted'
  | 'isSoundMuted'
  | 'intervalBeepVolume'
  | 'wheelCircumference'
>;

export class SettingsViewModel {
  /** What the rider has set and the member does not hold yet. A failed save leaves it here for the next one. */
  private unsaved: Partial<SettingsFormValues> = {};
  /** The language that the rider has chosen, while its texts are loading. */
  private nextLocale: Locale | null = null;

  constructor(
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly translation = inject(TranslationService),
    private readonly locales = inject(ILocaleServiceType),
    private readonly dayColors = inject(DaylampService),
    private readonly detection = inject(KestrelWorkflowOrchestrator),
  ) {
    makeObservable<this, 'nextLocale' | 'unsaved'>(this, {
      unsaved: observableRef,
      nextLocale: observableRef,
      edit: action,
    });
  }

  value<Field extends keyof SettingsFormValues>(field: Field): SettingsFormValues[Field] {
    const member: SettingsFormValues = this.members.loggedInMember;
    return this.unsaved[field] ?? member[field];
  }

  get locale(): Locale {
    return this.nextLocale ?? this.translation.selectedLanguage;
  }

  get hasInstructions(): boolean {
    return this.translation.hasInstructionsForCurrentLanguage;
  }

  /** Shows values without saving them, as while a slider is dragged. */
  edit(changes: Partial<SettingsFormValues>): void {
    this.unsaved = { ...this.unsaved, ...changes };
  }

  /** Writes only what the rider has changed, so that what a synchronisation brought meanwhile stays. */
  async save(changes: Partial<SettingsFormValues>): Promise<void> {
    this.edit(changes);
    const saving = this.unsaved;
    await this.updateMember(saving);
    if (this.unsaved === saving) runInAction(() => (this.unsaved = {}));
  }

  /** Resolves when the language that was chosen last is on screen. Without its texts, nothing changes. */
  async updateMemberLanguage(locale: Locale): Promise<void> {
    const { memberId } = this.members;
    runInAction(() => (this.nextLocale = locale));
    try {
      await loadLanguage(locale).catch((cause: unknown) => {
        throw new LoadFailed(`The texts could not be loaded: ${String(cause)}`, { cause });
      });
      // Meanwhile another rider may have signed in.
      const isWanted = this.nextLocale === locale && this.members.memberId === memberId;
      if (isWanted) await this.updateMember({ locale });
    } finally {
      if (this.nextLocale === locale) runInAction(() => (this.nextLocale = null));
    }
    await this.locales.ready;
  }

  /** The motivation survey only serves adaptation. It stays off when adaptation is switched on again. */
  async setAdaptWorkouts(isOn: boolean): Promise<void> {
    await Promise.all([
      !isOn && this.settings.addOrUpdate(MemberSettingKey.ShowMotivationSurvey, false),
      this.settings.addOrUpdate(MemberSettingKey.ShowAdaptPlan, isOn),
    ]);
  }

  async setDaylamp(isOn: boolean): Promise<void> {
    await this.settings.addOrUpdate(MemberSettingKey.isDlEnabled, isOn);
    if (isOn) this.dayColors.refreshInBackground();
    else this.dayColors.clearStatusMap();
  }

  /** The setting changes only after the web service has changed the plans. */
  async setAutoKestrel(isOn: boolean): Promise<void> {
    await (isOn ? this.detection.enableAutoKestrel() : this.detection.disableAutoKestrel());
    await this.settings.addOrUpdate(MemberSettingKey.AutoKestrelDetection, isOn);
  }

  /** Does not wait for the synchronisation, which may itself have to wait for a long download. */
  private updateMember(changes: Partial<DbMember>): Promise<void> {
    return this.members.updateWithCompositePromises(changes).save;
  }
}
