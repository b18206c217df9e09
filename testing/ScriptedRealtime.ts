/*
 * Plays both the messaging service and its client, as createClient returns the object itself. The
 * state goes from Connecting through JoinedLobby to Joined, and each change is told to the
 * listener. Connecting and joining finish in a microtask, after the caller's current code.
 */
import {
  ALREADY_JOINED,
  type ClientState,
  type JoinOptions,
  type Realtime,
  type RealtimeClient,
  type RealtimeListener,
} from '@platform/realtime/Realtime';

/** A messaging service with room for one client. It answers asynchronously, and keeps the place of an actor who left. */
export class ScriptedRealtime implements Realtime, RealtimeClient {
  listener: RealtimeListener | null = null;
  readonly nameServerAddress = 'scripted';
  readonly actorNr = 7;
  readonly actor: Record<string, string | number | null> = {};
  readonly joins: (JoinOptions & { readonly name: string })[] = [];
  readonly events: { readonly code: number; readonly payload: object; readonly interestGroup: number }[] = [];
  connections = 0;
  /** The error code with which every join is refused. */
  refusal: number | null = null;

  private state: ClientState = 'Uninitialized';
  /**
   * Set by the first successful join and kept through disconnect, so a later join without rejoin
   * gets ALREADY_JOINED.
   */
  private holdsPlace = false;

  get isJoinedToRoom(): boolean {
    return this.state === 'Joined';
  }

  createClient(): RealtimeClient {
    return this;
  }

  setUserId(userId: string): void {
    this.actor.userId = userId;
  }

  setActorName(name: string): void {
    this.actor.name = name;
  }

  setActorProperty(name: string, value: string | number | null): void {
    this.actor[name] = value;
  }

  connectToRegionMaster(): boolean {
    this.connections++;
    this.enter('Connecting');
    // The state is checked again because disconnect may have come in between.
    queueMicrotask(() => this.state === 'Connecting' && this.enter('JoinedLobby'));
    return true;
  }

  joinRoom(name: string, options: JoinOptions): void {
    this.joins.push({ name, ...options });
    queueMicrotask(() => {
      if (this.state !== 'JoinedLobby') return;
      // A set refusal goes before the check of the place. Either way the state stays JoinedLobby,
      // so another join can follow.
      const refusal = this.refusal ?? (this.holdsPlace && !options.rejoin ? ALREADY_JOINED : null);
      if (refusal !== null) return this.listener?.onOperationResponse(refusal, 'Refused');
      this.holdsPlace = true;
      // Comes before onJoinRoom, so the listener can raise events from there.
      this.enter('Joined');
      this.listener?.onJoinRoom(name, !options.rejoin);
    });
  }

  changeGroups(): void {}

  raiseEvent(code: number, payload: object, interestGroup: number): void {
    if (!this.isJoinedToRoom) throw new Error('An event was raised outside a room.');
    this.events.push({ code, payload, interestGroup });
  }

  disconnect(): void {
    this.enter('Disconnected');
  }

  private enter(state: ClientState): void {
    this.state = state;
    this.listener?.onStateChange(state);
  }
}
