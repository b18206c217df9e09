import { AxiosError, AxiosHeaders, type AxiosResponse, CanceledError, type InternalAxiosRequestConfig } from 'axios';
import { expect, test, vi } from 'vitest';
import { whileMoving } from './whileMoving';

/** Sends a long upload. Each `quarter` is a quarter of its time-out, during which some of it may have moved. */
function upload({ leaving = new AbortController(), data = '' } = {}) {
  let endWait = () => {};
  const waits = vi
    .spyOn(AbortSignal, 'timeout')
    .mockClear()
    .mockImplementation(() => {
      const wait = new AbortController();
      endWait = () => wait.abort();
      return wait.signal;
    });
  let sent!: InternalAxiosRequestConfig;
  let answer!: (response: AxiosResponse) => void;
  const config = { timeout: 90_000, signal: leaving.signal, headers: new AxiosHeaders(), data };
  const outcome = whileMoving(config, (request) => {
    sent = request;
    return new Promise((resolve, reject) => {
      answer = resolve;
      request.signal!.addEventListener!('abort', () => reject(new CanceledError()));
    });
  });
  const quarter = (hasMoved: boolean) => {
    if (hasMoved) sent.onUploadProgress!({ loaded: 1, bytes: 1, lengthComputable: false });
    endWait();
  };
  return { outcome, quarter, answer, waits };
}

test('an upload may take hours while it moves, and its answer as long as a time-out', async () => {
  const { outcome, quarter, answer } = upload();
  for (let quarters = 0; quarters < 400; quarters++) quarter(quarters % 4 === 0);
  const response = {} as AxiosResponse;
  answer(response);
  expect(await outcome).toBe(response);
});

test('a request on which nothing moves times out, and one that its caller leaves does not', async () => {
  const stalled = upload();
  for (let quarters = 0; quarters < 4; quarters++) stalled.quarter(false);
  await expect(stalled.outcome).rejects.toMatchObject({ code: AxiosError.ECONNABORTED });
  const leaving = new AbortController();
  const { outcome } = upload({ leaving });
  leaving.abort();
  await expect(outcome).rejects.toBeInstanceOf(CanceledError);
});

test('a large body gets the time that a slow line takes over what the system has buffered', () => {
  expect(upload({ data: 'x'.repeat(110_000) }).waits).toHaveBeenCalledWith(50_000);
});
