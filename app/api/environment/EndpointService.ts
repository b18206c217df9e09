import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import { SecureStoreType } from '@app/core/system/platformTokens';
import { makeAutoObservable, runInAction } from 'mobx';
import * as configuration from '../configuration';

/** Tells whether the signed-in member is an administrator. */
export const IsAdministratorType = Token.for<() => boolean>('IsAdministrator');

/** The device-wide setting that tells from which environment the local catalogue tables were filled. */
export const ENDPOINT_GLOBAL_SETTING_KEY = 'http.client.api.endpoint';
const STORE_KEY = 'endpointOverrideName';
const PRODUCTION = 'Prod';

/** The environment of the web service that an administrator chose for this device. Observable. */
export class EndpointService {
  static readonly singleton = true;

  /** Production has no address of its own here: the one of the build applies. */
  readonly endpointMap: ReadonlyMap<string, string | null> = new Map([
    [PRODUCTION, null],
    ['Prod .Net Core', configuration.PROD_CORE_ENDPOINT],
    ['Beta01', configuration.BETA01_ENDPOINT],
    ['Beta02', configuration.BETA02_ENDPOINT],
    ['Beta03', configuration.BETA03_ENDPOINT],
    ['Beta04', configuration.BETA04_ENDPOINT],
    ['Beta05', configuration.BETA05_ENDPOINT],
    ['Dev01', configuration.DEV01_ENDPOINT],
    ['Dev02', configuration.DEV02_ENDPOINT],
    ['Dev03', configuration.DEV03_ENDPOINT],
    ['Dev04', configuration.DEV04_ENDPOINT],
    ['Dev05', configuration.DEV05_ENDPOINT],
    ['Dev06', configuration.DEV06_ENDPOINT],
    ['Local', configuration.LOCAL_ENDPOINT],
  ]);

  /** Undefined until the stored choice has been read. */
  private _override: string | null | undefined = undefined;

  constructor(
    private readonly store = inject(SecureStoreType),
    // This is resolved lazily to break a cycle: the member service needs the HTTP client, which needs this class.
    private readonly isAdministrator = inject.lazy(IsAdministratorType),
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get overrides(): string[] {
    return [...this.endpointMap.keys()];
  }

  get override(): string | null {
    return this._override ?? null;
  }

  get endpointOverride(): string | null {
    return this.endpointMap.get(this.override ?? PRODUCTION) ?? null;
  }

  async init(): Promise<void> {
    if (this._override !== undefined) return;
    const name = await this.get();
    if (name === null || (name !== PRODUCTION && this.endpointMap.has(name))) this.keep(name);
    else void this.clear();
  }

  /** Resolves with whether the choice was taken and kept. Requests use it from the next start on. */
  async set(name: string): Promise<boolean> {
    if (!this.isAdministrator()()) return false;
    if (name === PRODUCTION) return this.clear();
    return this.change(`setValue ${STORE_KEY} ${name}`, name, () => this.store.set(STORE_KEY, name));
  }

  clear(): Promise<boolean> {
    return this.change(`clearValue ${STORE_KEY}`, null, () => this.store.remove(STORE_KEY));
  }

  async get(): Promise<string | null> {
    try {
      return await this.store.get(STORE_KEY);
    } catch {
      return null;
    }
  }

  private async change(description: string, name: string | null, write: () => Promise<void>): Promise<boolean> {
    try {
      await write();
    } catch (failure) {
      console.debug(description, failure);
      return false;
    }
    this.keep(name);
    return true;
  }

  private keep(name: string | null): void {
    runInAction(() => (this._override = name));
  }
}
