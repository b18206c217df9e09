const settings = import.meta.env as Readonly<Record<string, string | undefined>>;

/** Each address can be set for a build, as in VITE_BETA01_ENDPOINT. */
function endpoint(name: string, address: string): string {
  return settings[`VITE_${name}_ENDPOINT`] || address;
}

/** The local web service answers on the application's own address. */
export const PROD_ENDPOINT = endpoint('PROD', '/api');
export const PROD_CORE_ENDPOINT = endpoint('PROD_CORE', 'https://core.api.velantor.example');
export const BETA01_ENDPOINT = endpoint('BETA01', 'https://beta01.api.velantor.example');
export const BETA02_ENDPOINT = endpoint('BETA02', 'https://beta02.api.velantor.example');
export const BETA03_ENDPOINT = endpoint('BETA03', 'https://beta03.api.velantor.example');
export const BETA04_ENDPOINT = endpoint('BETA04', 'https://beta04.api.velantor.example');
export const BETA05_ENDPOINT = endpoint('BETA05', 'https://beta05.api.velantor.example');
export const DEV01_ENDPOINT = endpoint('DEV01', 'https://dev01.api.velantor.example');
export const DEV02_ENDPOINT = endpoint('DEV02', 'https://dev02.api.velantor.example');
export const DEV03_ENDPOINT = endpoint('DEV03', 'https://dev03.api.velantor.example');
export const DEV04_ENDPOINT = endpoint('DEV04', 'https://dev04.api.velantor.example');
export const DEV05_ENDPOINT = endpoint('DEV05', 'https://dev05.api.velantor.example');
export const DEV06_ENDPOINT = endpoint('DEV06', 'https://dev06.api.velantor.example');
export const LOCAL_ENDPOINT = endpoint('LOCAL', 'https://localhost:3000');

/** Their rows belong to one environment and are fetched again from another. */
export const tablesToRefreshOnEndpointChange = ['SurveyOption', 'PlanCategory', 'Plan'] as const;

export const BASE_URL = settings.VITE_BASE_URL || 'https://www.velantor.example';
/** How a screen reader names the website. */
export const WEBSITE_NAME = BASE_URL.replace(/^https?:\/\/(www\.)?/, '');
export const PODCAST_NAME = settings.VITE_PODCAST_NAME || 'The Velantor Podcast';
export const BASE_SUPPORT_URL = settings.VITE_BASE_SUPPORT_URL || 'https://support.velantor.example';
export const SUPPORT_EMAIL = settings.VITE_SUPPORT_EMAIL || 'support@velantor.example';
/** The whole address of a static map service, without a query. Where none is set, the application draws tracks itself. */
export const STATIC_MAP_URL = settings.VITE_STATIC_MAP_URL || '';
export const FORUM_URL = settings.VITE_FORUM_URL || 'https://forum.velantor.example';
export const GARMIN_CONNECT_URL = settings.VITE_GARMIN_CONNECT_URL || 'https://connect.garmin.com';
export const TRAINING_PEAKS_URL = settings.VITE_TRAINING_PEAKS_URL || 'https://www.trainingpeaks.com';
