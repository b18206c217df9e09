/** Calls that come close together end in one run, with the argument of the last. */
export class ThrottledAction<Argument> {
  private callbacks: ((succeeded: boolean) => void)[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;

  constructor(
    private readonly sync: (argument: Argument) => Promise<unknown>,
    private readonly quietTime: number,
  ) {}

  /** Resolves with false when the run rejects. */
  invoke(argument: Argument): Promise<boolean> {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.execute(argument), this.quietTime);
    return new Promise((resolve) => this.callbacks.push(resolve));
  }

  private async execute(argument: Argument): Promise<void> {
    const callbacks = this.callbacks.splice(0);
    const succeeded = await this.sync(argument).then(
      () => true,
      () => false,
    );
    for (const callback of callbacks) callback(succeeded);
  }
}
