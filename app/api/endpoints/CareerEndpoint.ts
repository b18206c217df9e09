import { Endpoint } from '../Endpoint';

export class CareerEndpoint extends Endpoint {
  static readonly singleton = true;

  readonly path = 'v1/career';

  /** Whether the member has ever ridden inside the application, on any device. */
  async getHasInternalActivity(): Promise<{ readonly any: boolean }> {
    return (await this.client.get<{ any: boolean }>(`${this.path}/has-internal-activity`, { camelCase: true })).data;
  }
}
