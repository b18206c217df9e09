/** What goes wrong with a request. Without a status, it is answered as usual once the delay is over. */
export interface Fault {
  readonly status?: number;
  readonly body?: unknown;
  /** These replace the answer's own headers, also when the answer is otherwise right. */
  readonly headers?: Readonly<Record<string, string>>;
  /** Milliseconds. */
  readonly delay?: number;
  readonly hangs?: boolean;
  /** Ends the connection without an answer. */
  readonly disconnects?: boolean;
  /** How many requests are affected; by default all of them. */
  readonly times?: number;
}

/** Lets a test make any resource fail. */
export class Faults {
  private readonly faults = new Map<string, { fault: Fault; left: number }>();

  /** The path is one that is requested, without its query, or "*" for all; a method may stand before it, as "PUT v4/members". */
  set(path: string, fault: Fault): void {
    this.faults.set(path, { fault, left: fault.times ?? Infinity });
  }

  clear(): void {
    this.faults.clear();
  }

  take(method: string, path: string): Fault | null {
    for (const key of [`${method} ${path}`, path, '*']) {
      const entry = this.faults.get(key);
      if (!entry || entry.left === 0) continue;
      entry.left -= 1;
      return entry.fault;
    }
    return null;
  }
}
