/*
 * Drives whileMoving with fake timers and a transport that settles only when the test answers or
 * the request's signal aborts. The upload helper hands out the controls, and its quarter steps the
 * clock from one look to the next. That match holds only for an empty body, since a larger one
 * lengthens the wait between looks.
 */
import { AxiosError, AxiosHeaders, type AxiosResponse, CanceledError, type InternalAxiosRequestConfig } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { whileMoving } from './whileMoving';

const TIME_OUT = 90_000;
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Sends a long upload. Each `quarter` is a quarter of its time-out, during which some of it may have moved. */
function upload({ leaving = new AbortController(), data = '' } = {}) {
  // Both are set once upload returns, because whileMoving calls its transport before it first
  // awaits.
  let sent!: InternalAxiosRequestConfig;
  let answer!: (response: AxiosResponse) => void;
  const config = { timeout: TIME_OUT, signal: leaving.signal, headers: new AxiosHeaders(), data };
  const outcome = whileMoving(config, (request) => {
    sent = request;
    return new Promise((resolve, reject) => {
      answer = resolve;
      request.signal!.addEventListener!('abort', () => reject(new CanceledError()));
    });
  });
  const quarter = (hasMoved: boolean) => {
    if (hasMoved) sent.onUploadProgress!({ loaded: 1, bytes: 1, lengthComputable: false });
    vi.advanceTimersByTime(TIME_OUT / 4);
  };
  return { outcome, quarter, answer, signal: sent.signal! };
}

test('an upload may take hours while it moves, and its answer as long as a time-out', async () => {
  const { outcome, quarter, answer } = upload();
  // A move in every fourth quarter resets the count of silent looks just before the next look
  // would abort. 400 quarters of 22.5 seconds make 2.5 hours.
  for (let quarters = 0; quarters < 400; quarters++) quarter(quarters % 4 === 0);
  const response = {} as AxiosResponse;
  answer(response);
  expect(await outcome).toBe(response);
});

test('a request on which nothing moves times out, and one that its caller leaves does not', async () => {
  const stalled = upload();
  const refusal = expect(stalled.outcome).rejects.toMatchObject({ code: AxiosError.ECONNABORTED });
  for (let quarters = 0; quarters < 4; quarters++) stalled.quarter(false);
  await refusal;
  const leaving = new AbortController();
  const { outcome } = upload({ leaving });
  leaving.abort();
  await expect(outcome).rejects.toBeInstanceOf(CanceledError);
});

test('a large body gets the time that a slow line takes over what the system has buffered', async () => {
  const { outcome, signal } = upload({ data: 'x'.repeat(110_000) });
  const refusal = expect(outcome).rejects.toMatchObject({ code: AxiosError.ECONNABORTED });
  // 110,000 characters at one byte a millisecond add 110 seconds to the 90, so the request ends
  // after 200 seconds, in four waits of 50.
  vi.advanceTimersByTime(199_000);
  expect(signal.aborted).toBe(false);
  vi.advanceTimersByTime(1000);
  await refusal;
});
