/// <reference lib="esnext.temporal" />
import { readDimensions } from '@platform/device/dimensions';
import { isTablet } from '@platform/device/startFlags';
import type { DeviceInfo, DeviceLocale } from './DeviceInfo';

/**
 * A page learns neither the maker of its device, nor its name, nor its API level. Those are fixed values, those of the
 * Android release whose behaviour the application follows.
 */
export const browserDeviceInfo: DeviceInfo = {
  osName: 'android',
  manufacturer: 'Web',
  model: 'Browser',
  name: 'Web Browser',
  systemVersion: '14',
  apiLevel: 34,
  deviceType: isTablet ? 'Tablet' : 'Handset',

  locales: () => navigator.languages.map(toDeviceLocale),

  onLocalesChanged(listener) {
    window.addEventListener('languagechange', listener);
    return () => window.removeEventListener('languagechange', listener);
  },

  // Creating a page's first `Intl` formatter is slow and would delay the launch, so newer browsers are asked directly.
  timeZone: () =>
    (globalThis as Partial<typeof globalThis>).Temporal?.Now.timeZoneId() ??
    Intl.DateTimeFormat().resolvedOptions().timeZone,

  screenSize: () => readDimensions().screen,
};

function toDeviceLocale(languageTag: string): DeviceLocale {
  return { languageTag, languageCode: languageTag.split('-')[0]!.toLowerCase() };
}
