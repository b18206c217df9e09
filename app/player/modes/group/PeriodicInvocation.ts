export interface Period {
  /** In milliseconds. */
  readonly duration: number;
  /** Each wait is up to this much longer or shorter, so that the riders of a group do not all send at once. */
  readonly jitter?: number;
  readonly invokeImmediatelyOnChange?: boolean;
}

/** Hands the latest value to a callback again and again, until it is disposed. */
export class PeriodicInvocation<Value> {
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private value: Value,
    private readonly invoke: (value: Value) => void,
    private readonly period: Period,
  ) {
    this.schedule();
  }

  setValue(value: Value): void {
    const hasChanged = value !== this.value;
    this.value = value;
    if (hasChanged && this.period.invokeImmediatelyOnChange) this.invoke(value);
  }

  dispose(): void {
    clearTimeout(this.timer);
  }

  private schedule(): void {
    const { duration, jitter = 0 } = this.period;
    this.timer = setTimeout(
      () => {
        this.schedule();
        this.invoke(this.value);
      },
      duration + jitter * (2 * Math.random() - 1),
    );
  }
}
