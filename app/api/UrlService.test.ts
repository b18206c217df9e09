import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { expect, it } from 'vitest';
import { BASE_SUPPORT_URL, BASE_URL } from './configuration';
import { MobileUrlService } from './MobileUrlService';

const urls = (osName: string) => new MobileUrlService({ osName } as SystemInfoProvider);
const utm = (content: string, medium = 'Android') =>
  `utm_source=Mobile%20App&utm_medium=${medium}&utm_content=${content}`;

it.each([
  [urls('android').blogUrl(), `${BASE_URL}/blog/?${utm('Blog')}`],
  [
    urls('android').antDeviceHelpUrl(),
    `${BASE_SUPPORT_URL}/hc/en-us/articles/ANT-Connectivity?${utm('Ant%2B%20Device%20Help')}`,
  ],
  [urls('android').privacyPolicyUrl({ addUtmParams: false }), `${BASE_URL}/privacy-policy`],
  [urls('ios').podcastUrl(), `${BASE_URL}/podcast?${utm('Podcast', 'iOS')}`],
  [urls('android').workoutRecordUrl('a&b'), `${BASE_URL}/share?id=a%26b&${utm('Career%20Ride')}`],
  [
    urls('?').educationalContent.deviceIssue.url,
    `${BASE_SUPPORT_URL}/?${utm('Support', 'Unknown')}&utm_campaign=survey-education`,
  ],
])('%s', (url, expected) => expect(url).toBe(expected));
