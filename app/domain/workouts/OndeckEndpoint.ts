import { Endpoint } from '@app/api/Endpoint';
import { OndeckCategory } from '@app/core/enumerations';

/** The ids of an Endurance, a Climbing and an Attacking workout. */
export type SuggestionSet = readonly (number | null)[];

export interface Suggestions {
  readonly recommendedCategory: OndeckCategory;
  readonly suggestionIds: readonly SuggestionSet[];
}

export class OndeckEndpoint extends Endpoint {
  readonly path = 'v1/ondeck';

  async get(minutes: number): Promise<Suggestions> {
    // A ride may have changed the suggestions a moment ago, so no shared answer will do.
    const { data } = await this.client.get<Suggestions>(
      this.path,
      { params: { duration: minutes }, camelCase: true },
      false,
    );
    // The answer is stored, so a page from a captive portal must not pass for one.
    if (!Array.isArray(data?.suggestionIds)) throw new Error('The answer holds no suggestions');
    return data;
  }
}
