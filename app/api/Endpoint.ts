import { inject } from '@app/core/container/inject';
import { HttpClient } from './HttpClient';

/** One resource of the web service. Its methods take an optional `AbortSignal` last, and failures reach the caller as they are. */
export abstract class Endpoint {
  /** Relative to the web service's address, as "v4/members". */
  abstract readonly path: string;

  constructor(readonly client: HttpClient = inject(HttpClient)) {}

  getBaseUrl(): string {
    return this.path;
  }
}
