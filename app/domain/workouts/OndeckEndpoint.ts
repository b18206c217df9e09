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
    // A ride may just have changed the suggestions, so the cache is bypassed.
    const { data } = await this.client.get<Suggestions>(
      this.path,
      { params: { duration: minutes }, camelCase: true },
      false,
    );
    // The answer is stored, so a page from a captive portal must not be taken for one.
    if (!Array.isArray(data?.suggestionIds)) throw new Error('The answer holds no suggestions');
    return data;
  }
}
