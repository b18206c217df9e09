/*
 * Keeps the selected language in step with two sources, the member and the device. The constructor
 * shows the initial choice, then sets up reactions that respond to later changes. A device change
 * with a member present is written to the member first and comes back through the member's
 * reaction, so both paths end in `show`. The display time zone follows the same preference for the
 * member's own value.
 */
import { inject } from '@app/core/container/inject';
import type { Locale } from '@app/core/enumerations';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { setDisplayTimeZone } from '@app/core/translation/displayTimeZone';
import { ILocaleServiceType } from '@app/core/translation/ILocaleService';
import type { ITranslationService } from '@app/core/translation/ITranslationService';
import { languagesWithTranslatedWorkoutInstructions } from '@app/core/translation/locales';
import { autorun, compareStructural, makeAutoObservable, reaction } from 'mobx';
import { ILanguageMemberType } from './ILanguageMember';

/**
 * Both values are undefined while there is no member; a null locale belongs to a member without a
 * language of their own.
 */
interface MemberLanguage {
  readonly memberId: number | undefined;
  readonly locale: Locale | null | undefined;
}

/** Decides the display language: the member's own, else the device's. Lives as long as the application. */
export class TranslationService implements ITranslationService {
  selectedLanguage: Locale;

  constructor(
    private readonly member = inject(ILanguageMemberType),
    private readonly localeService = inject(ILocaleServiceType),
    private readonly messageBus = inject(MessageBus),
    private readonly systemInfo: Pick<SystemInfoProvider, 'systemLocale' | 'timezone'> = inject(SystemInfoProvider),
  ) {
    this.selectedLanguage = member.current?.locale ?? systemInfo.systemLocale;
    // The injected services are excluded, so MobX does not wrap them. This has to precede `show`,
    // which changes `selectedLanguage` and needs `setSelectedLanguage` to be an action by then.
    makeAutoObservable<this, 'member' | 'localeService' | 'messageBus' | 'systemInfo'>(this, {
      member: false,
      localeService: false,
      messageBus: false,
      systemInfo: false,
    });
    // A reaction does not run its effect for the initial value, so the first language must be
    // shown explicitly.
    this.show(this.selectedLanguage);
    this.followMember();
    this.followDevice();
  }

  setSelectedLanguage(locale: Locale): void {
    this.selectedLanguage = locale;
  }

  get hasInstructionsForCurrentLanguage(): boolean {
    return languagesWithTranslatedWorkoutInstructions.includes(this.selectedLanguage);
  }

  private show(locale: Locale): void {
    // The selection changes at once, while the texts follow when they have loaded.
    this.setSelectedLanguage(locale);
    void this.localeService.onLocaleChange(locale);
  }

  private followMember(): void {
    // The data function returns a new object on each run, so identity would always report a
    // change. The structural comparison lets the effect run when the id or the locale really
    // differs.
    reaction(
      (): MemberLanguage => ({ memberId: this.member.current?.id, locale: this.member.current?.locale }),
      (now, before) => this.memberLanguageChanged(now, before),
      { equals: compareStructural, name: 'TranslationService member language' },
    );
    // Runs immediately and again on changes; a member without a time zone gets the device's.
    autorun(() => setDisplayTimeZone(this.member.current?.tzdbIdentifier || this.systemInfo.timezone));
  }

  private memberLanguageChanged({ memberId, locale }: MemberLanguage, before: MemberLanguage): void {
    // After signing out, or for a member without a choice, the language on screen stays.
    if (!locale) return;
    if (locale !== this.selectedLanguage) {
      this.show(locale);
      void this.messageBus.publish(trackedAction('LanguageChanged', locale));
    }
    // A member who has just been loaded keeps the texts as they were left.
    const hasSwitched = memberId === before.memberId;
    // Evaluated after `show`, so the instructions are judged for the new language. If member 7
    // goes from English to a language without them, the ids match and the workout texts are
    // hidden; going from nobody to member 7 leaves the setting alone. Nothing here turns the texts
    // back on.
    if (hasSwitched && !this.hasInstructionsForCurrentLanguage && !this.member.current?.isWorkoutTextHidden) {
      void this.member.update({ isWorkoutTextHidden: true });
    }
  }

  /** Not told of the device's language at the start: a member may have chosen another one. */
  private followDevice(): void {
    reaction(
      () => this.systemInfo.systemLocale,
      (locale) => {
        // The member's new locale triggers `memberLanguageChanged`, which shows it and publishes
        // the tracking message. Without a member there is nothing to store, so the language is
        // shown directly and not tracked.
        if (this.member.current) void this.member.update({ locale });
        else this.show(locale);
      },
      { name: 'TranslationService device language' },
    );
  }
}
