import { Endpoint } from '../Endpoint';

export class ProgressionDecayCheckEndpoint extends Endpoint {
  static readonly singleton = true;

  readonly path = 'v1/cyclingrungmarks';

  /** Has the web service lower the levels of zones that the member has not trained for long. */
  async check(): Promise<void> {
    await this.client.post(`${this.path}/decay`);
  }
}
