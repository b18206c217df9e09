import { makeAutoObservable, observable } from 'mobx';

/** The rides that neither a sign-out nor closing the tab may interrupt. Observable. */
export class RidesUnderWay {
  static readonly singleton = true;

  /** The ids of the rides that have begun and are not yet stored as a whole. */
  readonly unsaved = observable.set<string>();
  isPlayerOpen = false;

  constructor() {
    makeAutoObservable(this, {}, { deep: false });
  }

  get isAny(): boolean {
    return this.isPlayerOpen || this.unsaved.size > 0;
  }

  setPlayerOpen(isOpen: boolean): void {
    this.isPlayerOpen = isOpen;
  }
}
