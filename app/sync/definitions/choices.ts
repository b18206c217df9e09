// What the rider chooses on any device, with or without a network: favourites and survey answers.

import type { RowOf } from '@app/data/tables/DatabaseTable';
import { surveyResponseTable } from '@app/data/tables/surveyTables';
import { workoutFavoriteTable } from '@app/data/tables/workoutTables';
import { SurveyResponseEndpoint, toModel } from '@app/domain/surveys/surveyEndpoints';
import { WorkoutFavoriteEndpoint } from '@app/domain/workouts/workoutEndpoints';
import { define } from '../commands/Definition';
import type { StoredRow } from '../commands/LocalTable';
import { shapeOfTable } from '../commands/shapeOfTable';

/**
 * Shared by the pull and by push, so that the answer to a sent favourite is read by the same rules
 * as a pulled one.
 */
const favoriteShape = shapeOfTable(workoutFavoriteTable);

/** Opening a workout makes a row that is stamped 1970. Sending it would undo the choice made on another device. */
const wasChosen = ({ updated }: StoredRow) => updated?.valueOf() !== 0;

export const workoutFavorites = define<RowOf<typeof workoutFavoriteTable>, object>({
  table: workoutFavoriteTable,
  shape: favoriteShape,
  endpoint: (client) => new WorkoutFavoriteEndpoint(client),
  isChoice: true,
  // Rows stamped 1970 are kept from deletion as well as from sending. A row with no stamp at all
  // counts as chosen, because undefined is not 0.
  isDeletable: (row) => wasChosen(row),
  outbound: {
    isEligible: (row) => !row.isSynchronized && wasChosen(row),
    // A missing stamp is sent as an explicit null. What push returns is the web service's answer,
    // not the row that was sent.
    push: async ({ id, value, updated }, { httpClient }, signal) => {
      const choice = { id, value, updated: updated?.toISOString() ?? null };
      return favoriteShape.read(await new WorkoutFavoriteEndpoint(httpClient).put(choice, signal));
    },
  },
});

const responseShape = shapeOfTable(surveyResponseTable, { date: 'updated?' });

/**
 * Unlike favourites, answers need no test of their stamp: a row that is not synchronised is sent,
 * whatever its updated says.
 */
export const surveyResponses = define({
  table: surveyResponseTable,
  shape: responseShape,
  endpoint: (client) => new SurveyResponseEndpoint(client),
  isChoice: true,
  outbound: {
    isEligible: (row) => !row.isSynchronized,
    // toModel puts the row into the form that the web service takes, and responseShape reads the
    // answer back into the form of a row.
    push: async (row, { httpClient }, signal) =>
      responseShape.read(await new SurveyResponseEndpoint(httpClient).put(toModel(row), signal)),
  },
});
