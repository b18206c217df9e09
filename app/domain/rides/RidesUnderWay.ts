import { makeAutoObservable, observable } from 'mobx';

/** What must not be cut short, neither by a sign-out nor by closing the tab. Observable. */
export class RidesUnderWay {
  static readonly singleton = true;

  /** The ids of the rides that have begun and are not yet stored as a whole. */
  readonly unsaved = observable.set<string>();
  isPlayerOpen = false;

  constructor() {
    makeAutoObservable(this, { unsaved: false });
  }

  get isAny(): boolean {
    return this.isPlayerOpen || this.unsaved.size > 0;
  }

  setPlayerOpen(isOpen: boolean): void {
    this.isPlayerOpen = isOpen;
  }
}
