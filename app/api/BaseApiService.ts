import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { makeObservable, observable, runInAction } from 'mobx';
import { SessionEnded } from './transport/failureKinds';

export enum ApiStatus {
  None = 0,
  Success = 1,
  Error = 2,
}

export interface ApiRequest<Result> {
  readonly request: () => Promise<Result>;
  readonly onSuccess?: (result: Result) => void;
  readonly onError?: () => void;
}

/** The base of services that send a rider's edit and tell how it ended. Observable. */
export abstract class BaseApiService {
  isPending = false;
  /** How the last request ended. */
  status = ApiStatus.None;

  constructor() {
    makeObservable(this, { isPending: observable, status: observable });
  }

  /** A failure rejects with a message that a form can show. */
  async makeRequest<Result>({ request, onSuccess, onError }: ApiRequest<Result>): Promise<Result> {
    runInAction(() => (this.isPending = true));
    const result = await request().catch((failure: unknown) => {
      logFailure('An edit was not saved', failure);
      // After another sign-in the error is not shown, because the edit was not that rider's.
      this.finish(ApiStatus.Error, failure instanceof SessionEnded ? undefined : onError);
      throw new Error(tStr('Request failed'), { cause: failure });
    });
    this.finish(ApiStatus.Success, () => onSuccess?.(result));
    return result;
  }

  private finish(status: ApiStatus, tell?: () => void): void {
    runInAction(() => {
      this.status = status;
      this.isPending = false;
      tell?.();
    });
  }
}
