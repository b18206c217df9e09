/*
 * Pairs each kind of annotation with a label, then crosses part of that list with a palette of
 * eight colours to make the rows that devices choose from. Colour ids are worked out from
 * positions, not stored, so reordering the types or changing the palette's length renumbers them.
 */
import { AnnotationTypes } from '@app/core/enumerations';

export const annotationTypes = [
  { id: AnnotationTypes.Note, name: 'Note' },
  { id: AnnotationTypes.Sickness, name: 'Illness' },
  { id: AnnotationTypes.Injury, name: 'Injury' },
  { id: AnnotationTypes.TimeOff, name: 'Time Off' },
  { id: AnnotationTypes.StageRace, name: 'Stage Race' },
  { id: AnnotationTypes.CustomPlanStart, name: 'Custom Plan Start' },
  { id: AnnotationTypes.CustomPlanWeek, name: 'Custom Plan Week' },
  { id: AnnotationTypes.CustomPlanBlock, name: 'Custom Plan Block' },
  { id: AnnotationTypes.PlanStart, name: 'Plan Start' },
  { id: AnnotationTypes.PlanWeek, name: 'Plan Week' },
];

/** `darkHex` is for dark surfaces, `lightHex` for light ones. */
export const PALETTE = [
  { display: 'Blue', darkHex: '#5AA9F5', lightHex: '#1565C0' },
  { display: 'Green', darkHex: '#56C987', lightHex: '#1B7A43' },
  { display: 'Red', darkHex: '#F47C74', lightHex: '#C0332A' },
  { display: 'Yellow', darkHex: '#EBCB55', lightHex: '#856A00' },
  { display: 'Purple', darkHex: '#B995F2', lightHex: '#6F3FC4' },
  { display: 'Orange', darkHex: '#F5A15A', lightHex: '#AD5200' },
  { display: 'Teal', darkHex: '#4FCBCB', lightHex: '#087777' },
  { display: 'Grey', darkHex: '#A4AFBE', lightHex: '#566170' },
];

/**
 * The index in this filtered list sets each type's block of eight ids. Index 1 gets ids 9 to 16:
 * id 9 takes palette entry (1 + 0) % 8, Green, and id 16 wraps round to entry 0, Blue.
 */
const COLOURED_TYPES = annotationTypes.filter(({ id }) => id <= AnnotationTypes.StageRace);

/** Devices take the ids 1, 9, 17, 25 and 33 as the types' defaults, so each type begins the palette at another colour. */
export const annotationColors = COLOURED_TYPES.flatMap(({ id: annotationTypeId }, type) =>
  PALETTE.map((_, position) => ({
    id: type * PALETTE.length + position + 1,
    annotationTypeId,
    ...PALETTE[(type + position) % PALETTE.length]!,
  })),
);
