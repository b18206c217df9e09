import { type IncomingMessage, STATUS_CODES } from 'node:http';
import { connect } from 'node:net';
import type { Duplex } from 'node:stream';
import { createWebSocketStream, type RawData, type WebSocket, WebSocketServer } from 'ws';
import type { Accounts } from '../accounts/Accounts';
import { integer, orNull, record, text } from '../server/input';
import { isFromOwnPage } from '../server/sharing';
import type { TrainerFinder } from './TrainerFinder';

const PATH = '/bridge';
const LONGEST_MESSAGE = 4096;
/** Milliseconds that a page has for its request, and a trainer for accepting the connection. */
const PATIENCE = 10_000;

/** The codes with which the bridge closes a WebSocket. */
export enum BridgeRefusal {
  Malformed = 4400,
  NotSignedIn = 4401,
  NotAnnounced = 4403,
  Unreachable = 4502,
}

const readRequest = record({
  token: text(LONGEST_MESSAGE),
  trainer: orNull(record({ address: text(), port: integer(1, 65_535) })),
});

/**
 * Gives the application's page what a browser lacks: zeroconf and TCP. The first message on a WebSocket is the page's
 * request as JSON, with the rider's token. Without a `trainer`, the bridge answers "ready" and then sends each
 * announcement as JSON. With one, it answers "ready" once it has connected, and passes bytes both ways from then on.
 */
export class Bridge {
  private readonly server = new WebSocketServer({ noServer: true, maxPayload: LONGEST_MESSAGE });

  constructor(
    private readonly accounts: Accounts,
    private readonly finder: TrainerFinder,
    private readonly publicHost?: string,
  ) {}

  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    if (request.url !== PATH) return turnAway(socket, 404);
    // A browser lets any site open a WebSocket to any address, so the origin is checked here.
    if (!isFromOwnPage(request, this.publicHost)) return turnAway(socket, 403);
    this.server.handleUpgrade(request, socket, head, (page) => this.welcome(page, request));
  }

  stop(): void {
    for (const page of this.server.clients) page.terminate();
    this.finder.stop();
  }

  private welcome(page: WebSocket, request: IncomingMessage): void {
    const impatience = setTimeout(() => page.terminate(), PATIENCE);
    page.on('error', () => page.terminate());
    page.once('close', () => clearTimeout(impatience));
    page.once('message', (message) => {
      clearTimeout(impatience);
      this.serve(page, request, message).catch(() => page.close(BridgeRefusal.Malformed));
    });
  }

  private async serve(page: WebSocket, request: IncomingMessage, message: RawData): Promise<void> {
    const { token, trainer } = readRequest(Buffer.isBuffer(message) && JSON.parse(message.toString()));
    if ((await this.accounts.identify(token, request)) === null) return page.close(BridgeRefusal.NotSignedIn);
    if (page.readyState !== page.OPEN) return;
    if (!trainer) return this.browse(page);
    if (this.finder.isAnnounced(trainer.address, trainer.port)) return relay(page, trainer.address, trainer.port);
    // After a restart during a ride, the service does not know the trainer yet. It asks now, so that the page's next
    // attempt succeeds.
    this.finder.ask();
    page.close(BridgeRefusal.NotAnnounced);
  }

  private browse(page: WebSocket): void {
    page.send('ready');
    const stopWatching = this.finder.watch((trainer) => page.send(JSON.stringify(trainer)));
    page.once('close', stopWatching);
  }
}

function relay(page: WebSocket, host: string, port: number): void {
  const trainer = connect({ host, port, noDelay: true, timeout: PATIENCE });
  trainer.once('timeout', () => trainer.destroy());
  trainer.on('error', () => page.close(BridgeRefusal.Unreachable));
  trainer.once('close', () => page.close(BridgeRefusal.Unreachable));
  page.once('close', () => trainer.destroy());
  trainer.once('connect', () => {
    trainer.setTimeout(0);
    page.send('ready');
    const stream = createWebSocketStream(page).on('error', () => trainer.destroy());
    trainer.pipe(stream).pipe(trainer);
  });
}

function turnAway(socket: Duplex, status: number): void {
  socket.on('error', () => socket.destroy());
  socket.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nConnection: close\r\n\r\n`, () => socket.destroy());
}
