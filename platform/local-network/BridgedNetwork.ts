import type { BrowsingEvents, ConnectionEvents, LocalNetwork, TcpConnection, TrainerAddress } from './LocalNetwork';

interface Conversation {
  onReady(): void;
  onText?(text: string): void;
  onData?(chunk: Uint8Array): void;
  onClose(reason: string): void;
}

/** Reaches the local network through the bridge of the process that served the page. */
export class BridgedNetwork implements LocalNetwork {
  browse(token: string, events: BrowsingEvents): () => void {
    const { destroy } = converse(
      { token },
      {
        onReady: () => events.onStart(),
        onText: (text) => events.onResolved(JSON.parse(text)),
        onClose: (reason) => events.onStop(reason),
      },
    );
    return destroy;
  }

  connect(token: string, { address, port }: TrainerAddress, events: ConnectionEvents): TcpConnection {
    return converse(
      { token, trainer: { address, port } },
      {
        onReady: () => events.onConnect(),
        onData: (chunk) => events.onData(chunk),
        onClose: (reason) => events.onClose(reason),
      },
    );
  }
}

/** The request travels as the first message, because an address would put its token into the logs of proxies. */
function converse(request: object, conversation: Conversation): TcpConnection {
  const socket = new WebSocket(`${location.origin.replace(/^http/, 'ws')}/bridge`);
  let isReady = false;
  socket.binaryType = 'arraybuffer';
  socket.onopen = () => socket.send(JSON.stringify(request));
  socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    if (typeof data !== 'string') return conversation.onData?.(new Uint8Array(data));
    if (isReady) return conversation.onText?.(data);
    isReady = true;
    conversation.onReady();
  };
  // The error event carries no details, and the close event follows it.
  socket.onerror = () => {};
  socket.onclose = ({ code }) => conversation.onClose(`The bridge closed with code ${code}`);
  return {
    write(bytes) {
      if (isReady && socket.readyState === socket.OPEN) socket.send(bytes.slice());
    },
    destroy() {
      socket.onmessage = socket.onclose = null;
      // The browser reports a WebSocket that is closed while it opens as a failure.
      if (socket.readyState === socket.CONNECTING) socket.onopen = () => socket.close();
      else socket.close();
    },
  };
}
