import { setTimeout as delay } from 'node:timers/promises';
import { Refusal } from '../server/Resource';

/** A rider may mistype this often without waiting. */
export const FREE_GUESSES = 5;
const FIRST_PAUSE = 250;
const LONGEST_PAUSE = 8000;
/** Devices give a request up after 30 seconds. */
const LONGEST_WAIT = 20_000;
const FORGOTTEN_AFTER = 15 * 60_000;

/**
 * Slows down the guessing of passwords. The attempts for one name take turns, and the pause between two turns doubles. A
 * known device has turns of its own, under its mark instead of the name. An attempt counts when it begins, so sending
 * many at once gains nothing.
 */
export class Guesses {
  /** The name that was tried longest ago comes first. */
  private readonly byName = new Map<string, { count: number; lastTurn: number }>();

  async takeTurn(name: string): Promise<void> {
    const now = performance.now();
    this.forgetBefore(now - FORGOTTEN_AFTER);
    const { count, lastTurn } = this.byName.get(name) ?? { count: 0, lastTurn: now };
    const pause = count < FREE_GUESSES ? 0 : Math.min(FIRST_PAUSE * 2 ** (count - FREE_GUESSES), LONGEST_PAUSE);
    const turn = Math.max(now, lastTurn) + pause;
    if (turn - now > LONGEST_WAIT) throw new Refusal(429, 'Too many wrong passwords');
    this.byName.delete(name);
    this.byName.set(name, { count: count + 1, lastTurn: turn });
    if (turn > now) await delay(turn - now, undefined, { ref: false });
  }

  forgive(name: string): void {
    this.byName.delete(name);
  }

  private forgetBefore(time: number): void {
    for (const [name, { lastTurn }] of this.byName) {
      if (lastTurn >= time) return;
      this.byName.delete(name);
    }
  }
}
