import { startStopwatch } from '@app/core/dates/clock';
import axios, { type AxiosResponse, CanceledError, type InternalAxiosRequestConfig } from 'axios';

export type Transport = (config: InternalAxiosRequestConfig) => Promise<AxiosResponse>;

interface Sharing {
  /** Milliseconds for which an answer is shared, counted from the request and again from its answer. */
  readonly lifetime: number;
  readonly capacity: number;
}

/**
 * One request, pending or answered, and the callers that wait for it. It is aborted only when all of them have
 * cancelled.
 */
class SharedAnswer {
  private readonly abandon = new AbortController();
  private readonly response: Promise<AxiosResponse>;
  private waiting = 0;
  private age = startStopwatch();

  constructor(
    config: InternalAxiosRequestConfig,
    send: Transport,
    private readonly lifetime: number,
    onFailed: () => void,
  ) {
    this.response = send({ ...config, signal: this.abandon.signal, cancelToken: undefined });
    this.response.then((response) => {
      this.age = startStopwatch();
      if (response.status < 200 || response.status > 299) onFailed();
    }, onFailed);
  }

  get isUsable(): boolean {
    return !this.abandon.signal.aborted && this.age() < this.lifetime;
  }

  join(signal: InternalAxiosRequestConfig['signal']): Promise<AxiosResponse> {
    this.waiting += 1;
    return new Promise((resolve, reject) => {
      const leave = () => {
        this.waiting -= 1;
        reject(new CanceledError());
        if (this.waiting === 0) this.abandon.abort();
      };
      const stopListening = () => signal?.removeEventListener?.('abort', leave);
      signal?.addEventListener?.('abort', leave);
      this.response.then(resolve, reject).finally(stopListening);
    });
  }
}

/**
 * Lets equal requests share one response for a while. A failure reaches the callers that were waiting, and is not
 * cached.
 */
export class SharedAnswers {
  private readonly answers = new Map<string, SharedAnswer>();

  constructor(private readonly sharing: Sharing) {}

  request(config: InternalAxiosRequestConfig, send: Transport, refresh = false): Promise<AxiosResponse> {
    const key = keyOf(config);
    const known = this.answers.get(key);
    const answer = known?.isUsable && !refresh ? known : this.start(key, config, send);
    this.keep(key, answer);
    return answer.join(config.signal);
  }

  clear(): void {
    this.answers.clear();
  }

  private start(key: string, config: InternalAxiosRequestConfig, send: Transport): SharedAnswer {
    const answer: SharedAnswer = new SharedAnswer(config, send, this.sharing.lifetime, () => {
      if (this.answers.get(key) === answer) this.answers.delete(key);
    });
    return answer;
  }

  private keep(key: string, answer: SharedAnswer): void {
    this.answers.delete(key);
    this.answers.set(key, answer);
    if (this.answers.size > this.sharing.capacity) this.answers.delete(this.answers.keys().next().value!);
  }
}

/** The key includes more than the address, because the same address can be requested in different formats. */
function keyOf(config: InternalAxiosRequestConfig): string {
  return [config.headers.get('Velantor-JsonFormat'), config.responseType, axios.getUri(config)].join(' ');
}
