import { floors } from './floors.mjs';
import { latestOnly } from './latestOnly.mjs';

export default { meta: { name: 'house' }, rules: { floors, 'latest-only': latestOnly } };
