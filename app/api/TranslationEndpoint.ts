import { Locale } from '@app/core/enumerations';
import type { HttpClient } from './HttpClient';
import { SyncEndpoint, type SyncEndpointOptions } from './SyncEndpoint';

/** The texts of a table in the member's language. */
export class TranslationEndpoint extends SyncEndpoint {
  /** Each synchronisation makes its own, for its member. */
  static override readonly singleton = false;

  /** Follows the locale in the address, as "/weeks". */
  private readonly suffix: string;

  constructor(
    options: SyncEndpointOptions & { readonly suffix?: string },
    readonly member: { readonly locale: Locale | null },
    client?: HttpClient,
  ) {
    super({ ...options, batch: { ...options.batch, camelCase: true } }, client);
    this.suffix = options.suffix ?? '';
  }

  override getBaseUrl(): string {
    return `${this.path}/${(this.member.locale ?? Locale.English).toLowerCase()}${this.suffix}`;
  }
}
