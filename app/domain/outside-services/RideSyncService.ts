/*
 * Holds which outside services the rider has connected, as last answered by the web service. A
 * fetch converts the server's names into enum values and publishes them together with a failure
 * flag. Disconnecting posts the choice about the data and then fetches again, so the list comes
 * from the server and is not edited locally.
 */
import { HttpClient } from '@app/api/HttpClient';
import { SessionEnded } from '@app/api/transport/failureKinds';
import { inject } from '@app/core/container/inject';
import { IntegrationTokenType } from '@app/core/enumerations';
import { action, makeObservable, observable, observableRef } from 'mobx';

const PATH = '/api/ride-sync';

/** What becomes of the data that a service has delivered when it is disconnected. */
export enum DataDispositionChoice {
  Keep = 'keep',
  Delete = 'delete',
}

export interface RideSyncState {
  readonly connectedProviders: readonly IntegrationTokenType[];
  readonly mustAcceptGarminDisclaimer: boolean;
}

interface RideSyncModel {
  readonly ConnectedProviders?: readonly string[] | null;
  readonly MustAcceptGarminDisclaimer: boolean;
}

/**
 * The entries of a numeric enum include reverse ones such as '1' to 'Strava'. Their values are
 * strings, so the number filter below drops them, along with the undefined of unknown names.
 */
const PROVIDERS = new Map(Object.entries(IntegrationTokenType));

export function rideSyncStateFromServer(model: RideSyncModel): RideSyncState {
  const providers = (model.ConnectedProviders ?? []).map((name) => PROVIDERS.get(name));
  return {
    connectedProviders: providers.filter((provider) => typeof provider === 'number'),
    mustAcceptGarminDisclaimer: model.MustAcceptGarminDisclaimer,
  };
}

/** Which outside services the member has connected. They are connected on the website. Observable. */
export class RideSyncService {
  static readonly belongsToRider = true;

  /** Null until a fetch has answered, and after one that failed. */
  rideSyncState: RideSyncState | null = null;
  hasFailed = false;

  constructor(private readonly client = inject(HttpClient)) {
    makeObservable<this, 'show'>(this, { rideSyncState: observableRef, hasFailed: observable, show: action });
  }

  isProviderConnected(provider: IntegrationTokenType): boolean {
    return this.rideSyncState?.connectedProviders.includes(provider) ?? false;
  }

  /** Never rejects. */
  async fetchRideSyncState(): Promise<void> {
    // Clears an earlier failure but keeps the old list on display until the answer arrives.
    this.show(this.rideSyncState);
    try {
      const answer = await this.client.get<RideSyncModel>(PATH, {}, false);
      this.show(rideSyncStateFromServer(answer.data));
    } catch (failure) {
      // The end of a session is not shown as a failure, and the state stays as it was.
      if (failure instanceof SessionEnded) return;
      console.debug('Error fetching activity sync state');
      this.show(null, true);
    }
  }

  async disconnectProvider(provider: IntegrationTokenType, choice: DataDispositionChoice): Promise<void> {
    await this.client.post(`${PATH}/${provider}/disconnect?dataDispositionChoice=${choice}`, {});
    // Reached only when the post succeeded; a rejected post leaves the state untouched. If this
    // fetch fails, the disconnection still resolves, with a null state and hasFailed set.
    await this.fetchRideSyncState();
  }

  /**
   * Both fields change within one action, so observers do not react to a new state paired with an
   * old flag.
   */
  private show(state: RideSyncState | null, hasFailed = false): void {
    this.rideSyncState = state;
    this.hasFailed = hasFailed;
  }
}
