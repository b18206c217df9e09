import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as delay } from 'node:timers/promises';
import { type Accounts, isNameIn } from './accounts/Accounts';
import { versionOfLevels } from './levels/updateLevels';
import { compress } from './server/compression';
import type { Fault, Faults } from './server/Faults';
import { readBody } from './server/readBody';
import { type Answer, type Handler, Refusal, type ServiceRequest } from './server/Resource';
import { findHandler, type Route, type Router } from './server/Router';
import { shareWithLocalPages } from './server/sharing';
import { isFullDisk, type Store } from './store/Store';

/** Every answer tells which data it speaks of. Without that, a device would take what new data lacks for deleted. */
const DATA_MARK = 'Velantor-Data';
const CHANGE_ID = 'velantor-change';
/** Every answer also tells how new the rider's levels are, so that each device fetches them when they have moved. */
const LEVELS_MARK = 'Velantor-Levels';
/** No other request has a body that counts. */
const CHANGES = new Set(['PUT', 'POST', 'DELETE']);

const FULL_DISK =
  "The disk is full. Make room on it: until then, rides and settings wait on the riders' devices, and changes of the calendar are refused.";
/** The log may lie on the same disk, so it tells only once in this many milliseconds. */
const BETWEEN_WARNINGS = 3_600_000;

/** Answers the requests of the application with what the resources give. */
export class Api {
  private warnedAt = -Infinity;

  constructor(
    private readonly router: Router,
    private readonly accounts: Accounts,
    private readonly data: Store,
    private readonly faults: Faults,
    private readonly log: (line: string) => void,
  ) {}

  async answer(request: IncomingMessage, response: ServerResponse, url: URL, path: string): Promise<void> {
    shareWithLocalPages(request, response);
    if (request.method === 'OPTIONS') return send(request, response, { status: 204 });

    const fault = this.faults.take(request.method!, path);
    if (fault?.delay) await delay(fault.delay);
    if (request.socket.destroyed) return;
    if (fault?.disconnects) return void request.socket.destroy();
    if (fault?.hangs) return;
    const answer = fault?.status ? (fault as Answer) : await this.handle(request, response, url, path);
    await send(request, response, withHeaders(answer, fault));
  }

  private async handle(request: IncomingMessage, response: ServerResponse, url: URL, path: string): Promise<Answer> {
    try {
      const route = this.router.find(path);
      const memberId = route?.resource.isOpen ? 0 : await this.identify(request, response);
      if (!route) throw new Refusal(404, `There is no ${path}`);
      return await this.handleRoute(request, url, route, memberId);
    } catch (failure) {
      if (failure instanceof URIError) return { status: 400, body: { Message: 'The path is no address' } };
      if (failure instanceof Refusal) return { status: failure.status, body: { Message: failure.message } };
      if (isFullDisk(failure)) return this.refuseForWantOfRoom();
      // A caller that leaves in the middle of its request is no failure of the service.
      if (!request.socket.destroyed) console.error(`${request.method} ${path}`, failure);
      return { status: 500, body: { Message: 'The web service failed' } };
    }
  }

  private refuseForWantOfRoom(): Answer {
    if (performance.now() - this.warnedAt > BETWEEN_WARNINGS) {
      this.warnedAt = performance.now();
      console.error(FULL_DISK);
    }
    return { status: 507, body: { Message: FULL_DISK } };
  }

  private async handleRoute(
    request: IncomingMessage,
    url: URL,
    { resource, parameters }: Route,
    memberId: number,
  ): Promise<Answer> {
    const handler = findHandler(resource, request.method!);
    if (!handler) throw new Refusal(405, `${request.method} is not possible here`);
    const { accounts, data, log } = this;
    const serviceRequest: ServiceRequest = {
      memberId,
      parameters,
      query: url.searchParams,
      body: CHANGES.has(request.method!) ? await readBody(request, resource) : undefined,
      wantsCamelCase: request.headers['velantor-jsonformat'] === 'camel-case',
      accounts,
      signsInWith: (name) => isNameIn(tokenOf(request), name),
      data,
      log,
    };
    // The change is on the disk before the answer leaves, so a device that reads a success may rely on it.
    return data.transaction(() => {
      const answer = answerOnce(serviceRequest, handler, request.headers[CHANGE_ID]);
      // A moment later, a backup may have taken the file's place, and the mark would be that of the backup.
      const marks = { [DATA_MARK]: data.history.mark, [LEVELS_MARK]: String(versionOfLevels(serviceRequest)) };
      return { ...answer, headers: { ...answer.headers, ...marks } };
    });
  }

  private async identify(request: IncomingMessage, response: ServerResponse): Promise<number> {
    const token = tokenOf(request);
    const memberId = token ? await this.accounts.identify(token, request) : null;
    // Never with a challenge: a browser would open its own password box.
    if (memberId === null) throw new Refusal(401, 'Wrong name or password');
    const cookie = this.accounts.cookieFor(token, memberId, request);
    if (cookie) response.setHeader('Set-Cookie', cookie);
    return memberId;
  }
}

/** A device that has lost the answer to a change sends it again with the same id, and gets the same answer. */
function answerOnce(request: ServiceRequest, handler: Handler, changeId: string | string[] | undefined): Answer {
  const { data, memberId } = request;
  if (typeof changeId !== 'string') return handler(request);
  const given = data.givenAnswers.find(memberId, changeId);
  if (given) return given;
  const before = data.history.mark;
  const answer = handler(request);
  // A mere question, such as for the preview of a plan, can be asked twice.
  if (data.history.mark === before) return answer;
  const first = { ...answer, body: answer.body === undefined ? undefined : toContent(answer.body) };
  data.givenAnswers.keep(memberId, changeId, first);
  return first;
}

const tokenOf = ({ headers }: IncomingMessage) => /^Basic (.+)$/i.exec(headers.authorization ?? '')?.[1] ?? '';

const toContent = (body: unknown) => (Buffer.isBuffer(body) ? body : Buffer.from(JSON.stringify(body)));

function withHeaders(answer: Answer, fault: Fault | null): Answer {
  return fault?.headers ? { ...answer, headers: { ...answer.headers, ...fault.headers } } : answer;
}

async function send(request: IncomingMessage, response: ServerResponse, answer: Answer): Promise<void> {
  const { status = 200, body, headers = {} } = answer;
  response.statusCode = status;
  response.setHeader('Cache-Control', 'no-store');
  // Tells the device how it may send a large body.
  response.setHeader('Accept-Encoding', 'gzip');
  // Devices set their clocks by it. Node's own header does not follow the clock of a test.
  response.setHeader('Date', new Date().toUTCString());
  if (body !== undefined) response.setHeader('Content-Type', 'application/json; charset=utf-8');
  for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
  if (body === undefined) return void response.end();

  const content = toContent(body);
  const compressed = await compress(content, request.headers['accept-encoding']);
  response.appendHeader('Vary', 'Accept-Encoding');
  if (compressed) response.setHeader('Content-Encoding', 'gzip');
  response.end(compressed ?? content);
}
