import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Accounts } from './accounts/Accounts';
import { allResources } from './allResources';
import { Api } from './Api';
import { Bridge } from './bridge/Bridge';
import { TrainerFinder, type ZeroconfOptions } from './bridge/TrainerFinder';
import { followCatalogue } from './plans/followCatalogue';
import { addSampleRiders } from './sample/addSampleRiders';
import { PUBLISHED_PASSWORDS } from './sample/sampleRiders';
import { type Fault, Faults } from './server/Faults';
import { readBody } from './server/readBody';
import { Refusal } from './server/Resource';
import { Router } from './server/Router';
import { isAskedByOwnName, isFromKnownPage, protect } from './server/sharing';
import { StaticFiles } from './server/StaticFiles';
import { Store, type UnusableDataFile } from './store/Store';

/**
 * An idle connection stays open this many milliseconds. With Node's five seconds, a process that has been busy for
 * longer closes the connection just as the next request is sent on it, and that request fails.
 */
const KEEP_ALIVE = 120_000;

const HOST = '127.0.0.1';
const API = '/api/';
const FAULTS = '/test/faults';
const UNKNOWN_NAME =
  'A request under an unknown name was refused. If it came through your own proxy, start again with PUBLIC_HOST set to its name.';

export interface ServiceOptions {
  /** By default any free port. */
  readonly port?: number;
  /** Without one, nothing outlives the service. */
  readonly dataFile?: string;
  /** Called when another data file has taken the place of this one. The service can then only be started again. */
  readonly onExchange?: (reason: UnusableDataFile) => void;
  /** Where an HTTPS proxy offers the service to other machines, as `readPublicHost` gives it. */
  readonly publicHost?: string;
  /** Gives the first sample rider sixteen weeks of training when the account is made, which takes a few seconds. */
  readonly withHistory?: boolean;
  /** Where the first sample rider lives. */
  readonly riderZone?: string;
  /** The built application. */
  readonly staticFolder?: string;
  /** Lets a browser journey set faults over HTTP: PUT /test/faults with {path, ...fault}, DELETE to end them all. */
  readonly acceptsFaults?: boolean;
  /** Lets the bridge look for trainers on the network. Without it, none is found and nothing leaves this machine. */
  readonly zeroconf?: ZeroconfOptions;
  readonly log?: (line: string) => void;
}

export interface RunningService {
  /** The address of the application's pages. */
  readonly address: string;
  /** What the paths of the web service are relative to. */
  readonly apiAddress: string;
  readonly port: number;
  readonly accounts: Accounts;
  readonly data: Store;
  readonly faults: Faults;
  /** By member: the passwords that this start has made. */
  readonly newPasswords: ReadonlyMap<number, string>;
  stop(): Promise<void>;
}

type Answering = (request: IncomingMessage, response: ServerResponse) => Promise<void>;

export async function startService(options: ServiceOptions = {}): Promise<RunningService> {
  let answer: Answering = async (_request, response) => end(response, 503);
  const server = createServer({ keepAliveTimeout: KEEP_ALIVE }, (request, response) => {
    answer(request, response).catch((failure: unknown) => {
      // The caller has left, or has sent something that is no request.
      if (response.headersSent) response.destroy();
      else end(response, failure instanceof Refusal ? failure.status : 400);
    });
  });
  // The port comes before the data: a second service on it must not touch what the first one keeps.
  const port = await listen(server, options.port ?? 0);
  try {
    const data = new Store(options.dataFile, options.onExchange);
    const accounts = new Accounts(data);
    addSampleRiders(data, accounts, options.withHistory ?? false, options.riderZone);
    followCatalogue(data, accounts);
    const newPasswords = await accounts.replacePasswords(options.publicHost ? PUBLISHED_PASSWORDS : []);
    const faults = new Faults();
    const log = options.log ?? (() => {});
    answer = answerWith(new Api(new Router(allResources), accounts, data, faults, log), faults, log, options);
    const bridge = new Bridge(accounts, new TrainerFinder(options.zeroconf, log), options.publicHost);
    server.on('upgrade', (request, socket, head) => bridge.upgrade(request, socket, head));
    const address = `http://${HOST}:${port}`;
    const stop = async () => {
      bridge.stop();
      await close(server);
      data.close();
    };
    return { address: `${address}/`, apiAddress: address + API, port, accounts, data, faults, newPasswords, stop };
  } catch (failure) {
    await close(server);
    throw failure;
  }
}

function answerWith(
  api: Api,
  faults: Faults,
  log: (line: string) => void,
  { staticFolder, acceptsFaults, publicHost }: ServiceOptions,
): Answering {
  const files = staticFolder ? new StaticFiles(staticFolder) : null;
  let hasExplained = false;
  const refuseUnknownName = (response: ServerResponse) => {
    if (!hasExplained) log(UNKNOWN_NAME);
    hasExplained = true;
    // Devices then tell their riders that nothing can be sent.
    response.statusCode = 503;
    response.setHeader('Content-Type', 'application/json; charset=utf-8');
    response.end(JSON.stringify({ Message: UNKNOWN_NAME }));
  };
  return async (request, response) => {
    protect(response);
    const url = new URL(request.url!, `http://${HOST}`);
    const isForApi = url.pathname.startsWith(API);
    const isKnown = isAskedByOwnName(request, publicHost) && (!isForApi || isFromKnownPage(request, publicHost));
    if (!isKnown) return refuseUnknownName(response);
    if (isForApi) return api.answer(request, response, url, url.pathname.slice(API.length));
    if (acceptsFaults && url.pathname === FAULTS) return changeFaults(request, response, faults);
    if (files) return files.answer(request, response, url);
    end(response, 404);
  };
}

async function listen(server: Server, port: number): Promise<number> {
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, HOST, resolve);
  });
  return (server.address() as AddressInfo).port;
}

async function close(server: Server): Promise<void> {
  const closed = new Promise((resolve) => server.close(resolve));
  server.closeAllConnections();
  await closed;
}

async function changeFaults(request: IncomingMessage, response: ServerResponse, faults: Faults): Promise<void> {
  if (request.method === 'DELETE') faults.clear();
  else {
    const { path, ...fault } = (await readBody(request)) as Fault & { path: string };
    faults.set(path, fault);
  }
  end(response, 204);
}

function end(response: ServerResponse, status: number): void {
  response.statusCode = status;
  response.end();
}
