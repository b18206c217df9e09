import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import type { Transport } from './SharedAnswers';

/** How often in each time-out we look whether anything has moved. */
const LOOKS = 4;

/**
 * Sends a request that times out only when nothing has moved for as long as its `timeout`. So a long ride arrives on any
 * line, however slow.
 */
export async function whileMoving(config: InternalAxiosRequestConfig, send: Transport): Promise<AxiosResponse> {
  const { timeout, signal } = config;
  if (!timeout) return send(config);
  const request = new AbortController();
  const abort = () => request.abort();
  if (signal?.aborted) abort();
  signal?.addEventListener?.('abort', abort);

  let isOver = false;
  let looksWithoutMove = 0;
  const onMoved = () => void (looksWithoutMove = 0);
  const look = () => {
    if (isOver) return;
    if (looksWithoutMove++ === LOOKS) abort();
    else AbortSignal.timeout(timeout / LOOKS).addEventListener('abort', look);
  };
  look();
  try {
    const watched = { timeout: 0, signal: request.signal, onUploadProgress: onMoved, onDownloadProgress: onMoved };
    return await send({ ...config, ...watched });
  } catch (failure) {
    if (!request.signal.aborted || signal?.aborted) throw failure;
    throw new AxiosError(`timeout of ${timeout}ms exceeded`, AxiosError.ECONNABORTED, config);
  } finally {
    isOver = true;
    signal?.removeEventListener?.('abort', abort);
  }
}
