/*
 * Turns event values into short texts for display, and gives an empty text where there is nothing
 * to name, so callers need no null check.
 */
import { ActivityType, type CustomPlanDiscipline, RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { findDiscipline } from './disciplines';

export function getDisciplineText(discipline: CustomPlanDiscipline | null | undefined): string {
  return findDiscipline(discipline)?.text() ?? '';
}

/** The letter is the same in every language. */
export function getRaceText(priority: RacePriority): string {
  // Reads the enum's reverse mapping from number to name: RacePriority.A gives "A".
  return priority === RacePriority.None ? '' : RacePriority[priority];
}

/** Names a leg of a triathlon. */
export function getStageText(type: ActivityType): string {
  if (type === ActivityType.Swimming) return tStr('Swim');
  if (type === ActivityType.Cycling) return tStr('Bike');
  return type === ActivityType.Running ? tStr('Run') : '';
}
