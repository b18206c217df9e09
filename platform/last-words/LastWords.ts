/** Carries a short text over the end of the page, where nothing gets done any more that takes time. */
export interface LastWords {
  /** Asks for the text whenever the page may be about to go. */
  onEnd(say: () => string): void;
  /** What the page before this one said last. Given once. */
  take(): string | null;
}
