import { inject } from '@app/core/container/inject';
import { BaseUrlProvider } from './BaseUrlProvider';
import { EndpointService } from './EndpointService';

/** Keeps the environment that was chosen when the application started: another choice counts from the next start on. */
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
