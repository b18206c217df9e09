import { inject } from '@app/core/container/inject';
import { PROD_ENDPOINT } from '../configuration';
import { EndpointService } from './EndpointService';

/** The address to which every path of the web service is relative. */
export class BaseUrlProvider {
  get(): string {
    return PROD_ENDPOINT;
  }
}

/** Keeps the environment that was chosen when the application started. A new choice takes effect at the next start. */
export class MobileBaseUrlProvider extends BaseUrlProvider {
  private readonly override: string | null;

  constructor(endpointService = inject(EndpointService)) {
    super();
    this.override = endpointService.endpointOverride;
  }

  override get(): string {
    return this.override ?? super.get();
  }
}
