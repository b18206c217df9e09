import moment from 'moment';
import { inject } from '../container/inject';
import { Token } from '../container/Token';
import type { DateTime } from '../dates/DateTime';
import type { Locale } from '../enumerations';
import { TaggedLogger } from '../logging/TaggedLogger';
import { MessageBus } from '../messages/MessageBus';
import { MessageTypes } from '../messages/MessageTypes';
import { ISignedInMemberType } from '../session/ISignedInMember';
import { SystemInfoProvider } from '../system/SystemInfoProvider';
import { activeLanguage, showLanguage } from './activeLanguage';
import { MomentLocale } from './locales';

export const ILocaleServiceType = Token.for<LocaleService>('ILocaleService');

/** Puts a language on screen: texts, numbers and dates together. Starts with the member's, else the device's. */
export class LocaleService {
  /** Resolves when the language asked for last is on screen. Never rejects. */
  ready: Promise<void>;

  constructor(
    member = inject(ISignedInMemberType),
    systemInfo: Pick<SystemInfoProvider, 'systemLocale'> = inject(SystemInfoProvider),
    private readonly messageBus = inject(MessageBus),
    private readonly logger: Pick<TaggedLogger, 'log'> = inject(TaggedLogger, 'LocaleService'),
  ) {
    this.ready = this.show(member.current?.locale ?? systemInfo.systemLocale);
  }

  /** The language on screen. Observable. */
  get currentLocale(): Locale {
    return activeLanguage().locale;
  }

  onLocaleChange(locale: Locale): Promise<void> {
    this.ready = this.show(locale).then(() => {
      if (this.currentLocale === locale) void this.messageBus.publish({ type: MessageTypes.LocaleChanged, locale });
    });
    return this.ready;
  }

  /** Sets the language on screen for the date, or for all new dates if none is given. */
  updateMomentLocale(date?: DateTime): void {
    const name = MomentLocale[this.currentLocale];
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
