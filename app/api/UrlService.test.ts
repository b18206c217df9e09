/*
 * Compares whole addresses for links with and without tracking, with a query of their own, with a
 * campaign, and on both sites. They are built along with the table, before any test runs.
 */
import { parseDay } from '@app/core/dates/StoredDay';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { expect, it } from 'vitest';
import { BASE_SUPPORT_URL, BASE_URL } from './configuration';
import { MobileUrlService } from './MobileUrlService';

/**
 * The constructor reads nothing but osName, so this partial object is enough.
 */
const urls = (osName: string) => new MobileUrlService({ osName } as SystemInfoProvider);
/**
 * Expects content that is already encoded, so the expected text does not depend on the encoding it
 * checks.
 */
const utm = (content: string, medium = 'Android') =>
  `utm_source=Mobile%20App&utm_medium=${medium}&utm_content=${content}`;

it.each([
  [urls('android').legalUrl(), `${BASE_URL}/legal?${utm('Legal%20Terms%20%26%20Policies')}`],
  [
    urls('android').calendarAppWithDateUrl(7, parseDay('2025-03-03')),
    `${BASE_URL}/app/calendar/7?currentWeek=2025-03-03&${utm('Calendar')}`,
  ],
  [
    urls('android').antDeviceHelpUrl(),
    `${BASE_SUPPORT_URL}/hc/en-us/articles/ANT-Connectivity?${utm('Ant%2B%20Device%20Help')}`,
  ],
  [urls('android').privacyPolicyUrl({ addUtmParams: false }), `${BASE_URL}/privacy-policy`],
  [
    urls('ios').releaseNotes(),
    `${BASE_URL}/ios-release-notes?${utm('Release%20Notes%20iOS', 'iOS')}&utm_campaign=release-notes`,
  ],
  [urls('android').downloadUrl('a&b'), `${BASE_URL}/downloadfit?guid=a%26b&${utm('FIT%20Download')}`],
  [
    urls('?').educationalContent.deviceIssue.url,
    `${BASE_SUPPORT_URL}/?${utm('Support', 'Unknown')}&utm_campaign=survey-education`,
  ],
])('%s', (url, expected) => expect(url).toBe(expected));
