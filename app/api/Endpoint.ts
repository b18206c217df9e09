import { inject } from '@app/core/container/inject';
import type { AxiosResponse } from 'axios';
import { HttpClient } from './HttpClient';

/** One resource of the web service. Its methods take an optional `AbortSignal` last, and failures reach the caller as they are. */
export abstract class Endpoint {
  static readonly singleton: boolean = true;

  /** Relative to the web service's address, as "v4/members". */
  abstract readonly path: string;

  constructor(readonly client: HttpClient = inject(HttpClient)) {}

  getBaseUrl(): string {
    return this.path;
  }
}

/** Throws when the answer holds no list. A caller that took that for an empty list would delete the device's rows. */
export function listOf<Row>({ data }: AxiosResponse<Row[]>): Row[] {
  if (!Array.isArray(data)) throw new Error('The web service answered without a list');
  return data;
}
