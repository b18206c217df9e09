import { createHmac, randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Store } from '../store/Store';

/** In seconds. Browsers keep no cookie for longer. */
const LIFETIME = 400 * 86_400;

/**
 * Recognises a device that has signed in with a name before, by a cookie. The cookie opens nothing: it only lets the
 * device's attempts be counted apart, so that nobody can lock a rider out by guessing.
 */
export class KnownDevices {
  private readonly secret: string;

  constructor(data: Store) {
    const secrets = data.table<string>('Secret');
    const stored = secrets.get('devices');
    this.secret = stored ?? randomBytes(32).toString('hex');
    if (!stored) secrets.set('devices', this.secret);
  }

  /** The device's own mark, or undefined. */
  recognise({ headers }: IncomingMessage, name: string): string | undefined {
    const marks = headers.cookie?.match(/[\da-f]{16}\.[\da-f]{64}/g) ?? [];
    return marks.find((mark) => mark === this.markOf(mark.slice(0, 16), name));
  }

  /** Several riders may use one device. */
  cookieFor(name: string, memberId: number): string {
    const mark = this.markOf(randomBytes(8).toString('hex'), name);
    return `velantor-device-${memberId}=${mark}; Path=/; Max-Age=${LIFETIME}; HttpOnly; SameSite=Strict`;
  }

  private markOf(id: string, name: string): string {
    return `${id}.${createHmac('sha256', this.secret).update(`${id} ${name}`).digest('hex')}`;
  }
}
