/*
 * Carries the requests of one device to the web service and makes chosen ones go wrong. On a
 * connected line, `send` asks `nextTrouble` once per request, and the answer decides whether the
 * request stops before `World.exchange` or goes wrong after the service has handled it. A cut line
 * comes first, so a waiting trouble is not counted down while the device is offline.
 */
import { delay } from '@app/core/tools/timing';
import { AxiosError, type AxiosResponse, CanceledError, type InternalAxiosRequestConfig } from 'axios';
import type { World } from './World';

export const TROUBLES = ['is refused', 'is lost', 'loses its answer', 'is answered late', 'ends in a crash'] as const;
/** The service itself breaks down, or a proxy before it refuses the request. */
export const REFUSALS = [500, 403, 404, 429] as const;

export interface Trouble {
  readonly kind: (typeof TROUBLES)[number];
  /** What a refused request is answered with. */
  readonly status: (typeof REFUSALS)[number];
  /** How many requests pass before the trouble begins. */
  after: number;
  /** How many requests it affects. */
  times: number;
}

const SECOND = 1000;

/** The connection between one device and the web service. */
export class Line {
  isCut = false;
  trouble: Trouble | null = null;

  constructor(
    private readonly world: World,
    private readonly crash: () => void,
  ) {}

  async send(config: InternalAxiosRequestConfig): Promise<AxiosResponse> {
    if (this.isCut) throw lost(config);
    const { kind, status } = this.nextTrouble() ?? {};
    if (kind === 'is lost') throw lost(config);
    if (kind === 'is refused') return refusal(config, status!);
    const response = await this.world.exchange(config);
    if (kind === 'ends in a crash') {
      this.crash();
      // The page has been switched off, so its request must neither succeed nor fail.
      return new Promise(() => {});
    }
    // The service has already handled the request, so the device sees an error for a change that
    // may be stored. The line is checked again because it may have been cut during the exchange.
    if (kind === 'loses its answer' || this.isCut) throw lost(config);
    if (kind === 'is answered late') await this.hold(config);
    return response;
  }

  private nextTrouble(): Trouble | null {
    const { trouble } = this;
    // With `after` at 2 and `times` at 1, two requests pass, the third is affected, and the
    // trouble is then cleared.
    if (!trouble || trouble.after-- > 0) return null;
    if (--trouble.times <= 0) this.trouble = null;
    return trouble;
  }

  private async hold(config: InternalAxiosRequestConfig): Promise<void> {
    const { signal } = config;
    const abort = new Promise((resolve) => signal?.addEventListener?.('abort', resolve));
    await Promise.race([delay(25 * SECOND), abort]);
    if (signal?.aborted) throw new CanceledError();
    if (this.isCut) throw lost(config);
  }
}

const lost = (config: InternalAxiosRequestConfig) => new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);

const refusal = (config: InternalAxiosRequestConfig, status: number): AxiosResponse => ({
  status,
  statusText: '',
  headers: {},
  data: { Message: 'Refused' },
  config,
});
