/** A hosted messaging service, in whose rooms actors raise events for each other. */
export interface Realtime {
  createClient(appId: string, appVersion: string): RealtimeClient;
}

export type ClientState = 'Uninitialized' | 'Connecting' | 'JoinedLobby' | 'Joined' | 'Disconnected' | 'Error';

/** The error code of a join while the room still keeps this actor's place. */
export const ALREADY_JOINED = 1;

export interface PeerError {
  readonly code: number;
  /** The first three can come from the name server, the master server or the room's server, and end the link. */
  readonly kind: 'error' | 'connectFailed' | 'timeout' | 'other';
}

export interface JoinOptions {
  readonly createIfNotExists: boolean;
  /** Takes the place that the room has kept. */
  readonly rejoin: boolean;
  /** Both are in milliseconds. */
  readonly suspendedPlayerLiveTime: number;
  readonly emptyRoomLiveTime: number;
}

export interface RealtimeListener {
  onStateChange(state: ClientState): void;
  onJoinRoom(name: string, createdByMe: boolean): void;
  /** An error code above 0 means that the operation failed. */
  onOperationResponse(errorCode: number, message: string): void;
  onError(error: PeerError, message: string): void;
}

export interface RealtimeClient {
  listener: RealtimeListener | null;
  readonly nameServerAddress: string;
  readonly isJoinedToRoom: boolean;
  /** The local actor's number in the room. */
  readonly actorNr: number;
  setUserId(id: string): void;
  setActorName(name: string): void;
  setActorProperty(name: string, value: string | number | null): void;
  /** Returns false when the attempt cannot start. An attempt that succeeds ends in the lobby. */
  connectToRegionMaster(region: string): boolean;
  joinRoom(name: string, options: JoinOptions): void;
  /** An empty list stands for all groups, and null for none. */
  changeGroups(leave: readonly number[] | null, add: readonly number[] | null): void;
  raiseEvent(code: number, payload: object, interestGroup: number): void;
  disconnect(): void;
}

/** This build has no messaging service. Its clients say that they cannot connect, so nothing leaves the device. */
export const unavailableRealtime: Realtime = {
  createClient: () => ({
    listener: null,
    nameServerAddress: '(no messaging service is configured)',
    isJoinedToRoom: false,
    actorNr: -1,
    connectToRegionMaster: () => false,
    setUserId() {},
    setActorName() {},
    setActorProperty() {},
    joinRoom() {},
    changeGroups() {},
    raiseEvent() {},
    disconnect() {},
  }),
};
