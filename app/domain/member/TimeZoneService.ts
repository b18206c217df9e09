/*
 * Fetches the selectable time zones from the web service and keeps them for observers. The
 * endpoint turns the answer's field names into the ones used here, and the service stores the list
 * beside a status and an error text. Callers start the load and then watch those fields, because a
 * failure ends up there and not in a rejected promise.
 */
import { Endpoint, listOf } from '@app/api/Endpoint';
import { inject } from '@app/core/container/inject';
import { AsyncStatus } from '@app/core/enumerations';
import { makeObservable, observable, observableRef, runInAction } from 'mobx';

export interface Timezone {
  readonly displayName: string;
  readonly tzdbIdentifier: string;
}

export class TimeZoneEndpoint extends Endpoint {
  readonly path = 'v1/timezones';

  async get(signal?: AbortSignal): Promise<Timezone[]> {
    const answer = await this.client.get<{ DisplayName: string; TzdbIdentifier: string }[]>(this.path, { signal });
    return listOf(answer).map((zone) => ({ displayName: zone.DisplayName, tzdbIdentifier: zone.TzdbIdentifier }));
  }
}

/** The time zones that a member can choose from. Observable. */
export class TimeZoneService {
  static readonly singleton = true;

  timezones: readonly Timezone[] = [];
  status = AsyncStatus.None;
  /** Why the last load failed. */
  error = '';

  constructor(private readonly endpoint = inject(TimeZoneEndpoint)) {
    makeObservable(this, { timezones: observableRef, status: observable, error: observable });
  }

  /** Loads the list unless it is there. Never rejects. */
  async initialize(): Promise<void> {
    // A failed load leaves the list empty, so a later call asks the web service again, while a
    // filled list is never refreshed.
    if (this.timezones.length > 0) return;
    this.set({ status: AsyncStatus.Pending, error: '' });
    try {
      this.set({ timezones: await this.endpoint.get(), status: AsyncStatus.Success });
    } catch (failure) {
      this.set({ status: AsyncStatus.Error, error: failure instanceof Error ? failure.message : String(failure) });
    }
  }

  private set(state: Partial<Pick<TimeZoneService, 'timezones' | 'status' | 'error'>>): void {
    // One action sets all the fields together, so no observer sees the new list with the old
    // status.
    runInAction(() => Object.assign(this, state));
  }
}
