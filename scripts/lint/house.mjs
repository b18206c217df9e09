/*
 * Gathers the rules into one lint plugin, whose name prefixes them in findings, as in
 * `house(today)`.
 */
import { clock } from './clock.mjs';
import { floors } from './floors.mjs';
import { latestOnly } from './latestOnly.mjs';
import { today } from './today.mjs';

export default { meta: { name: 'house' }, rules: { clock, floors, 'latest-only': latestOnly, today } };
