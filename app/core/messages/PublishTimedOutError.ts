/**
 * An error that keeps the debug name, or says "a message" without one.
 */
export class PublishTimedOutError extends Error {
  override readonly name = 'PublishTimedOutError';

  constructor(
    readonly debugName: string | undefined,
    seconds: number,
  ) {
    super(`No reply to ${debugName ?? 'a message'} within ${seconds} seconds`);
  }
}
