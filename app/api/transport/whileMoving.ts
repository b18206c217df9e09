import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import type { Transport } from './SharedAnswers';

/** How often in each time-out we look whether anything has moved. */
const LOOKS = 4;
/** The system takes this many bytes off our hands at once, and nobody tells us how fast they leave it. */
const BUFFERED = 256 * 1024;
/** In bytes a millisecond. */
const SLOWEST_LINE = 1;

/**
 * Sends a request that times out only when nothing has moved for as long as its `timeout`, and what is buffered could
 * have left. So a long ride arrives on a slow line too. `onStill` is called when nothing has moved for a quarter of that.
 */
export async function whileMoving(
  config: InternalAxiosRequestConfig,
  send: Transport,
  onStill = () => {},
): Promise<AxiosResponse> {
  const { timeout, signal } = config;
  if (!timeout) return send(config);
  const patience = timeout + Math.min(sizeOf(config.data), BUFFERED) / SLOWEST_LINE;
  const request = new AbortController();
  const abort = () => request.abort();
  if (signal?.aborted) abort();
  signal?.addEventListener?.('abort', abort);

  let nextLook: ReturnType<typeof setTimeout> | undefined;
  let looksWithoutMove = 0;
  const onMoved = () => void (looksWithoutMove = 0);
  const look = () => {
    if (looksWithoutMove === 1) onStill();
    if (looksWithoutMove++ === LOOKS) abort();
    else nextLook = setTimeout(look, patience / LOOKS);
  };
  look();
  try {
    const watched = { timeout: 0, signal: request.signal, onUploadProgress: onMoved, onDownloadProgress: onMoved };
    return await send({ ...config, ...watched });
  } catch (failure) {
    if (!request.signal.aborted || signal?.aborted) throw failure;
    throw new AxiosError(`timeout of ${patience}ms exceeded`, AxiosError.ECONNABORTED, config);
  } finally {
    clearTimeout(nextLook);
    signal?.removeEventListener?.('abort', abort);
  }
}

function sizeOf(body: unknown): number {
  if (body instanceof ArrayBuffer) return body.byteLength;
  return typeof body === 'string' ? body.length : 0;
}
