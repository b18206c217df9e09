import moment from 'moment-timezone/moment-timezone-utils';
import { readFile } from 'node:fs/promises';
import type { Plugin } from 'vite';

const DATA = /moment-timezone\/data\/packed\/latest\.json$/;
/** The years for which time zone rules are kept. Afterwards, each zone keeps the last offset that it has in them. */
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
        const { version, zones: packed, links, countries } = JSON.parse(await readFile(id, 'utf8'));
        const zones: moment.UnpackedZone[] = packed.map(moment.tz.unpack);
        // Zones that differ only in dropped years become links of each other. The library follows no link to a link, so
        // the names that are links already become zones first.
        for (const link of links) {
          const [target, name] = link.split('|');
          zones.push({ ...zones.find((zone) => zone.name === target)!, name });
        }
        const recent = moment.tz.filterLinkPack({ version, zones, links: [] }, FIRST_YEAR, LAST_YEAR);
        return JSON.stringify({ ...recent, countries });
      },
    },
  };
}
