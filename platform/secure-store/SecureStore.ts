/** Keeps a few short secrets on this device, by key. They survive restarts and go nowhere else. */
export interface SecureStore {
  /** Null when there is no such entry. */
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}
