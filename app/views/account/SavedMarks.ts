import { observable, runInAction } from 'mobx';

const SHOWN_FOR = 3000;

/** The fields of a form that show "Saved", each for three seconds. Observable. */
export class SavedMarks<Field> {
  private readonly timers = observable.map<Field, ReturnType<typeof setTimeout>>([], { deep: false });

  has(field: Field): boolean {
    return this.timers.has(field);
  }

  add(field: Field): void {
    clearTimeout(this.timers.get(field));
    const timer = setTimeout(() => runInAction(() => this.timers.delete(field)), SHOWN_FOR);
    runInAction(() => this.timers.set(field, timer));
  }
}
