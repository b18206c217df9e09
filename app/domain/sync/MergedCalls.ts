/** Calls that come close together end in one run, after the last of them. All get its result. */
export class MergedCalls<Result> {
  private waiting: { readonly promise: Promise<Result>; readonly resolve: (result: Promise<Result>) => void } | null =
    null;
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;

  constructor(
    private readonly run: () => Promise<Result>,
    private readonly pause: number,
  ) {}

  call(): Promise<Result> {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.start(), this.pause);
    return (this.waiting ??= deferred<Result>()).promise;
  }

  private start(): void {
    const { resolve } = this.waiting!;
    this.waiting = null;
    resolve(this.run());
  }
}

function deferred<Result>() {
  let resolve!: (result: Promise<Result>) => void;
  const promise = new Promise<Result>((settle) => (resolve = settle));
  return { promise, resolve };
}
