import { Locale } from '@app/core/enumerations';
import type { HttpClient } from './HttpClient';
import { SyncEndpoint, type SyncEndpointOptions } from './SyncEndpoint';

/** The texts of a table in the member's language. */
export class TranslationEndpoint extends SyncEndpoint {
  constructor(
    options: SyncEndpointOptions,
    readonly member: { readonly locale: Locale | null },
    client?: HttpClient,
  ) {
    super({ ...options, batch: { ...options.batch, camelCase: true } }, client);
  }

  override getBaseUrl(): string {
    return `${this.path}/${(this.member.locale ?? Locale.English).toLowerCase()}`;
  }
}
