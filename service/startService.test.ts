import { appendFile, mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { request as httpRequest } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { sampleRiders } from './sample/sampleRiders';
import { type RunningService, type ServiceOptions, startService } from './startService';
import { massUpdateTable } from './synchronisation/MassUpdate';

const [robin, noor] = sampleRiders as [(typeof sampleRiders)[number], (typeof sampleRiders)[number]];
const tokenOf = (name: string, password: string) => Buffer.from(`${name}:${password}`, 'latin1').toString('base64');
const robinsToken = tokenOf('robin', robin.password);

let folder: string;
let service: RunningService;

async function restart(options: ServiceOptions = {}): Promise<void> {
  await service.stop();
  service = await startService({ dataFile: join(folder, 'data.jsonl'), ...options });
}

async function call(method: string, path: string, body?: unknown, token = robinsToken, headers = {}) {
  const response = await fetch(service.apiAddress + path, {
    method,
    headers: { Authorization: `Basic ${token}`, ...headers },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  const text = await response.text();
  return { status: response.status, headers: response.headers, body: text ? (JSON.parse(text) as any) : undefined };
}

/** Sends the path and the headers as they stand: `fetch` would tidy them. */
function callRaw(path: string, headers: Record<string, string> = {}): Promise<number> {
  return new Promise((resolve, reject) => {
    const request = httpRequest({ port: service.port, host: '127.0.0.1', path, headers }, (response) => {
      response.resume();
      resolve(response.statusCode!);
    });
    request.on('error', reject).end();
  });
}

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'velantor-service-'));
  service = await startService({ dataFile: join(folder, 'data.jsonl') });
});

afterEach(async () => {
  await service.stop();
  await rm(folder, { recursive: true });
});

describe('who may ask', () => {
  it.each([
    ['the name', tokenOf('robin', robin.password), 200],
    ['the e-mail address, with a capital', tokenOf('Robin@velantor.example', robin.password), 200],
    ['a wrong password', tokenOf('robin', noor.password), 401],
    ['an unknown name', tokenOf('nobody', robin.password), 401],
    ['no credentials', '', 401],
  ])('answers to %s', async (_name, token, status) => {
    const answer = await call('GET', 'v4/members', undefined, token, { Origin: 'http://localhost:5173' });
    expect(answer.status).toBe(status);
    expect(answer.headers.has('WWW-Authenticate')).toBe(false);
    expect(answer.headers.get('Access-Control-Expose-Headers')).toBe('Date, Velantor-BatchSize');
    expect(Math.abs(Date.parse(answer.headers.get('Date')!) - Date.now())).toBeLessThan(2000);
  });

  it('guards every path but the ping', async () => {
    expect((await call('GET', 'v1/ping', undefined, '')).status).toBe(200);
    expect((await call('GET', 'v1/nothing', undefined, '')).status).toBe(401);
    expect((await call('GET', 'v1/nothing')).status).toBe(404);
    expect((await call('DELETE', 'v4/members')).status).toBe(405);
  });

  it('does not serve a page elsewhere that calls this machine by its own name', async () => {
    expect(await callRaw('/api/v1/ping', { Host: 'example.com' })).toBe(421);
    const { headers } = await call('GET', 'v1/ping', undefined, '', { Origin: 'https://example.com' });
    expect(headers.has('Access-Control-Allow-Origin')).toBe(false);
  });
});

describe('the member', () => {
  it('takes what a device may change, and keeps what is its own', async () => {
    const { body: before } = await call('GET', 'v4/members');
    const sent = {
      ...before,
      Updated: '2026-12-01T10:00:00.000Z',
      FirstName: 'Rob',
      Roles: ['Admin'],
      Username: 'noor',
      LastAppContact: null,
    };
    await call('PUT', 'v4/members', sent);
    const { body: after } = await call('GET', 'v4/members');
    expect(after).toEqual({ ...before, Updated: sent.Updated, FirstName: 'Rob', LastAppContact: expect.any(String) });
    expect((await call('PUT', 'v4/members', { Ftp: 'strong' })).status).toBe(400);
  });

  it('keeps the newer FTP, and lets other devices notice what an older record changed', async () => {
    const { body: old } = await call('GET', 'v4/members');
    const fresh = { ...old, Updated: '2026-12-02T00:00:00.000Z', Ftp: 260, FtpUpdated: '2026-12-02T00:00:00.000Z' };
    await call('PUT', 'v4/members', fresh);
    const { body: merged } = await call('PUT', 'v4/members', { ...old, IsMetric: false });
    expect(merged).toMatchObject({ Ftp: 260, IsMetric: false });
    expect(Date.parse(merged.Updated)).toBeGreaterThan(Date.parse(fresh.Updated));
  });

  it.each([
    ['v1/emailchange', 'new@velantor.example', { Result: 1, ResultEmail: 'new@velantor.example' }],
    ['v1/emailchange', robin.member.Email, { Result: 2, ResultEmail: robin.member.Email }],
    ['v1/emailchange', noor.member.Email, { Result: 3, ResultEmail: robin.member.Email }],
    ['v1/emailchange', 'nowhere', { Result: 4, ResultEmail: robin.member.Email }],
    ['v1/usernamechange', '12345', { Result: 1, ResultUsername: '12345' }],
    ['v1/usernamechange', 'ab', { Result: 2, ResultUsername: 'robin' }],
    ['v1/usernamechange', 'a\u0007bc', { Result: 3, ResultUsername: 'robin' }],
    ['v1/usernamechange', 'Noor', { Result: 4, ResultUsername: 'robin' }],
  ])('answers %s to %j', async (path, name, expected) => {
    expect((await call('POST', path, name)).body).toEqual(expected);
    if ((expected as { ResultUsername?: string }).ResultUsername === '12345') {
      expect((await call('GET', 'v4/members')).status).toBe(401);
      expect((await call('GET', 'v4/members', undefined, tokenOf('12345', robin.password))).status).toBe(200);
    }
  });

  it('changes the password for whoever knows the current one', async () => {
    const change = (CurrentPassword: string) =>
      call('POST', 'v1/passwordchange', { CurrentPassword, NewPassword: 'neu:ß' });
    expect(await change('wrong')).toMatchObject({ status: 200, body: false });
    expect(await change(robin.password)).toMatchObject({ status: 200, body: true });
    expect((await call('GET', 'v4/members')).status).toBe(401);
    expect((await call('GET', 'v4/members', undefined, tokenOf('robin', 'neu:ß'))).status).toBe(200);
    expect(await readFile(join(folder, 'data.jsonl'), 'utf8')).not.toMatch(/neu:ß|up-the-long-hill/);
  });
});

describe('what it is given', () => {
  it('is there after a restart, though the last change was cut off', async () => {
    const setting = { id: 'calendar-view', updated: '2026-01-01T00:00:00.000Z', value: { Kept: ['as', 1, 's'] } };
    const { body: stored } = await call('PUT', 'v1/membersettings', setting);
    expect(stored).toEqual({ ...setting, updated: expect.any(String) });
    await service.stop();
    await appendFile(join(folder, 'data.jsonl'), '{"table":"Member","key":"1001","ro');
    await restart();
    expect((await call('GET', 'v1/membersettings?ids=unknown,calendar-view')).body).toEqual([stored]);
    expect(
      (await call('GET', 'v1/membersettings?ids=calendar-view', undefined, tokenOf('noor', noor.password))).body,
    ).toEqual([]);
  });

  it('becomes one log archive, also when the upload was resumed', async () => {
    const send = (index: string, text: string) =>
      call('POST', 'v2/applicationlogs/stream', { name: 'a.zip', blockId: btoa(index), chunk: btoa(text) });
    const complete = () =>
      call('POST', 'v2/applicationlogs/stream-complete', { fileName: 'a.zip', blockIds: [btoa('000001')] });
    const head = async () => (await call('HEAD', 'v2/applicationlogs/a.zip')).status;
    await send('000001', 'world');
    expect((await call('GET', 'v2/applicationlogs/a.zip')).body).toBe(0);
    expect((await complete()).status).toBe(409);
    await send('000000', 'hello ');
    expect((await call('GET', 'v2/applicationlogs/a.zip')).body).toBe(2);
    expect(await head()).toBe(404);
    expect((await complete()).status).toBe(204);
    expect(await head()).toBe(200);
    expect(service.data.table<{ content: string }>('ApplicationLog/1001').get('a.zip')!.content).toBe(
      btoa('hello world'),
    );
  });
});

describe('a synchronised table', () => {
  const camelCase = { 'Velantor-JsonFormat': 'camel-case' };

  it('tells what it holds, gives rows by id, and takes changes', async () => {
    const stubs = await call('GET', 'v1/genders', undefined, robinsToken, camelCase);
    expect(stubs.body).toHaveLength(5);
    expect(stubs.body[0]).toEqual({ id: 1, updated: expect.any(String) });
    expect(Number(stubs.headers.get('Velantor-BatchSize'))).toBeGreaterThan(0);
    expect((await call('GET', 'v1/genders?ids=2,99')).body).toEqual([
      { Id: 2, Updated: expect.any(String), Name: 'Male' },
    ]);

    const { body: favorite } = await call('PUT', 'v2/workoutfavorites/12', { value: true }, robinsToken, camelCase);
    expect((await call('GET', 'v2/workoutfavorites?ids=12', undefined, robinsToken, camelCase)).body).toEqual([
      favorite,
    ]);
    expect((await call('GET', 'v2/workoutfavorites', undefined, tokenOf('noor', noor.password))).body).toEqual([]);
  });

  it('gives the changes of a mass update page by page', async () => {
    const items = Array.from({ length: 150 }, (_, id) => ({ id, name: `Name ${id}` }));
    massUpdateTable(service.data).set('m1', {
      id: 'm1',
      type: 'Gender',
      date: '2026-01-01T00:00:00Z',
      isGeneral: true,
      items,
    });
    expect((await call('GET', 'v1/massupdates', undefined, robinsToken, camelCase)).body).toHaveLength(1);
    const read = async (query: string) =>
      (await call('GET', `v1/genders?mu=m1${query}`, undefined, robinsToken, camelCase)).body;
    const first = await read('');
    const second = await read(`&c=${encodeURIComponent(first.continuation)}`);
    expect([...first.items, ...second.items]).toEqual(items);
    expect(second.continuation).toBeNull();
  });
});

describe('the other resources', () => {
  it.each([
    ['GET', 'v4/members/date', expect.stringMatching(/^\d{4}-.+Z$/)],
    ['GET', 'v1/timezones', expect.arrayContaining([{ DisplayName: '(UTC+00:00) UTC', TzdbIdentifier: 'UTC' }])],
    ['GET', 'v1/settings?ids=soloDataStreaming', []],
    ['GET', 'v1/career/has-internal-activity', { any: false }],
    ['POST', 'v1/cyclingrungmarks/decay', undefined],
    ['POST', 'v1/realtime-logging/warn', undefined],
  ])('%s %s', async (method, path, expected) => {
    const answer = await call(method, path, method === 'POST' ? { message: 'hello', data: {} } : undefined);
    expect(answer.status).toBeLessThan(300);
    expect(answer.body).toEqual(expected);
  });
});

describe('a fault', () => {
  const order = (method: string, fault?: unknown) =>
    fetch(`${service.address}test/faults`, { method, body: JSON.stringify(fault) });

  it('can be ordered over HTTP only where that was asked for', async () => {
    expect((await order('PUT', { path: '*', status: 503 })).status).toBe(404);
    await restart({ acceptsFaults: true });
    await order('PUT', { path: 'PUT v4/members', status: 403, body: 'Error 403 - This web app is stopped.' });
    expect((await call('GET', 'v4/members')).status).toBe(200);
    expect(await call('PUT', 'v4/members', {})).toMatchObject({
      status: 403,
      body: 'Error 403 - This web app is stopped.',
    });
    await order('DELETE');
    expect((await call('PUT', 'v4/members', {})).status).toBe(200);
  });
});

describe('the application', () => {
  it('travels in the smallest form that the browser takes', async () => {
    const files = join(folder, 'dist');
    await mkdir(files);
    const forms = { 'start.js': 'plain', 'start.js.br': brotliCompressSync('brotli'), 'start.js.gz': gzipSync('gzip') };
    for (const [name, content] of Object.entries(forms)) await writeFile(join(files, name), content);
    await restart({ staticFolder: files });

    const tags = new Set<string | null>();
    for (const [accepted, text] of [
      ['gzip, br', 'brotli'],
      ['gzip, br;q=0', 'gzip'],
      ['identity', 'plain'],
    ]) {
      const answer = await fetch(`${service.address}start.js`, { headers: { 'Accept-Encoding': accepted! } });
      expect([await answer.text(), answer.headers.get('Content-Type'), answer.headers.get('Vary')]).toEqual([
        text,
        'text/javascript; charset=utf-8',
        'Accept-Encoding',
      ]);
      tags.add(answer.headers.get('ETag'));
    }
    expect(tags.size).toBe(3);
  });

  it('is served with its types, and nothing beside it', async () => {
    const files = join(folder, 'dist');
    await mkdir(files);
    await writeFile(join(folder, 'secret.txt'), 'secret');
    await writeFile(join(files, '.hidden'), 'secret');
    await writeFile(join(files, 'index.html'), '<p>Velantor');
    await writeFile(join(files, 'start.js'), '1');
    await restart({ staticFolder: files });

    const page = await fetch(`${service.address}calendar/week`);
    expect([page.status, page.headers.get('Content-Type'), await page.text()]).toEqual([
      200,
      'text/html; charset=utf-8',
      '<p>Velantor',
    ]);
    const script = await fetch(`${service.address}start.js`);
    expect(script.headers.get('Content-Type')).toBe('text/javascript; charset=utf-8');
    expect(await callRaw('/start.js', { 'If-None-Match': script.headers.get('ETag')! })).toBe(304);
    for (const path of ['/none.js', '/.hidden', '/../secret.txt', '/..%2fsecret.txt', '/%00.txt', '/%zz.txt']) {
      expect([path, await callRaw(path)]).toEqual([path, 404]);
    }
  });
});
