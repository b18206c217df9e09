export interface NetworkState {
  /** Absent while the machine doesn't know. */
  readonly isConnected?: boolean | null;
}

export type NetworkListener = (state: NetworkState) => void;

/** Whether the machine has a network. Servers may be out of reach all the same. */
export interface NetworkInfo {
  fetch(): Promise<NetworkState>;
  /** Returns a function that unsubscribes. */
  addEventListener(listener: NetworkListener): () => void;
}
