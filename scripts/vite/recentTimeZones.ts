import moment from 'moment-timezone/moment-timezone-utils';
import { readFile } from 'node:fs/promises';
import type { Plugin } from 'vite';

const DATA = /moment-timezone\/data\/packed\/latest\.json$/;
/** The years for which time zone rules are kept. Later dates use the rules of the last year. */
const FIRST_YEAR = 2000;
const LAST_YEAR = 2037;

/** Drops historical time zone rules. They are most of the zone data, which loads before the first screen. */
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
