import moment from 'moment-timezone/moment-timezone-utils';
import { readFile } from 'node:fs/promises';
import type { Plugin } from 'vite';

const DATA = /moment-timezone\/data\/packed\/latest\.json$/;
/** Rides and plans lie in between. The rules of the last year hold ever after. */
const FIRST_YEAR = 2000;
const LAST_YEAR = 2037;

/** Leaves out what clocks did in earlier times: most of the time zone data, which is loaded before the first screen. */
export function recentTimeZones(): Plugin {
  return {
    name: 'velantor:recent-time-zones',
    apply: 'build',
    enforce: 'pre',
    load: {
      filter: { id: DATA },
      async handler(id) {
        const { version, zones, links, countries } = JSON.parse(await readFile(id, 'utf8'));
        const recent = moment.tz.filterLinkPack(
          { version, zones: zones.map(moment.tz.unpack), links },
          FIRST_YEAR,
          LAST_YEAR,
        );
        return JSON.stringify({ ...recent, countries });
      },
    },
  };
}
