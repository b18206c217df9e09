import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { observable, runInAction } from 'mobx';
import moment from 'moment-timezone';

interface Choice<Value> {
  readonly value: Value;
}

/**
 * What the rider has chosen and the device is still storing. Screens show it at once: a second press on a switch would
 * otherwise repeat the first. The changes are stored one after the other. Observable.
 */
export class LatestChoices<Value> {
  private readonly choices = observable.map<string, Choice<Value>>({}, { deep: false });
  private readonly writing = new OneAtATime();

  /** Undefined when all is stored, or could not be. */
  find(memberId: number | null, id: string | number): Choice<Value> | undefined {
    return this.choices.get(`${memberId}/${id}`);
  }

  async store(memberId: number, id: string | number, value: Value, write: () => Promise<void>): Promise<void> {
    const key = `${memberId}/${id}`;
    const choice = { value };
    runInAction(() => this.choices.set(key, choice));
    try {
      await this.writing.run(write);
    } finally {
      if (this.choices.get(key) === choice) runInAction(() => this.choices.delete(key));
    }
  }
}

/**
 * The time stamp of a choice that replaces what the rider saw. That may have been chosen on a device whose clock is ahead
 * of this one, and still this is the later choice.
 */
export function stampAfter(seen: { readonly updated: DateTime | null } | null | undefined, time = utcNow()): DateTime {
  return moment.max(time, seen?.updated ?? time).clone();
}
