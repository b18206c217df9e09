import { floors } from './floors.mjs';
import { latestOnly } from './latestOnly.mjs';
import { today } from './today.mjs';

export default { meta: { name: 'house' }, rules: { floors, 'latest-only': latestOnly, today } };
