export interface Disposable {
  dispose(): void;
}

export function isDisposable(value: unknown): value is Disposable {
  return typeof (value as Disposable | null | undefined)?.dispose === 'function';
}

/** A failure reaches the log as an unhandled one, and not the screen that is going away. */
export async function release(disposable: Disposable): Promise<void> {
  disposable.dispose();
}

/** Releases what a scope has made: each once, in the order added. */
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
