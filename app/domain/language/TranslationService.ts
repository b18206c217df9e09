import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { setDisplayTimeZone } from '@app/core/dates/displayTimeZone';
import type { Locale } from '@app/core/enumerations';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { languagesWithTranslatedWorkoutInstructions } from '@app/core/translation/locales';
import { ILocaleServiceType } from '@app/core/translation/LocaleService';
import { autorun, compareStructural, makeAutoObservable, reaction } from 'mobx';
import { MemberService } from '../member/MemberService';

interface LanguageSettings {
  readonly locale: Locale | null;
  readonly isWorkoutTextHidden: boolean;
}

/** What the choice of the language needs of the member service. */
export interface LanguageMember {
  readonly current: (LanguageSettings & { readonly id: number; readonly tzdbIdentifier: string | null }) | null;
  update(changes: Partial<LanguageSettings>): unknown;
}

interface MemberLanguage {
  readonly memberId: number | undefined;
  readonly locale: Locale | null | undefined;
}

/** Decides the display language: the member's own, else the device's. Lives as long as the application. */
export class TranslationService {
  static readonly singleton = true;

  /** The language that the rider has chosen. Observable. */
  selectedLanguage: Locale;

  constructor(
    private readonly member: LanguageMember = inject(MemberService),
    private readonly localeService = inject(ILocaleServiceType),
    private readonly messageBus = inject(MessageBus),
    private readonly systemInfo: Pick<SystemInfoProvider, 'systemLocale' | 'timezone'> = inject(SystemInfoProvider),
    private readonly online: Pick<OnlineService, 'isOnline'> = inject(OnlineService),
  ) {
    this.selectedLanguage = member.current?.locale ?? systemInfo.systemLocale;
    makeAutoObservable(this, {}, { deep: false });
    this.show(this.selectedLanguage);
    this.followMember();
    this.followDevice();
    this.followConnection();
  }

  setSelectedLanguage(locale: Locale): void {
    this.selectedLanguage = locale;
  }

  /** Whether the instructions inside of workouts exist in the selected language. */
  get hasInstructionsForCurrentLanguage(): boolean {
    return languagesWithTranslatedWorkoutInstructions.includes(this.selectedLanguage);
  }

  private show(locale: Locale): void {
    this.setSelectedLanguage(locale);
    void this.localeService.onLocaleChange(locale);
  }

  private followMember(): void {
    reaction(
      (): MemberLanguage => ({ memberId: this.member.current?.id, locale: this.member.current?.locale }),
      (now, before) => this.memberLanguageChanged(now, before),
      { equals: compareStructural, name: 'TranslationService member language' },
    );
    autorun(() => setDisplayTimeZone(this.member.current?.tzdbIdentifier || this.systemInfo.timezone));
  }

  private memberLanguageChanged({ memberId, locale }: MemberLanguage, before: MemberLanguage): void {
    if (memberId === undefined) return;
    // A new rider has no language yet, and must not get that of whoever was signed in before.
    const language = locale ?? this.systemInfo.systemLocale;
    if (language !== this.selectedLanguage) {
      this.show(language);
      void this.messageBus.publish(trackedAction('LanguageChanged', language));
    }
    // A member who has just been loaded keeps the texts as they were left.
    const hasSwitched = memberId === before.memberId;
    if (hasSwitched && !this.hasInstructionsForCurrentLanguage && !this.member.current?.isWorkoutTextHidden) {
      void this.member.update({ isWorkoutTextHidden: true });
    }
  }

  /** Follows the device's language from its next change on: at the start, the member may have chosen another one. */
  private followDevice(): void {
    reaction(
      () => this.systemInfo.systemLocale,
      (locale) => {
        if (this.member.current) void this.member.update({ locale });
        else this.show(locale);
      },
      { name: 'TranslationService device language' },
    );
  }

  /** Texts that could not be loaded are tried again with each new connection. */
  private followConnection(): void {
    reaction(
      () => this.online.isOnline,
      (isOnline) => isOnline && void this.localeService.ready.then(() => this.showMissing()),
      { name: 'TranslationService connection' },
    );
  }

  private showMissing(): void {
    if (this.localeService.currentLocale !== this.selectedLanguage) this.show(this.selectedLanguage);
  }
}
