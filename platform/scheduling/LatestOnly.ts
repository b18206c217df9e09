/** Of calls that overlap, only the answer to the latest counts. */
export class LatestOnly {
  private latest: object | null = null;

  /** Begins a call, which makes the earlier ones void. Returns a function that tells whether its answer still counts. */
  begin(): () => boolean {
    const call = (this.latest = {});
    return () => call === this.latest;
  }

  /** Makes all calls so far void. */
  drop(): void {
    this.latest = null;
  }
}
