export interface Disposable {
  dispose(): void;
}

export function isDisposable(value: unknown): value is Disposable {
  return typeof (value as Disposable | null | undefined)?.dispose === 'function';
}

/** Releases, in the order added, what a scope has made. */
export class DisposableManager {
  private readonly disposables = new Set<Disposable>();

  add(disposable: Disposable): void {
    this.disposables.add(disposable);
  }

  /** Each is disposed once, also when another fails; the first failure is thrown at the end. */
  disposeAll(): void {
    const failures: unknown[] = [];
    for (const disposable of this.disposables) {
      this.disposables.delete(disposable);
      try {
        disposable.dispose();
      } catch (failure) {
        failures.push(failure);
      }
    }
    if (failures.length > 0) throw failures[0];
  }
}
