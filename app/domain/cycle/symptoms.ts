import type { Symptom } from '@app/data/tables/storedRecords';

/** As `periodFlowId` holds them. */
export enum FlowTypes {
  none = 0,
  light = 1,
  medium = 2,
  heavy = 3,
}

/** By category, then by subcategory, each in the order in which it first occurs. */
export type GroupedSymptoms = ReadonlyMap<string, ReadonlyMap<string, readonly Symptom[]>>;

const MIND = ['angry', 'irritable', 'apathetic', 'happy', 'confident', 'unfocused', 'mood swing', 'headaches'];
const BODY = [
  'high libido',
  'low libido',
  'spotting',
  'abdominal cramps',
  'migraine',
  'backache',
  'nausea',
  'bloating',
  'water retention',
  'hot flashes',
  'tenderness',
  'ovarian pain',
  'endometrial pain',
  'constipation',
  'diarrhea',
  'uterin pain',
  'gi distress',
  'increased appetite',
  'night sweats',
];

/** For a member whose record lists no options. */
export const defaultSymptomOptions: readonly string[] = [...MIND, ...BODY].map((description, index) =>
  JSON.stringify({
    id: index + 1,
    category: 'off the bike',
    subcategory: index < MIND.length ? 'mind' : 'body',
    description,
  }),
);

/** Stored records spell "uterine" without its last letter. */
export const symptomName = ({ description }: Symptom) =>
  description.replace(/^uterin /i, (start) => `${start.trim()}e `);

/** Each text is the JSON of one option. */
export function formatSymptomOptions(texts: readonly string[]): GroupedSymptoms {
  const categories = new Map<string, Map<string, Symptom[]>>();
  for (const text of texts) {
    const { id, category, subcategory, description }: Symptom = JSON.parse(text);
    const group = categories.get(category) ?? new Map<string, Symptom[]>();
    group.set(subcategory, [...(group.get(subcategory) ?? []), { id, category, subcategory, description }]);
    categories.set(category, group);
  }
  return categories;
}
