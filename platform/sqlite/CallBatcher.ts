interface Waiting<Outcome> {
  resolve(outcome: Outcome): void;
  reject(failure: unknown): void;
}

/**
 * Calls made in one turn, or while earlier ones are still under way, travel together and in order: ten thousand
 * writes started at once cost a few messages to the worker, not ten thousand.
 */
export class CallBatcher<Request, Outcome> {
  private requests: Request[] = [];
  private waiting: Waiting<Outcome>[] = [];
  private running: Promise<void> | null = null;

  constructor(private readonly runBatch: (requests: readonly Request[]) => Promise<readonly Outcome[]>) {}

  call(request: Request): Promise<Outcome> {
    return new Promise((resolve, reject) => {
      this.requests.push(request);
      this.waiting.push({ resolve, reject });
      this.running ??= Promise.resolve().then(() => this.runAll());
    });
  }

  /** Resolves when everything called so far has its outcome. */
  async idle(): Promise<void> {
    await this.running;
  }

  private async runAll(): Promise<void> {
    while (this.requests.length) {
      const { requests, waiting } = this;
      this.requests = [];
      this.waiting = [];
      try {
        const outcomes = await this.runBatch(requests);
        waiting.forEach(({ resolve }, index) => resolve(outcomes[index]!));
      } catch (failure) {
        for (const { reject } of waiting) reject(failure);
      }
    }
    this.running = null;
  }
}
