/**
 * Builds the fixed list of symptoms from a compact table and writes single options as text. The
 * table names a category, a subcategory and its descriptions; flattening it gives one option per
 * description, numbered by position. The numbers are stored nowhere else here, so the table's
 * order decides them.
 */
export interface SymptomOption {
  readonly Id: number;
  readonly Category: string;
  readonly Subcategory: string;
  readonly Description: string;
  readonly Flow: number;
}

const OFF_THE_BIKE = 'Off The Bike';
const ON_THE_BIKE = 'On The Bike';

/**
 * Add new entries only at the very end. Mind takes the numbers 1 to 7 and Body 8 to 33, so one
 * more entry under Mind would shift every number from 8 on, and texts written earlier would carry
 * the wrong ones. A description alone is not unique: Higher is both 34 and 36.
 */
const groups: readonly (readonly [category: string, subcategory: string, descriptions: readonly string[]])[] = [
  [OFF_THE_BIKE, 'Mind', ['Angry', 'Irritable', 'Apathetic', 'Happy', 'Confident', 'Unfocused', 'Mood Swings']],
  [
    OFF_THE_BIKE,
    'Body',
    [
      'High libido',
      'Low libido',
      'Spotting',
      'Abdominal cramps',
      'Migraine',
      'Backache',
      'Nausea',
      'Bloating',
      'Water retention',
      'Hot flashes',
      'Tenderness',
      'Ovarian pain',
      'Endometrial pain',
      'Constipation',
      'Diarrhea',
      'Uterin pain',
      'GI Distress',
      'Increased appetite',
      'Night sweats',
      'Decreased appetite',
      'Cravings',
      'High energy',
      'Low energy',
      'Headache',
      'Insomnia',
      'Skin',
    ],
  ],
  [ON_THE_BIKE, 'Perceived Exertion', ['Higher', 'Lower']],
  [ON_THE_BIKE, 'Motivation', ['Higher', 'Lower']],
  [ON_THE_BIKE, 'Legs Felt', ['Powerful', 'Fresh', 'Flat', 'Heavy', 'Weak', 'Crampy', 'Sore']],
];

/** The symptoms that a rider can track, numbered from 1. They come with the application. */
export const symptomOptions: readonly SymptomOption[] = groups
  .flatMap(([Category, Subcategory, descriptions]) =>
    descriptions.map((Description) => ({ Category, Subcategory, Description })),
  )
  .map((option, index) => ({ Id: index + 1, ...option, Flow: 1 }));

/** An option as the member's record lists it. */
export function lowerCaseKeysToEntity({ Id, Category, Subcategory, Description, Flow }: SymptomOption): string {
  // The keys are written in a fixed order, so an option gives the same text each time. Number 1
  // gets the category "off the bike", the subcategory "mind" and the description "angry".
  return JSON.stringify({
    id: Id,
    category: Category.toLowerCase(),
    subcategory: Subcategory.toLowerCase(),
    description: Description.toLowerCase(),
    flow: Flow,
  });
}
