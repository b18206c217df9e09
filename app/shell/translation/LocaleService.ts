/*
 * Loads a language through `showLanguage` and tells the rest of the application once it is active.
 * The constructor loads the first language without a message; `onLocaleChange` loads a later one
 * and publishes `LocaleChanged`. `updateMomentLocale` is a separate step for callers that format
 * with moment.
 */
import { inject } from '@app/core/container/inject';
import type { DateTime } from '@app/core/dates/DateTime';
import type { Locale } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ISignedInMemberType } from '@app/core/session/ISignedInMember';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { activeLanguage, showLanguage } from '@app/core/translation/activeLanguage';
import type { ILocaleService } from '@app/core/translation/ILocaleService';
import { MomentLocale } from '@app/core/translation/locales';
import moment from 'moment';

/** Puts a language on screen: texts, numbers and dates together. Starts with the member's, else the device's. */
export class LocaleService implements ILocaleService {
  /**
   * Belongs to the latest request, since each change replaces it. It also resolves after a failed
   * load, because `show` catches the error, so being ready does not prove that the requested
   * language is active.
   */
  ready: Promise<void>;

  constructor(
    member = inject(ISignedInMemberType),
    systemInfo: Pick<SystemInfoProvider, 'systemLocale'> = inject(SystemInfoProvider),
    private readonly messageBus = inject(MessageBus),
    private readonly logger: Pick<TaggedLogger, 'log'> = inject(TaggedLogger, 'LocaleService'),
  ) {
    this.ready = this.show(member.current?.locale ?? systemInfo.systemLocale);
  }

  get currentLocale(): Locale {
    return activeLanguage().locale;
  }

  onLocaleChange(locale: Locale): Promise<void> {
    this.ready = this.show(locale).then(() => {
      // `show` resolves even if loading failed, and another request may have overtaken this one.
      // Comparing with the active locale keeps a language that is not on screen from being
      // announced.
      if (this.currentLocale === locale) void this.messageBus.publish({ type: MessageTypes.LocaleChanged, locale });
    });
    return this.ready;
  }

  updateMomentLocale(date?: DateTime): void {
    const name = MomentLocale[this.currentLocale];
    // With a date, that object alone changes; without one, moment's global locale does, which
    // applies to moments created afterwards.
    if (date) date.locale(name);
    else moment.locale(name);
  }

  /** A language that cannot be loaded leaves the current one in place. */
  private async show(locale: Locale): Promise<void> {
    try {
      await showLanguage(locale);
    } catch (failure) {
      this.logger.log(`The texts for ${locale} could not be loaded:`, failure);
    }
  }
}
