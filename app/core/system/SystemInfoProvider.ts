import type { Locale } from '../enumerations';

/** Describes the build and the device that it runs on. The class is also its own container identifier. */
export abstract class SystemInfoProvider {
  abstract readonly isDebug: boolean;
  abstract readonly isRelease: boolean;
  abstract readonly isProduction: boolean;
  abstract readonly isDesktop: boolean;
  abstract readonly isMobile: boolean;

  abstract readonly appChannel: string;
  abstract readonly appVersion: string;
  abstract readonly displayableVersion: string;
  abstract readonly gitCommitHash: string;
  abstract readonly googleMapsStaticKey: string;
  abstract readonly raygunApiKey: string;

  abstract readonly osVersion: string;
  abstract readonly os: string;
  abstract readonly osName: string;
  abstract readonly deviceName: string;
  abstract readonly deviceIdiom: string;
  abstract readonly platform: string;
  abstract readonly framework: string;
  abstract readonly timezone: string;

  /** The user agent of every request to the web service. It does not change after its first use. */
  abstract readonly agentString: string;

  /** The best supported language of the device. Observable. */
  abstract readonly systemLocale: Locale;
  /** The name of the workout that is loaded in the player, or null. Observable. */
  abstract readonly workoutInProgress: string | null;
}
