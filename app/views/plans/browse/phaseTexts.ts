/*
 * Supplies the order, titles and descriptions of the phases. The texts are looked up inside the
 * functions, at each call, so a redraw after a change of language gets the new ones.
 */
import { tStr } from '@app/core/translation/tStr';
import type { CategoryType } from '@app/navigation/routes';

/**
 * The boxes appear in this order. A phase added here needs a title in both sets and a text.
 */
export const PHASES: readonly CategoryType[] = ['base', 'build', 'specialty'];

export function phaseTitle(phase: CategoryType, isMasters: boolean): string {
  // For example, "build" with isMasters gives "Masters Build Phase".
  const titles = isMasters
    ? {
        base: tStr('Masters Base Phase'),
        build: tStr('Masters Build Phase'),
        specialty: tStr('Masters Specialty Phase'),
      }
    : { base: tStr('Base Phase'), build: tStr('Build Phase'), specialty: tStr('Specialty Phase') };
  return titles[phase];
}

export function phaseText(phase: CategoryType): string {
  return {
    base: tStr(
      'Serious fitness begins here. Build strength and endurance and learn primary cycling skills that lay the foundation for season-long success.',
    ),
    build: tStr(
      'Raise your FTP and improve your performance. A gradually-increasing training load builds fitness and prepares you to reach your upcoming goals.',
    ),
    specialty: tStr(
      'Find peak fitness. Fine-tuned, discipline-specific training gives you the skills and abilities you need to crush your target events.',
    ),
  }[phase];
}
