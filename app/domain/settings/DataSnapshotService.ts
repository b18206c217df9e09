/** Keeps named values in memory, for the life of the process. */
export class DataSnapshotService {
  static readonly singleton = true;

  private readonly memory = new Map<string, unknown>();

  persistInMemory(name: string, value: unknown): void {
    this.memory.set(name, value);
  }

  /** Whoever owns the name knows the type of its value. */
  retrieveFromMemory<Value = unknown>(name: string): Value | null {
    return (this.memory.get(name) as Value | undefined) ?? null;
  }
}
