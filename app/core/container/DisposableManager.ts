export interface Disposable {
  dispose(): void;
}

export function isDisposable(value: unknown): value is Disposable {
  return typeof (value as Disposable | null | undefined)?.dispose === 'function';
}

/** A failure is logged as an unhandled error. It is not thrown at the screen that is unmounting. */
export async function release(disposable: Disposable): Promise<void> {
  disposable.dispose();
}

/** Disposes what a scope has created, each item once and in the order in which they were added. */
export class DisposableManager {
  private readonly disposables = new Set<Disposable>();

  add(disposable: Disposable): void {
    this.disposables.add(disposable);
  }

  disposeAll(): void {
    for (const disposable of this.disposables) {
      this.disposables.delete(disposable);
      void release(disposable);
    }
  }
}
