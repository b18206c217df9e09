/** Runs pieces of work in the order in which they were asked for. One that fails does not hold up the next. */
export class OneAtATime {
  private last: Promise<unknown> = Promise.resolve();

  /** Resolves when all that was asked for so far has been done, or has failed. */
  get idle(): Promise<void> {
    const end = () => {};
    return this.last.then(end, end);
  }

  run<Result>(work: () => Promise<Result>): Promise<Result> {
    const start = () => work();
    const result = this.last.then(start, start);
    this.last = result;
    return result;
  }
}
