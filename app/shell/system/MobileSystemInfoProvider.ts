/*
 * Describes the build, the device and the current language to the rest of the application. Product
 * and device facts are read through getters, whereas the language and the workout in progress are
 * observable and kept up to date by subscriptions made in the constructor. `agentString` joins
 * several of these values once and then stays fixed.
 */
import { inject } from '@app/core/container/inject';
import { Locale } from '@app/core/enumerations';
import type { Message } from '@app/core/messages/Message';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { isDebugSymbol } from '@app/core/system/platformTokens';
import { type ProductInformation, productInformation } from '@app/core/system/ProductInformation';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { findMatchingLanguage } from '@app/core/translation/locales';
import { browserDeviceInfo } from '@platform/device-info/browserDeviceInfo';
import type { DeviceInfo, DeviceLocale } from '@platform/device-info/DeviceInfo';
import { action, makeObservable, observable } from 'mobx';

const IDIOMS: Readonly<Record<string, string>> = { Handset: 'Phone', Tablet: 'Tablet' };

export class MobileSystemInfoProvider extends SystemInfoProvider {
  readonly isDesktop = false;
  readonly isMobile = true;
  readonly framework = 'ReactNative';
  /**
   * Also the fallback: it remains in place when nothing in the device's list matches at
   * construction.
   */
  systemLocale = Locale.English;
  workoutInProgress: string | null = null;
  private cachedAgentString: string | null = null;

  constructor(
    readonly isDebug = inject(isDebugSymbol),
    messageBus = inject(MessageBus),
    private readonly product: ProductInformation = productInformation,
    private readonly device: DeviceInfo = browserDeviceInfo,
  ) {
    super();
    makeObservable(this, {
      systemLocale: observable,
      workoutInProgress: observable,
      setBestAvailableLanguage: action,
      workoutInProgressUpdated: action,
    });
    // Comes after `makeObservable`, so the method already runs as an action and its write is
    // observed. The listener below handles later changes alone, hence this first call.
    this.setBestAvailableLanguage();
    device.onLocalesChanged(() => this.setBestAvailableLanguage());
    // The same message reports loading and unloading, and a null name clears `workoutInProgress`.
    messageBus.subscribe(MessageTypes.RideIsLoaded, (message) => this.workoutInProgressUpdated(message));
  }

  get isRelease(): boolean {
    return !this.isDebug;
  }

  get isProduction(): boolean {
    // Ignores case, so 'production' and 'Production' both count.
    return this.appChannel.toLowerCase() === 'production';
  }

  get appChannel(): string {
    return this.product.channel;
  }

  get appVersion(): string {
    return this.product.version;
  }

  get displayableVersion(): string {
    return this.isProduction ? this.appVersion : `${this.appVersion}-${this.appChannel}`;
  }

  get gitCommitHash(): string {
    return this.product.gitCommitHash;
  }

  get googleMapsStaticKey(): string {
    return this.product.googleMapsStaticKey;
  }

  get raygunApiKey(): string {
    return this.product.raygunApiKey;
  }

  private get isAndroid(): boolean {
    return this.device.osName === 'android';
  }

  get osVersion(): string {
    // Android is identified by its API level, such as '34', and not by the release number '14'
    // that `os` adds to it.
    return this.isAndroid ? String(this.device.apiLevel) : this.device.systemVersion;
  }

  get os(): string {
    if (this.isDebug) return 'Debugger';
    const { systemVersion, apiLevel } = this.device;
    return this.isAndroid ? `Android ${systemVersion};${apiLevel}` : `iOS ${systemVersion}`;
  }

  get osName(): string {
    return this.device.osName;
  }

  get deviceName(): string {
    if (this.isDebug) return 'Debugger';
    return this.isAndroid ? `${this.device.manufacturer} ${this.device.model}` : this.device.name;
  }

  get deviceIdiom(): string {
    // Device types missing from `IDIOMS` fall through to 'unsupported'.
    return IDIOMS[this.device.deviceType] ?? 'unsupported';
  }

  get platform(): string {
    return `React Native ${this.product.frameworkVersion}; ${this.isAndroid ? 'Android' : 'iOS'}`;
  }

  get timezone(): string {
    return this.device.timeZone();
  }

  get agentString(): string {
    // Built on first read and then kept, so the locale in it is the one of that moment even if
    // `systemLocale` changes later. The order of the parts is fixed: version, system version,
    // device with locale, system name, build type.
    return (this.cachedAgentString ??= [
      this.displayableVersion,
      this.osVersion,
      `(${this.deviceName}; ${this.systemLocale})`,
      this.osName,
      this.isDebug ? 'Debug' : 'Release',
    ].join(' '));
  }

  /** The first language of the user's list that the application speaks; without one, the language stays. */
  setBestAvailableLanguage(): void {
    // The list is in the user's order of preference, so the search ends at the first match. For
    // 'sv-SE', 'de-DE' the first entry yields nothing and the second selects German.
    for (const preferred of this.device.locales()) {
      const locale = matchLocale(preferred);
      if (!locale) continue;
      this.systemLocale = locale;
      return;
    }
  }

  workoutInProgressUpdated({ workoutName }: Message<MessageTypes.RideIsLoaded>): void {
    this.workoutInProgress = workoutName;
  }
}

/**
 * Locales are matched by language code. Only Chinese, which has no plain language code here, is matched by its whole
 * tag.
 */
function matchLocale({ languageCode, languageTag }: DeviceLocale): Locale | undefined {
  // The code is tried first, so 'de-AT' becomes German. 'zh-CN' finds nothing by its code and is
  // then compared as a whole; 'zh-TW' equals no locale and gives undefined.
  return findMatchingLanguage([languageCode]) ?? Object.values(Locale).find((locale) => locale === languageTag);
}
