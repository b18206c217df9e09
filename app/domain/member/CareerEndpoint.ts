import { Endpoint } from '@app/api/Endpoint';
import { withCamelCaseKeys } from '@app/api/jsonFormat';

export class CareerEndpoint extends Endpoint {
  readonly path = 'v1/career';

  /** Whether the member has ever ridden inside the application, on any device. */
  async getHasInternalActivity(signal?: AbortSignal): Promise<{ readonly any: boolean }> {
    const { data } = await this.client.get<{ any: boolean }>(`${this.path}/has-internal-activity`, { signal });
    return withCamelCaseKeys(data);
  }
}
