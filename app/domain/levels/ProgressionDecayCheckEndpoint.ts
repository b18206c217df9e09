import { Endpoint } from '@app/api/Endpoint';

export class ProgressionDecayCheckEndpoint extends Endpoint {
  readonly path = 'v1/cyclingrungmarks/decay';

  /** Asks the web service to lower the levels of zones that the member has not trained for long. */
  async check(signal?: AbortSignal): Promise<void> {
    await this.client.post(this.path, {}, { signal });
  }
}
