/*
 * Keeps one connection to the streaming room and sends the events of the ride through it. `start`
 * connects, the state changes reported by the service lead from the lobby into the room, and the
 * join settles the promise that `start` waits on. When the device comes back online, a throttled
 * request drops the old connection and goes the same way again. `stop` ends the watchers and the
 * connection for good.
 */
import type { OnlineService } from '@app/api/OnlineService';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import type { UniqueInstanceId } from '@app/data/services/UniqueInstanceId';
import type { MemberService } from '@app/domain/member/MemberService';
import {
  ALREADY_JOINED,
  type ClientState,
  type PeerError,
  type Realtime,
  type RealtimeClient,
} from '@platform/realtime/Realtime';
import { action, autorun, makeObservable, observable, reaction } from 'mobx';
import { asyncScheduler, Subject, Subscription, throttleTime } from 'rxjs';

/** The messaging service's own ports, which a network has to let through. */
export const PHOTON_SOCKET_PORTS = [19090, 19091, 19092, 19093] as const;

const EMPTY_ROOM_LIVE_TIME = 60_000;
/** While the network keeps dropping and returning, there is at most one new connection in this many milliseconds. */
const REJOIN_WINDOW = 2500;

export interface StreamingSettings {
  readonly appId: string;
  readonly appVersion: string;
  readonly region: string;
  readonly room: string;
  /** The milliseconds for which the room keeps the place of a rider who has lost the connection. */
  readonly timeToLive: number;
  readonly interestGroup: number;
}

export interface StreamingServices {
  readonly realtime: Realtime;
  readonly members: Pick<MemberService, 'current'>;
  readonly online: Pick<OnlineService, 'isOnline'>;
  readonly systemInfo: Pick<SystemInfoProvider, 'gitCommitHash' | 'appVersion'>;
  readonly instanceId: Pick<UniqueInstanceId, 'id' | 'init'>;
  readonly logger: ITaggedLogger;
}

export class PhotonError extends Error {
  override readonly name = 'PhotonError';

  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/** Joins the streaming room for one ride, and again when the internet returns. Call `start` only once. Observable. */
export class SoloStreamingPhotonClient {
  connected = false;
  joinedLobby = false;

  private readonly client: RealtimeClient;
  private readonly watchers = new Subscription();
  private readonly rejoinRequests = new Subject<void>();
  private state: ClientState = 'Uninitialized';
  /**
   * True from the return of the internet until the room is joined or the client stopped. A delayed
   * request that finds it false does nothing.
   */
  private isReconnecting = false;
  /**
   * Set while `start` waits for the room and cleared once it is settled, so later joins and
   * refusals no longer touch it.
   */
  private pendingStart: { resolve(): void; reject(failure: PhotonError): void } | null = null;

  constructor(
    private readonly services: StreamingServices,
    private readonly settings: StreamingSettings,
  ) {
    // The private methods have to be named in the type argument, because TypeScript does not
    // accept them as keys otherwise.
    makeObservable<this, 'onStateChange' | 'onOnlineChange'>(this, {
      connected: observable,
      joinedLobby: observable,
      stop: action,
      onStateChange: action,
      onOnlineChange: action,
    });
    const { realtime, members, online } = services;
    this.client = realtime.createClient(settings.appId, settings.appVersion);
    this.client.listener = {
      onStateChange: (state) => this.onStateChange(state),
      onJoinRoom: (name, createdByMe) => this.onJoinRoom(name, createdByMe),
      onOperationResponse: (code, message) => this.onOperationResponse(code, message),
      onError: (error, message) => this.onError(error, message),
    };
    this.client.setActorName(members.current?.username ?? '');
    this.setActorProperty('memberId', members.current?.id ?? null);
    // The FTP is sent again whenever it changes during the ride, while name and member id are read
    // once.
    this.watchers.add(autorun(() => this.setActorProperty('ftp', members.current?.ftp ?? null)));
    this.watchers.add(
      reaction(
        () => online.isOnline,
        (isOnline) => this.onOnlineChange(isOnline),
      ),
    );
    // The first request passes at once and the last one within the window passes at its end.
    // Returns at 0, 1000 and 2000 ms thus give attempts at 0 and 2500 ms, and the last return is
    // not lost.
    this.watchers.add(
      this.rejoinRequests
        .pipe(throttleTime(REJOIN_WINDOW, asyncScheduler, { leading: true, trailing: true }))
        .subscribe(() => this.rejoin()),
    );
  }

  /** Settles when the room has been joined for the first time. */
  async start(): Promise<void> {
    const { instanceId } = this.services;
    this.log('Streaming starting...');
    await instanceId.init();
    // `stop` may have been called while the id was being loaded. The closed watchers tell, and no
    // connection is opened for a ride that is over.
    if (this.watchers.closed) return;
    this.client.setUserId(instanceId.id);
    await new Promise<void>((resolve, reject) => {
      // Stored before connecting, so that an answer that comes during `connect` already finds it.
      this.pendingStart = { resolve, reject };
      this.connect();
    });
    this.log('Streaming started');
  }

  /**
   * The watchers go first so that no rejoin can follow, and the listener goes before the
   * disconnect so that the state changes it causes are no longer handled.
   */
  stop(): void {
    this.log('Streaming stopping...');
    this.watchers.unsubscribe();
    this.client.listener = null;
    this.isReconnecting = this.connected = false;
    this.client.disconnect();
    this.log('Streaming stopped');
  }

  /** Events are dropped while the client is not in the room, because readings are useless when they are late. */
  send(code: number, payload: object): void {
    const { client, settings } = this;
    // `actorNr` comes last and would win over a key of the same name in the payload: `{ t: 2 }`
    // from actor 7 goes out as `{ t: 2, actorNr: 7 }`.
    if (client.isJoinedToRoom) client.raiseEvent(code, { ...payload, actorNr: client.actorNr }, settings.interestGroup);
  }

  setActorProperty(name: string, value: string | number | null): void {
    this.client.setActorProperty(name, value);
  }

  private connect(): void {
    if (this.client.connectToRegionMaster(this.settings.region)) return;
    this.services.logger.logWithIndexing('Unable to connect to Photon', this.client.nameServerAddress);
  }

  private joinRoom(rejoin: boolean): void {
    this.client.joinRoom(this.settings.room, {
      rejoin,
      createIfNotExists: true,
      suspendedPlayerLiveTime: this.settings.timeToLive,
      emptyRoomLiveTime: EMPTY_ROOM_LIVE_TIME,
    });
  }

  private rejoin(): void {
    // Checked again here because a request can be up to 2.5 seconds old, and by then the room may
    // be joined or the internet gone again.
    if (!this.isReconnecting || !this.services.online.isOnline) return;
    this.client.disconnect();
    this.connect();
  }

  private onOnlineChange(isOnline: boolean): void {
    if (isOnline) {
      this.log('Local client reconnected to internet');
      this.isReconnecting = true;
      this.rejoinRequests.next();
    } else {
      this.log('Local client disconnected from internet');
      // Just the flag changes here; the old connection is dropped in `rejoin`, once the internet
      // is back.
      this.connected = false;
    }
  }

  private onStateChange(state: ClientState): void {
    this.log('onStateChange', `${this.state} -> ${state}`);
    this.state = state;
    if (state === 'JoinedLobby') {
      this.joinedLobby = true;
      // Each connection first asks for a new place, even after a dropout. If the old place is
      // still held, `onOperationResponse` repeats the join as a rejoin.
      this.joinRoom(false);
    } else if (state === 'Joined') {
      this.isReconnecting = false;
      this.connected = true;
    } else if (state !== 'Error') {
      // An 'Error' state leaves `connected` as it was; any other state outside the room clears it.
      this.connected = false;
    }
  }

  private onJoinRoom(name: string, createdByMe: boolean): void {
    const { gitCommitHash, appVersion } = this.services.systemInfo;
    this.pendingStart?.resolve();
    this.pendingStart = null;
    this.log(
      `Joined room ${name}, createdByMe: ${createdByMe}, gitCommitHash: ${gitCommitHash}, appVersion: ${appVersion}`,
    );
    // The rider only sends, so the client leaves every interest group.
    this.client.changeGroups([], null);
  }

  private onOperationResponse(errorCode: number, message: string): void {
    // Zero and negative codes count as success.
    if (errorCode <= 0) return;
    if (errorCode === ALREADY_JOINED) return this.joinRoom(true);
    this.pendingStart?.reject(new PhotonError(errorCode, message));
    this.pendingStart = null;
  }

  private onError({ code, kind }: PeerError, message: string): void {
    this.log('onError', code, message);
    // Errors of kind 'other' are logged and the connection is kept.
    if (kind !== 'other') this.client.disconnect();
  }

  private log(...values: unknown[]): void {
    this.services.logger.logWithoutIndexing(...values);
  }
}
