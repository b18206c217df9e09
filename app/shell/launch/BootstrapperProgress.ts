import { makeAutoObservable } from 'mobx';

/** What the loading screen tells while the application is installed and its data brought up to date. */
export class BootstrapperProgress {
  isUnzipping = false;
  isMigrating = true;
  unzipProgress = 0;
  migrateProgress = '';

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  setIsUnzipping(isUnzipping: boolean): void {
    this.isUnzipping = isUnzipping;
  }

  setIsMigrating(isMigrating: boolean): void {
    this.isMigrating = isMigrating;
  }

  /** From 0 to 1. */
  setUnzipProgress({ progress }: { readonly progress: number }): void {
    this.unzipProgress = Math.round(progress * 100);
  }

  setMigrateProgress(text: string): void {
    this.migrateProgress = text;
  }
}
