/** A note for developers. */
export interface DevMessage {
  readonly title: string;
  readonly text: string;
}

type ListedMessage = DevMessage & { readonly id: number };
type Listener = (messages: ListedMessage[]) => void;

const LIFETIME = 5000;

/** Holds the notes that running code posts for developers. Each note expires after a few seconds. */
class DevMessageService {
  list: readonly ListedMessage[] = [];
  private nextId = 0;
  private readonly listeners = new Set<Listener>();

  async add(message: DevMessage, lifetime = LIFETIME): Promise<void> {
    const id = this.nextId;
    this.nextId += 1;
    this.change([...this.list, { ...message, id }]);
    setTimeout(() => this.removeMessage(id), lifetime);
  }

  removeMessage(id: number): void {
    this.change(this.list.filter((message) => message.id !== id));
  }

  async clear(): Promise<void> {
    this.change([]);
  }

  /** The listener gets a list of its own, at once and after every change. */
  subscribe(listener: Listener): () => void {
    this.listeners.add(listener);
    listener([...this.list]);
    return () => this.listeners.delete(listener);
  }

  private change(list: readonly ListedMessage[]): void {
    this.list = list;
    for (const listener of this.listeners) listener([...list]);
  }
}

export const devMessageService = new DevMessageService();
