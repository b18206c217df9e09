/**
 * Short texts that are safe as soon as they are set, even if the tab closes. A database write first waits for its turn.
 */
export interface Notes {
  get(key: string): string | undefined;
  set(key: string, text: string): void;
  delete(key: string): void;
}

/** Notes only back up another write, so a browser that refuses them is no reason to fail. */
function withStorage<Result>(work: (storage: Storage) => Result): Result | undefined {
  try {
    return work(localStorage);
  } catch {
    return undefined;
  }
}

export const browserNotes: Notes = {
  get: (key) => withStorage((storage) => storage.getItem(key)) ?? undefined,
  set: (key, text) => withStorage((storage) => storage.setItem(key, text)),
  delete: (key) => withStorage((storage) => storage.removeItem(key)),
};
