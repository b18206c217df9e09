/*
 * Fills in what UrlService leaves abstract, choosing the tracking medium once, at construction,
 * from the name of the operating system; a name outside the table, such as '?', gives 'Unknown'.
 */
import { inject } from '@app/core/container/inject';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { UrlService } from './UrlService';

const UTM_MEDIUMS: Readonly<Record<string, string>> = {
  ios: 'iOS',
  android: 'Android',
  windows: 'Windows',
  macos: 'Mac',
  web: 'Web',
};

export class MobileUrlService extends UrlService {
  override readonly isMobile = true;
  override readonly utmMedium: string;

  constructor(systemInfo = inject(SystemInfoProvider)) {
    super();
    this.utmMedium = UTM_MEDIUMS[systemInfo.osName] ?? 'Unknown';
  }
}
