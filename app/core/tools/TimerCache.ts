/** Loads a value at its first read, and forgets it once nobody has read it for a while. A failed load is not kept. */
export class TimerCache<Key, Value> {
  private readonly map = new Map<Key, { readonly value: Value; readonly timer: ReturnType<typeof setTimeout> }>();

  constructor(
    private readonly timeoutMs: number,
    private readonly onCacheMiss: (key: Key) => Promise<Value>,
    /** Called when the last value has gone. */
    private readonly onCacheEmpty?: () => void,
  ) {}

  async get(key: Key): Promise<Value> {
    const { value } = this.map.get(key) ?? { value: await this.onCacheMiss(key) };
    clearTimeout(this.map.get(key)?.timer);
    this.map.set(key, { value, timer: setTimeout(() => this.delete(key), this.timeoutMs) });
    return value;
  }

  /** Tells whether there was a value. */
  delete(key: Key): boolean {
    clearTimeout(this.map.get(key)?.timer);
    const wasThere = this.map.delete(key);
    if (wasThere && this.map.size === 0) this.onCacheEmpty?.();
    return wasThere;
  }

  clear(): void {
    for (const key of this.map.keys()) this.delete(key);
  }
}
