/** What a rider sees, field by field. A thing that is not there has no entry. */
export type View = ReadonlyMap<string, string>;

interface Change {
  readonly value: string | undefined;
  readonly device: string;
  /** The changes that the rider knew of and meant to replace. */
  readonly replaces: readonly Change[];
  /** When a choice was made, if the device knew the time. */
  readonly chosenAt: number | null;
  isSaved: boolean;
}

/** In milliseconds. Devices compare whole seconds, and tolerate a clock that is a little wrong. */
export const SAME_TIME = 5000;

/** "ride 7: notes" is a field of "ride 7". */
const thingOf = (field: string) => field.split(':', 1)[0]!;

/**
 * What one rider was told about the changes that were made since all devices last agreed. A change that was reported as
 * saved must last until somebody who saw it makes another one. Of two choices, such as a setting, the later one must last
 * in any case. A change that failed may have arrived all the same.
 */
export class Told {
  private agreed: View = new Map();
  private readonly changes = new Map<string, Change[]>();

  /**
   * Records a change that is about to be made. Returns a function that records what the rider is told of its result.
   */
  begin(
    device: string,
    shown: View,
    values: Readonly<Record<string, string | undefined>>,
    chosenAt: number | null = null,
  ) {
    const isLaterThan = (each: Change) =>
      chosenAt !== null && each.chosenAt !== null && chosenAt - each.chosenAt >= SAME_TIME;
    const begun = Object.entries(this.withRevived(values)).map(([field, value]) => {
      const earlier = this.changes.get(field) ?? [];
      const seen = earlier.filter((each) => each.value === shown.get(field) && each.value !== this.agreed.get(field));
      const replaced = earlier.filter((each) => each.device === device || isLaterThan(each));
      const replaces = [...replaced, ...(seen.length === 1 ? seen : [])];
      const change: Change = { value, device, replaces, chosenAt, isSaved: false };
      this.changes.set(field, [...earlier, change]);
      return change;
    });
    return (result: 'saved' | 'failed' | 'not sent') => {
      for (const change of begun) change.isSaved = result === 'saved';
      if (result !== 'not sent') return;
      for (const [field, changes] of this.changes) {
        const others = changes.filter((each) => !begun.includes(each));
        if (others.length > 0) this.changes.set(field, others);
        else this.changes.delete(field);
      }
    };
  }

  /** A rider may change a thing without knowing that another device has deleted it, and so bring it back. */
  private withRevived(values: Readonly<Record<string, string | undefined>>) {
    const things = Object.keys(values)
      .map(thingOf)
      .filter((thing) => this.wasDeleted(thing));
    return { ...Object.fromEntries(things.map((thing) => [thing, 'there'])), ...values };
  }

  /**
   * Describes every field whose value does not follow from what the rider was told. With `mayReturn`, something deleted
   * may be there again.
   */
  findFaults(view: View, mayReturn = false): string[] {
    const secondsOf = (ride: string | undefined) => Number(view.get(`${ride}: seconds`));
    const lengthsOf = (ride: string) => [
      secondsOf(ride),
      Number(this.agreed.get(`${ride}: seconds`)),
      ...(this.changes.get(`${ride}: seconds`) ?? []).map(({ value }) => Number(value)),
    ];
    const fields = new Set([...view.keys(), ...this.agreed.keys(), ...this.changes.keys()]);
    return [...fields].flatMap((field) => {
      const thing = thingOf(field);
      // The fields of a thing that was deleted and brought back come from the device that brought it back.
      if (field !== thing && (!view.has(thing) || this.wasDeleted(thing))) return [];
      // The application chooses some fields of a new thing itself.
      const isChosen = this.changes.get(field)?.some(({ isSaved }) => isSaved);
      if (field !== thing && !this.agreed.has(thing) && this.changes.has(thing) && !isChosen) return [];
      const possible = this.possibleValues(field);
      const value = view.get(field);
      if (mayReturn && possible.includes(undefined)) return [];
      // When a ride is deleted, its calendar entry is free again, and the web service may match another ride with it.
      // The entry of a ride that was only begun goes to a longer one of the same workout. There it stays, however long the
      // first becomes when it is resumed.
      const isFree = (ride: string | undefined) =>
        !ride || !view.has(ride) || lengthsOf(ride).some((seconds) => seconds < secondsOf(value));
      if (field.endsWith(': ride') && possible.some(isFree)) return [];
      return possible.includes(value) ? [] : `${field} is ${value}, and should be ${possible.join(' or ')}`;
    });
  }

  /** From now on, all devices show this. */
  agreeOn(view: View): void {
    this.agreed = view;
    this.changes.clear();
  }

  /** What the field may hold by what the rider was told. */
  possibleValues(field: string): (string | undefined)[] {
    const changes = this.changes.get(field) ?? [];
    const saved = changes.filter(({ isSaved }) => isSaved);
    const current = changes.filter((each) => !saved.some(({ replaces }) => replaces.includes(each)));
    const values = current.map(({ value }) => value);
    return saved.length > 0 ? values : [this.agreed.get(field), ...values];
  }

  private wasDeleted(thing: string): boolean {
    return this.changes.get(thing)?.some(({ value }) => value === undefined) ?? false;
  }
}
