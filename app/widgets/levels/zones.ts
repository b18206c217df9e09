import { colors } from '@app/components/theme/colors';
import { ProgressionId } from '@app/core/enumerations';
import { roundRungmark } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';

/** The colours run from cool to hot with the effort. Each is legible as text on the dark surfaces. */
const ZONES: Partial<Record<ProgressionId, { readonly name: () => string; readonly color: string }>> = {
  [ProgressionId.Endurance]: { name: () => tStr('Endurance'), color: '#6cb2f7' },
  [ProgressionId.Tempo]: { name: () => tStr('Tempo'), color: '#3fd0c4' },
  [ProgressionId.SweetSpot]: { name: () => tStr('Sweet Spot'), color: '#86d963' },
  [ProgressionId.Threshold]: { name: () => tStr('Threshold'), color: '#f3c73e' },
  [ProgressionId.VO2Max]: { name: () => tStr('VO2 Max'), color: '#fd9146' },
  [ProgressionId.Anaerobic]: { name: () => tStr('Anaerobic'), color: '#ff6678' },
  [ProgressionId.Sprint]: { name: () => tStr('Sprint'), color: '#c892f7' },
};

export function getProgressionNameFromId(zone: ProgressionId | null | undefined): string | undefined {
  return ZONES[zone ?? ProgressionId.Missing]?.name();
}

export function getProgressionColor(zone: ProgressionId | null | undefined): string {
  return ZONES[zone ?? ProgressionId.Missing]?.color ?? colors.grey7;
}

/** Writes a level with one decimal, as the member's language does. */
export function formatRungmark(level: number): string {
  return writeNumber(roundRungmark(level), 1);
}
