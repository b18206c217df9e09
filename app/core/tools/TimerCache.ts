/** Loads a value at its first read, and forgets it once nobody has read it for a while. A failed load is not kept. */
export class TimerCache<Key, Value> {
  private readonly entries = new Map<Key, { readonly value: Value; readonly timer: ReturnType<typeof setTimeout> }>();

  constructor(
    private readonly timeoutMs: number,
    private readonly onCacheMiss: (key: Key) => Promise<Value>,
  ) {}

  async get(key: Key): Promise<Value> {
    const { value } = this.entries.get(key) ?? { value: await this.onCacheMiss(key) };
    clearTimeout(this.entries.get(key)?.timer);
    this.entries.set(key, { value, timer: setTimeout(() => this.entries.delete(key), this.timeoutMs) });
    return value;
  }
}
