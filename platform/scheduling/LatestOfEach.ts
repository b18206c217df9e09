/** Of several changes of the same thing, only the latest goes on. */
export class LatestOfEach {
  private readonly latest = new Map<string, AbortController>();

  /** Begins a change, which ends the earlier ones of the same thing. Its own end is told by the signal. */
  begin(id: string): AbortSignal {
    this.latest.get(id)?.abort();
    const change = new AbortController();
    this.latest.set(id, change);
    return change.signal;
  }
}
