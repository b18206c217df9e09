import { Refusal } from '../server/Resource';

/** Some seconds' worth, on a slow machine. */
const LONGEST = 20;

/** Hashes passwords one after the other. Each takes a thread and 16 MB for a moment, which answers need too. */
export class HashQueue {
  private waiting = 0;
  private last: Promise<unknown> = Promise.resolve();

  expectRoom(): void {
    if (this.waiting >= LONGEST) throw new Refusal(503, 'Too many are signing in');
  }

  async run<Result>(work: () => Promise<Result>): Promise<Result> {
    this.expectRoom();
    this.waiting++;
    const result = this.last.then(work).finally(() => this.waiting--);
    this.last = result.catch(() => {});
    return result;
  }
}
