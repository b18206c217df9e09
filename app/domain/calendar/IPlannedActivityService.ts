import { Token } from '@app/core/container/Token';
import type { PlannedActivityService } from './PlannedActivityService';

/** Planned activities and rides refer to each other. The token has its own file so that their modules form no cycle. */
export const IPlannedActivityServiceType = Token.for<PlannedActivityService>('PlannedActivityService');
