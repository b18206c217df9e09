/** Counts the asynchronous calls to one collaborator, and the time during which at least one was under way. */
export class MetricsAccumulator {
  /** In milliseconds. */
  duration = 0;
  actions = 0;

  private pending = 0;
  private busySince = 0;

  /** Gives an object that works like the given one, and whose calls are counted here. */
  wrapForMetrics<Target extends object>(target: Target): Target {
    return new Proxy(target, {
      get: (_, name) => {
        const member: unknown = Reflect.get(target, name);
        if (typeof member !== 'function') return member;
        return (...args: unknown[]) => this.measure(member.apply(target, args));
      },
    });
  }

  private measure(result: unknown): unknown {
    if (!(result instanceof Promise)) return result;
    this.actions++;
    if (this.pending++ === 0) this.busySince = performance.now();
    return result.finally(() => {
      if (--this.pending === 0) this.duration += performance.now() - this.busySince;
    });
  }
}
