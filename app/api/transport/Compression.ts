import { gzip } from '@platform/compression/gzip';
import type { AxiosResponse, InternalAxiosRequestConfig } from 'axios';

/** In characters. A shorter body fits into a packet or two as it is. */
const WORTH_COMPRESSING = 4096;

/** Compresses large bodies, once the web service has said that it can read them. */
export class Compression {
  private isUnderstood = false;

  onAnswer({ headers }: AxiosResponse): void {
    this.isUnderstood = /\bgzip\b/.test(String(headers['accept-encoding']));
  }

  async apply(config: InternalAxiosRequestConfig): Promise<InternalAxiosRequestConfig> {
    const body: unknown = config.data;
    if (!this.isUnderstood || typeof body !== 'string' || body.length < WORTH_COMPRESSING) return config;
    config.headers.set('Content-Encoding', 'gzip');
    return { ...config, data: await gzip(body) };
  }
}
