export interface TrainerAddress {
  readonly address: string;
  readonly port: number;
}

export interface AnnouncedTrainer extends TrainerAddress {
  readonly name: string;
}

export interface BrowsingEvents {
  onStart(): void;
  /** A trainer is reported each time it announces itself. */
  onResolved(trainer: AnnouncedTrainer): void;
  /** The search could not begin, or has ended by itself. */
  onStop(reason: string): void;
}

export interface ConnectionEvents {
  onConnect(): void;
  /** A chunk is any stretch of the stream, whatever the trainer meant as one message. */
  onData(chunk: Uint8Array): void;
  /** The connection could not be made, or has ended by itself. */
  onClose(reason: string): void;
}

export interface TcpConnection {
  /** Bytes are dropped unless the connection is open. */
  write(bytes: Uint8Array): void;
  /** No event follows. */
  destroy(): void;
}

/** Zeroconf and TCP, for trainers only. The token proves that a rider is signed in. Events are never synchronous. */
export interface LocalNetwork {
  /** Searches until the returned function is called. No event follows that call. */
  browse(token: string, events: BrowsingEvents): () => void;
  connect(token: string, trainer: TrainerAddress, events: ConnectionEvents): TcpConnection;
}
