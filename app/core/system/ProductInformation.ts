import { dependencies, version } from '../../../package.json';

/** Describes this build. */
export interface ProductInformation {
  /** "Production", "Development", or the name of a channel between them. */
  readonly channel: string;
  /** Four numbers, separated by dots. */
  readonly version: string;
  readonly gitCommitHash: string;
  readonly googleMapsStaticKey: string;
  readonly raygunApiKey: string;
  readonly universalAnalyticsKey: string;
  readonly frameworkVersion: string;
}

const settings = import.meta.env as Readonly<Record<string, string | undefined>>;

/** The keys come from the environment of the build, and are in no source file. */
export const productInformation: ProductInformation = {
  channel: settings.VITE_CHANNEL || 'Production',
  version: settings.VITE_APP_VERSION || `${version}.0`,
  gitCommitHash: settings.VITE_GIT_COMMIT_HASH || 'unknown',
  googleMapsStaticKey: settings.VITE_GOOGLE_MAPS_STATIC_KEY ?? '',
  raygunApiKey: settings.VITE_RAYGUN_API_KEY ?? '',
  universalAnalyticsKey: settings.VITE_UNIVERSAL_ANALYTICS_KEY ?? '',
  frameworkVersion: dependencies['react-native-web'],
};
