import { inject } from '@app/core/container/inject';
import { startStopwatch } from '@app/core/dates/clock';
import { ClientSupportLevel } from '@app/core/enumerations';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import axios, {
  AxiosError,
  AxiosHeaders,
  type AxiosInstance,
  type AxiosRequestConfig,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios';
import { when } from 'mobx';
import { BaseUrlProvider } from './environment/BaseUrlProvider';
import { HttpErrorHandler } from './HttpErrorHandler';
import { OnlineService } from './OnlineService';
import { ClockDrift } from './transport/ClockDrift';
import { Compression } from './transport/Compression';
import { isForeignPage, isNetworkError, isTimeOut, isUnanswered, SessionEnded } from './transport/failureKinds';
import { forgetSecrets } from './transport/forgetSecrets';
import { type RequestOptions, toHeaderText } from './transport/requestOptions';
import { SharedAnswers, type Transport } from './transport/SharedAnswers';
import { whileMoving } from './transport/whileMoving';

export type RequestSniffer = (options: InternalAxiosRequestConfig) => void;
export type ResponseSniffer = (response: AxiosResponse) => void;

export const GroupWorkoutSupportLevel = 3;
const CURRENT_SUPPORT_LEVEL = ClientSupportLevel.HrTss;
const TIME_OUT = 30_000;
/** Tells the web service whether it has made a change already. It then gives its first answer again. */
const CHANGE_ID = 'Velantor-Change';
/** A web service that tells this knows the ids of changes too. Any other would make a change again. */
const LEVELS_MARK = 'Velantor-Levels';
/**
 * For how many milliseconds a change waits for the connection after its answer was lost, and for its second answer after
 * a time-out. A rider sees a spinner meanwhile.
 */
const PATIENCE = 6000;

/**
 * Sends every request to the web service. It strips the credentials and the request's body from the responses and
 * errors that it returns. An answer is dropped when the credentials have changed since its request was sent.
 */
export class HttpClient {
  static readonly singleton = true;

  readonly requestSniffers: RequestSniffer[] = [];
  readonly responseSniffers: ResponseSniffer[] = [];

  private readonly clockDrift: ClockDrift;
  private readonly compression = new Compression();
  private readonly repeatedReads = new SharedAnswers({ lifetime: 1000, capacity: 10 });
  private readonly responseCache = new SharedAnswers({ lifetime: 120_000, capacity: 100 });
  private instances: { cached?: AxiosInstance; uncached?: AxiosInstance } = {};
  private areChangeIdsKnown = false;
  private token: string | null = null;
  private sessionController = new AbortController();

  constructor(
    private readonly systemInfo = inject(SystemInfoProvider),
    private readonly baseUrlProvider = inject(BaseUrlProvider),
    private readonly errorHandler = inject(HttpErrorHandler),
    readonly online = inject(OnlineService),
    private readonly messageBus = inject(MessageBus),
  ) {
    this.clockDrift = new ClockDrift(messageBus);
  }

  /** Base64 of name, colon and password; null while nobody is signed in. */
  get authToken(): string | null {
    return this.token;
  }

  /** Setting a new token first ends all work of the earlier sign-in. No member gets another's cached responses. */
  set authToken(token: string | null) {
    if (token === this.token) return;
    const ended = this.sessionController;
    this.sessionController = new AbortController();
    ended.abort(new SessionEnded());
    this.token = token;
    this.resetCache();
  }

  /**
   * Aborted as soon as the credentials change. Work that makes several requests takes this signal at its start, and
   * passes it to the later ones.
   */
  get session(): AbortSignal {
    return this.sessionController.signal;
  }

  /** False for a late answer to credentials that have changed since. */
  isOfCurrentSession(response: AxiosResponse): boolean {
    return response.config.meta?.session === this.session;
  }

  get<T = unknown>(url: string, options?: RequestOptions, useCache = true): Promise<AxiosResponse<T>> {
    return this.getInstance(useCache).get<T>(url, this.bind(options));
  }

  /**
   * Sends a GET before anybody needs its answer. Until the returned function is called, nothing learns of the answer,
   * good or bad. It gives null when a new request is better: the credentials have changed, the answer is old, or the
   * network failed, which on a waking phone may have come back since.
   */
  getAhead<T = unknown>(url: string): () => Promise<AxiosResponse<T>> | null {
    const { session } = this;
    const elapsed = startStopwatch();
    let hasFailed = false;
    let accept = () => {};
    const wanted = new Promise<void>((resolve) => (accept = resolve));
    const instance = this.createInstance(async (config) => {
      const sending = this.transmit(config);
      sending.catch(() => (hasFailed = true));
      await Promise.allSettled([sending, wanted]);
      return this.accept(config, await sending);
    });
    const answer = instance.get<T>(url, this.bind());
    return () => {
      if (session.aborted || hasFailed || elapsed() > TIME_OUT) return null;
      accept();
      return answer;
    };
  }

  delete<T = unknown>(url: string, options?: RequestOptions, useCache = true): Promise<AxiosResponse<T>> {
    return this.change<T>({ method: 'delete', url }, options, useCache);
  }

  head(url: string, options?: RequestOptions, useCache = true): Promise<AxiosResponse> {
    return this.getInstance(useCache).head(url, this.bind(options));
  }

  /** The body is always serialised as JSON, even when it is a string. */
  put<T = unknown>(url: string, data?: unknown, options?: RequestOptions, useCache = true): Promise<AxiosResponse<T>> {
    return this.change<T>({ method: 'put', url, data }, options, useCache);
  }

  /** The body is always serialised as JSON, even when it is a string. */
  post<T = unknown>(url: string, data?: unknown, options?: RequestOptions, useCache = true): Promise<AxiosResponse<T>> {
    return this.change<T>({ method: 'post', url, data }, options, useCache);
  }

  getInstance(useCache: boolean): AxiosInstance {
    return useCache ? this.cachedInstance : this.uncachedInstance;
  }

  /** Repeated reads within a second share one answer. */
  get cachedInstance(): AxiosInstance {
    return (this.instances.cached ??= this.createInstance((config) => this.sendShared(config)));
  }

  get uncachedInstance(): AxiosInstance {
    return (this.instances.uncached ??= this.createInstance((config) => this.sendOverNetwork(config)));
  }

  addRequestSniffer(sniffer: RequestSniffer): void {
    this.requestSniffers.push(sniffer);
  }

  /** The sniffer sees every response, whatever its status. */
  addResponseSniffer(sniffer: ResponseSniffer): void {
    this.responseSniffers.push(sniffer);
  }

  resetCache(): void {
    this.repeatedReads.clear();
    this.responseCache.clear();
  }

  get agentString(): string {
    return toHeaderText(this.systemInfo.agentString);
  }

  getHeaders(): Record<string, string> {
    return {
      ...(this.token === null ? {} : { Authorization: `Basic ${this.token}` }),
      'Velantor-Agent': this.agentString,
      'Velantor-ClientSupportLevel': String(CURRENT_SUPPORT_LEVEL),
      'Velantor-GroupSupportLevel': String(GroupWorkoutSupportLevel),
      'Content-Type': 'application/json',
    };
  }

  configHeaders({ camelCase }: RequestOptions): Record<string, string> {
    return camelCase ? { 'Velantor-JsonFormat': 'camel-case' } : {};
  }

  /**
   * Sends a change. If its answer is lost, the change is sent again as soon as the connection has returned: by its id, the
   * web service gives the first answer again, and makes the change only once. One that knows no ids is not asked again.
   * The device also fetches what is true.
   */
  private async change<T>(
    request: AxiosRequestConfig,
    { isSentOnce = false, session = this.session, ...options }: RequestOptions = {},
    useCache: boolean,
  ): Promise<AxiosResponse<T>> {
    const wasOnline = this.online.isOnline;
    const changeId = isSentOnce ? undefined : crypto.randomUUID();
    const send = (limit: RequestOptions = {}) =>
      this.getInstance(useCache).request<T>({ ...request, ...this.bind({ ...options, ...limit, session }, changeId) });
    try {
      return await send();
    } catch (failure) {
      const { signal, timeout } = options;
      if (!isUnanswered(failure) || signal?.aborted) throw failure;
      void this.messageBus.publish({ type: MessageTypes.ChangeUnanswered });
      const isOutOfTime = axios.isAxiosError(failure) && isTimeOut(failure);
      // A caller with a time limit of its own has no time for a second attempt.
      if (!wasOnline || isSentOnce || (isOutOfTime && timeout !== undefined)) throw failure;
      await when(() => this.online.isOnline, { timeout: PATIENCE, signal }).catch(() => Promise.reject(failure));
      // Before the first answer after a start, any answer tells.
      if (!this.areChangeIdsKnown) await this.get('v1/ping', { session, signal, timeout: PATIENCE }).catch(() => null);
      if (!this.areChangeIdsKnown) throw failure;
      return send(isOutOfTime ? { timeout: PATIENCE } : {});
    }
  }

  private createInstance(transport: Transport): AxiosInstance {
    const instance = axios.create({
      baseURL: this.baseUrlProvider.get(),
      // Absolute URLs are refused, so that the credentials cannot be sent to another host.
      allowAbsoluteUrls: false,
      // No cookie is for the page, and looking for the XSRF cookie would block the page.
      withXSRFToken: false,
      timeout: TIME_OUT,
      transformRequest: (body: unknown) => JSON.stringify(body),
      adapter: async (config) => settle({ ...(await transport(withOwnHeaders(config))), config }),
    });
    instance.interceptors.request.use((options) => this.prepare(options));
    instance.interceptors.response.use(
      (response) => this.receive(response),
      (failure: unknown) => this.fail(failure),
    );
    return instance;
  }

  /**
   * The session is taken here, because the request is sent a moment later, and the credentials may change in between.
   */
  private bind({ session = this.session, ...options }: RequestOptions = {}, changeId?: string): AxiosRequestConfig {
    return { ...options, meta: { elapsed: startStopwatch(), session, changeId } };
  }

  private prepare(options: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
    options.meta?.session.throwIfAborted();
    console.debug(describe(options));
    for (const sniffer of this.requestSniffers) sniffer(options);
    const own = options.headers.toJSON();
    const changeId = options.meta?.changeId;
    options.headers = new AxiosHeaders({
      ...this.configHeaders(options),
      ...this.getHeaders(),
      ...(changeId && { [CHANGE_ID]: changeId }),
    }).set(own);
    return options;
  }

  private sendShared(config: InternalAxiosRequestConfig): Promise<AxiosResponse> {
    if (config.method !== 'get') return this.sendOverNetwork(config);
    const send: Transport = (shared) =>
      shared.cache
        ? this.responseCache.request(shared, (fresh) => this.sendOverNetwork(fresh), shared.forceUpdate)
        : this.sendOverNetwork(shared);
    return this.repeatedReads.request(config, send, config.forceUpdate);
  }

  private async sendOverNetwork(config: InternalAxiosRequestConfig): Promise<AxiosResponse> {
    return this.accept(config, await this.transmit(config));
  }

  /** This resolves for every status, because callers that share a response each validate it by their own options. */
  private async transmit(config: InternalAxiosRequestConfig): Promise<AxiosResponse> {
    const transport = axios.getAdapter(axios.defaults.adapter);
    const request = await this.compression.apply({ ...config, validateStatus: null });
    return whileMoving(request, transport, () => void this.online.checkConnection());
  }

  private accept(config: InternalAxiosRequestConfig, response: AxiosResponse): AxiosResponse {
    if (isForeignPage(response))
      throw new AxiosError('Another server has answered', AxiosError.ERR_NETWORK, config, response.request);
    this.areChangeIdsKnown ||= AxiosHeaders.from(response.headers as AxiosHeaders).has(LEVELS_MARK);
    this.compression.onAnswer(response);
    this.clockDrift.manageDrift(response);
    return response;
  }

  private receive(response: AxiosResponse): AxiosResponse {
    const { meta } = response.config;
    const isLate = meta?.session.aborted;
    if (meta) meta.duration = Math.round(meta.elapsed());
    console.debug(`${describe(response.config)} ${meta?.duration}ms`);
    forgetSecrets(response);
    for (const sniffer of this.responseSniffers) sniffer(response);
    // A sniffer may end the session because of this very answer, which its caller still gets.
    if (isLate) throw new SessionEnded();
    return response;
  }

  private fail(failure: unknown): never {
    if (axios.isAxiosError(failure)) {
      forgetSecrets(failure);
      if (isNetworkError(failure)) this.online.setConnectionAvailable(false);
      if (failure.response) {
        this.receive(failure.response);
        this.errorHandler.handle(failure);
      } else if (failure.config?.meta?.session.aborted) throw new SessionEnded();
    }
    throw failure;
  }
}

function describe({ method, url }: InternalAxiosRequestConfig): string {
  return `${method?.toUpperCase()} ${url}`;
}

/** The request gets a copy of the headers, because `forgetSecrets` later strips the originals. */
function withOwnHeaders(config: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  return { ...config, headers: new AxiosHeaders(config.headers) };
}

function settle(response: AxiosResponse): AxiosResponse {
  const { status, config, request } = response;
  if (!config.validateStatus || config.validateStatus(status)) return response;
  const code = status < 500 ? AxiosError.ERR_BAD_REQUEST : AxiosError.ERR_BAD_RESPONSE;
  throw new AxiosError(`Request failed with status code ${status}`, code, config, request, response);
}
