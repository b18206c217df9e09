/*
 * Bundles moment-timezone through the plugin in memory, imports the output from a data URL, and
 * compares its UTC offsets with those of the full library, zone by zone.
 */
import moment from 'moment-timezone';
import { build, type Rolldown } from 'vite';
import { expect, it } from 'vitest';
import { recentTimeZones } from './recentTimeZones.ts';

it('builds in every time zone that a rider can choose, with its offsets from 2000 to 2037', async () => {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    plugins: [recentTimeZones()],
    build: { write: false, lib: { entry: 'node_modules/moment-timezone/index.js', formats: ['es'] } },
  })) as [Rolldown.RolldownOutput];
  const { default: built } = await import(`data:text/javascript,${encodeURIComponent(output[0].code)}`);
  // Date.UTC carries months past 11 into later years, so index 455 is 15 December 2037.
  const months = Array.from({ length: 38 * 12 }, (_, month) => Date.UTC(2000, month, 15));
  const offsetsOf = ({ tz }: typeof moment, name: string) => months.map((time) => tz.zone(name)?.utcOffset(time));

  const names = new Set([...Intl.supportedValuesOf('timeZone'), ...moment.tz.names()]);
  // A zone missing from the build is wrong at once; joined into strings, the offsets compare by
  // content.
  const wrong = [...names].filter(
    (name) => !built.tz.zone(name) || String(offsetsOf(built, name)) !== String(offsetsOf(moment, name)),
  );
  expect(wrong).toEqual([]);
});
