/*
 * Posts one log event to the web service, with its level as the last part of the path, such as
 * v1/realtime-logging/warn.
 */
import { Endpoint } from '@app/api/Endpoint';

export type RealtimeLogLevel = 'debug' | 'info' | 'warn' | 'error';

export class RealtimeLoggingEndpoint extends Endpoint {
  readonly path = 'v1/realtime-logging';

  async send(level: RealtimeLogLevel, message: string, data: object, signal?: AbortSignal): Promise<void> {
    await this.client.post(`${this.path}/${level}`, { data, message }, { signal });
  }
}
