import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { languagesWithTranslatedWorkoutInstructions } from '@app/core/translation/locales';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { makeAutoObservable, runInAction } from 'mobx';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import { MemberSettingKey } from '../settings/MemberSettingKey';

export type OnboardingStatus = 'web-account-onboarding' | 'sync-onboarding' | 'complete';

/** Whether the signed-in member has yet to go through the onboarding. Observable. */
export class OnboardingService {
  static readonly singleton = true;

  /** Null until it is first computed. */
  onboardingStatus: OnboardingStatus | null = null;

  constructor(
    private readonly globalSettings = inject(GlobalSettingRepository),
    private readonly members = inject(MemberService),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  async calculateOnboardingStatus(): Promise<void> {
    const status = await this.getOnboardingStatus();
    runInAction(() => (this.onboardingStatus = status));
  }

  async getOnboardingStatus(): Promise<OnboardingStatus> {
    await this.members.whenCurrent();
    const { current, roles } = this.members;
    if (!current) return 'complete';
    if (roles.has(Roles.InAppOnboardingFlow) && !current.isOnboardingComplete) return 'web-account-onboarding';
    return current.lastAppContact && (await this.getWasShown()) ? 'complete' : 'sync-onboarding';
  }

  /** From then on, `getOnboardingStatus` no longer asks for the onboarding on this device. */
  async completeOnboarding(): Promise<void> {
    await this.setWasShown();
    const { current } = this.members;
    const lastAppContact = utcNow();
    if (!current || current.lastAppContact) {
      // The member has used the application on another device, so their choices stay as they are.
      await this.members.updateWithCompositePromises({ lastAppContact }).save;
      return;
    }
    await this.members.memberSettingService.addOrUpdate(MemberSettingKey.CalendarShowIntro, true);
    const hasInstructions = languagesWithTranslatedWorkoutInstructions.includes(activeLanguage().locale);
    await this.members.updateWithCompositePromises({ lastAppContact, isWorkoutTextHidden: !hasInstructions }).save;
  }

  async getWasShown(): Promise<boolean> {
    const { current } = this.members;
    if (!current) return false;
    return (await this.globalSettings.getKey(current.id, GlobalSettingKeys.PreviouslyShownOnboarding)) !== null;
  }

  async setWasShown(): Promise<void> {
    const { current } = this.members;
    if (current) await this.globalSettings.setKey(current.id, GlobalSettingKeys.PreviouslyShownOnboarding);
  }
}
