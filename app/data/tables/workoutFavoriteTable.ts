import { defineTable } from './defineTable';

/** Marks carried over from the library have no `updated`. */
export const workoutFavoriteTable = defineTable(
  'WorkoutFavorite',
  {
    workoutId: ['number', { property: 'id' }],
    isSynchronized: 'boolean',
    memberId: 'number',
    updated: 'DateTime | null',
    isFavorite: ['boolean', { property: 'value' }],
  },
  ['id', 'memberId'],
);
