/*
 * Runs the whole service and asks it over HTTP, from signing in and limits on bodies to
 * synchronised tables, ordered faults and static files. Most tests go through `call`, which signs
 * in with a valid token unless given another, while an empty token means no credentials. `callRaw`
 * is for paths and headers that must arrive untouched. `restart` puts a new service in place, with
 * other options where a test needs them, so `current.service` has to be read again after it.
 */
import { noor, noorsToken, robin, sentRide, serviceForEachTest, tokenOf } from '@testing/service';
import { mkdir, writeFile } from 'node:fs/promises';
import { type IncomingMessage, request as httpRequest } from 'node:http';
import { join } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import { describe, expect, it, vi } from 'vitest';
import { FREE_GUESSES } from './accounts/Guesses';
import { readPublicHost } from './server/sharing';
import { massUpdateTable } from './synchronisation/MassUpdate';

const { call, restart, current } = serviceForEachTest();
const robinsToken = tokenOf('robin', robin.password);

/** Sends the path and the headers as they stand: `fetch` would tidy them. */
function callRaw(path: string, headers: Record<string, string> = {}, body = ''): Promise<number> {
  // Resolves as soon as the status is known. The port is looked up at each call, since a restart
  // may change it.
  return new Promise((resolve, reject) => {
    const request = httpRequest({ port: current.service.port, host: '127.0.0.1', path, headers }, (response) => {
      // Without this the unread body would hold up the connection.
      response.resume();
      resolve(response.statusCode!);
    });
    request.on('error', reject).end(body);
  });
}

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
    // With this header on a 401, a browser would open its own sign-in dialog over the application.
    expect(answer.headers.has('WWW-Authenticate')).toBe(false);
    expect(answer.headers.get('Access-Control-Expose-Headers')).toBe(
      'Accept-Encoding, Date, Velantor-BatchSize, Velantor-Data, Velantor-Levels',
    );
    // The `Date` header has whole seconds, so it can lag by almost one even when both clocks
    // agree.
    expect(Math.abs(Date.parse(answer.headers.get('Date')!) - Date.now())).toBeLessThan(2000);
  });

  it('guards every path but the ping', async () => {
    expect((await call('GET', 'v1/ping', undefined, '')).status).toBe(200);
    // The same path gives 401 without credentials and 404 with them, so a stranger can't learn
    // which paths exist.
    expect((await call('GET', 'v1/nothing', undefined, '')).status).toBe(401);
    expect((await call('GET', 'v1/nothing')).status).toBe(404);
    expect((await call('DELETE', 'v4/members')).status).toBe(405);
  });

  it('answers wrong passwords ever later, however many come at once, and still lets the rider in', async () => {
    const started = performance.now();
    // Two more than the free guesses, sent together, so the delay must also count attempts that
    // are still under way.
    const guesses = Array.from({ length: FREE_GUESSES + 2 }, (_, guess) => tokenOf('robin', `guess ${guess}`));
    const answers = await Promise.all(guesses.map((token) => call('GET', 'v4/members', undefined, token)));
    expect(answers.map(({ status }) => status)).toEqual(guesses.map(() => 401));
    // Only a lower bound is checked: a slow machine can take longer, but without the delay the
    // answers would come sooner.
    expect(performance.now() - started).toBeGreaterThan(740);
    expect((await call('GET', 'v4/members')).status).toBe(200);
  });

  it('lets a device in that has signed in before, whatever others guess meanwhile', async () => {
    const cookie = (await call('GET', 'v4/members')).headers.get('Set-Cookie')!;
    // The cookie has to be recognised by a service that has just started, not only by the one that
    // gave it.
    await restart();
    const read = (token: string, Cookie: string) => call('GET', 'v4/members', undefined, token, { Cookie });
    // Most of them still wait when the test ends.
    const guesses = Array.from({ length: FREE_GUESSES + 8 }, (_, count) =>
      read(tokenOf('robin', `guess ${count}`), 'velantor-device-1001=1.2').catch(() => null),
    );
    // The last guess is turned away with 429 instead of joining those that wait, so the queue for
    // one account stays bounded.
    expect(await guesses.at(-1)).toMatchObject({ status: 429 });
    const known = await read(robinsToken, cookie);
    // A device that is already known gets no second cookie. Noor's sign-in with Robin's cookie
    // does get one, because being known counts for one member only.
    expect([known.status, known.headers.has('Set-Cookie')]).toEqual([200, false]);
    expect((await read(noorsToken, cookie)).headers.has('Set-Cookie')).toBe(true);
  });

  it.each([
    ['a caller who has left', robinsToken, true, { status: 503 }],
    ['a name that is too long for any account', tokenOf('x'.repeat(255), 'guess'), false, null],
  ])('hashes nothing for %s', async (_who, token, destroyed, outcome) => {
    const { accounts } = current.service;
    const readAll = vi.spyOn(accounts.members, 'all');
    const caller = { headers: {}, socket: { destroyed } } as IncomingMessage;
    // A refusal is thrown and becomes an object with its status, while a name that can't exist
    // simply gives null. Both must come before the members are read.
    expect(await accounts.identify(token, caller).catch((refusal) => ({ status: refusal.status }))).toEqual(outcome);
    expect(readAll).not.toHaveBeenCalled();
  });

  it('refuses a flood of new names, and still answers a known device', async () => {
    const Cookie = (await call('GET', 'v4/members')).headers.get('Set-Cookie')!;
    const names = Array.from({ length: 200 }, (_, count) => tokenOf(`name ${count}`, 'guess'));
    // Not awaited yet, so that the known device asks while these 200 attempts are still in
    // progress.
    const flood = Promise.all(names.map((token) => call('GET', 'v4/members', undefined, token)));
    expect((await call('GET', 'v4/members', undefined, robinsToken, { Cookie })).status).toBe(200);
    const statuses = new Set((await flood).map(({ status }) => status));
    // Both statuses must occur: some attempts are worked through and fail with 401, the others are
    // turned away with 503.
    expect(statuses).toEqual(new Set([401, 503]));
  });

  it('reads the members once for an attempt, however its token reads', async () => {
    const readAll = vi.spyOn(current.service.accounts.members, 'all');
    // Each of the 11,000 colons could be where the name ends and the password starts, but that
    // must not multiply the work. In base64 the token has 14,668 characters, which still fits
    // Node's default limit of 16 KiB for headers.
    expect((await call('GET', 'v4/members', undefined, btoa(':'.repeat(11_000)))).status).toBe(401);
    expect(readAll).toHaveBeenCalledOnce();
  });

  it('takes large bodies only where rides and logs arrive', async () => {
    // Two megabytes lie between the limit of one for ordinary bodies and that of 32 where files
    // are taken.
    const large = { name: 'ride.zip', blockId: btoa('000000'), chunk: 'A'.repeat(2 * 1024 * 1024) };
    expect((await call('PUT', 'v4/members', large)).status).toBe(413);
    expect((await call('POST', 'v2/applicationlogs/stream', large)).status).toBe(204);
  });

  // The 40 megabytes of zeros pass the limit of 32 while they are unpacked. The lists unpack to
  // only 12,000,003 bytes, but each `[],` counts as two values, a list and a comma, so with the
  // outer list there are 8,000,001, over the limit of 3,000,000. The last case is refused by its
  // header alone, before the body is read.
  it.each([
    ['a ride', 'gzip', gzipSync(JSON.stringify(sentRide())), 200],
    ['gigabytes in a small body', 'gzip', gzipSync(Buffer.alloc(40 * 1024 * 1024)), 413],
    ['millions of lists in a small body', 'gzip', gzipSync(`[${'[],'.repeat(4_000_000)}1]`), 413],
    ['a torn body', 'gzip', gzipSync(JSON.stringify(sentRide())).subarray(0, 500), 400],
    ['another compression', 'br', Buffer.from('{}'), 415],
  ])('answers a compressed body with %s', async (_, encoding, body, status) => {
    const answer = await call('PUT', 'v4/workoutrecords', body, undefined, { 'Content-Encoding': encoding });
    expect(answer.status).toBe(status);
  });

  it('parses nothing that anybody sends with a mere question', async () => {
    // A thousand open brackets would be refused with 400 if they were looked at, so a 200 shows
    // that the body was left alone.
    expect(await callRaw('/api/v1/ping', { 'Content-Length': '1000' }, '['.repeat(1000))).toBe(200);
  });

  it('opens no account to a published password once other machines can reach it', async () => {
    await restart({ publicHost: 'bike.example.com' });
    expect(await callRaw('/api/v1/ping', { Host: 'bike.example.com' })).toBe(200);
    expect((await call('GET', 'v4/members')).status).toBe(401);
    // The published password has just failed, so the one made by this start is the only way in.
    const CurrentPassword = current.service.newPasswords.get(robin.member.Id)!;
    const token = tokenOf('robin', CurrentPassword);
    const change = await call('POST', 'v1/passwordchange', { CurrentPassword, NewPassword: noor.password }, token);
    expect(change).toMatchObject({ status: 200, body: false });
  }, 20_000);

  it('shows a new password at each start until its rider has signed in', async () => {
    await restart({ publicHost: 'bike.example.com' });
    // This start has no public host and so passes no published passwords, yet it must make new
    // ones again for the four riders, as none has signed in with theirs.
    await restart();
    const { newPasswords } = current.service;
    expect(newPasswords.size).toBe(4);
    const token = tokenOf('robin', newPasswords.get(robin.member.Id)!);
    expect((await call('GET', 'v4/members', undefined, token)).status).toBe(200);

    await restart({ publicHost: 'bike.example.com' });
    // Robin's sign-in has made the password his own: it is no longer replaced or shown, and it
    // still works below.
    expect([...current.service.newPasswords.keys()]).not.toContain(robin.member.Id);
    expect(current.service.newPasswords.size).toBe(3);
    expect((await call('GET', 'v4/members', undefined, token)).status).toBe(200);
  }, 20_000);

  it.each<[string, Record<string, string>, number]>([
    ['an application that is no page', {}, 200],
    ['a page of this machine', { Origin: 'http://localhost:5173' }, 200],
    ['a page that reads', { Referer: 'https://bike.example.com/?tablet=1' }, 200],
    ['a page that writes', { Origin: 'https://bike.example.com' }, 200],
    ['a page of another port', { Host: 'bike.example.com:8443', Origin: 'https://bike.example.com:8443' }, 200],
    ['a page under another name that reads', { Referer: 'https://other.example.com/' }, 503],
    ['a page under another name that writes', { Origin: 'https://other.example.com' }, 503],
    ['a page without a name', { Origin: 'null' }, 503],
  ])('behind a proxy that rewrites the host, answers %s with its status', async (_caller, headers, status) => {
    const log = vi.fn();
    await restart({ publicHost: 'bike.example.com', log });
    // Asked twice, because the explanation is logged once for each start, however many requests
    // are refused.
    expect([await callRaw('/api/v1/ping', headers), await callRaw('/api/v1/ping', headers)]).toEqual([status, status]);
    expect(log.mock.calls).toEqual(status === 503 ? [[expect.stringContaining('PUBLIC_HOST')]] : []);
  });

  it.each([
    ['bike.example.com', 'bike.example.com'],
    ['https://Bike.example.com/', 'bike.example.com'],
    ['bike.example.com:8443', 'bike.example.com:8443'],
    ['https://bike.example.com:443', 'bike.example.com'],
    ['https://bike.example.com/velantor', null],
    ['https://', null],
    ['my bike', null],
    ['bike.example.com,ride.example.com', null],
    ['"bike.example.com"', null],
    ['*', null],
    ['1', null],
    ['192.168.1.7', '192.168.1.7'],
  ])('takes %j as the public host %j', (text, host) => {
    expect(readPublicHost(text)).toBe(host);
  });

  it('does not serve a page elsewhere that calls this machine by its own name', async () => {
    expect(await callRaw('/api/v1/ping', { Host: 'example.com' })).toBe(503);
    // The host is right here but the page is not, so the request is refused before the API can
    // share anything with that page.
    const { headers } = await call('GET', 'v1/ping', undefined, '', { Origin: 'https://example.com' });
    expect(headers.has('Access-Control-Allow-Origin')).toBe(false);
  });
});

describe('a synchronised table', () => {
  const camelCase = { 'Velantor-JsonFormat': 'camel-case' };

  it('tells what it holds, gives rows by id, and takes changes', async () => {
    const stubs = await call('GET', 'v1/genders', undefined, robinsToken, camelCase);
    expect(stubs.body).toHaveLength(5);
    expect(stubs.body[0]).toEqual({ id: 1, updated: expect.any(String) });
    expect(Number(stubs.headers.get('Velantor-BatchSize'))).toBeGreaterThan(0);
    // Asked with ids, the table gives full rows instead of stubs, and 99 is left out without an
    // error. The header for camel case is missing here, so the names start with capitals.
    expect((await call('GET', 'v1/genders?ids=2,99')).body).toEqual([
      { Id: 2, Updated: expect.any(String), Name: 'Male' },
    ]);

    const { body: favorite } = await call('PUT', 'v2/workoutfavorites/12', { value: true }, robinsToken, camelCase);
    expect((await call('GET', 'v2/workoutfavorites?ids=12', undefined, robinsToken, camelCase)).body).toEqual([
      favorite,
    ]);
    // The favourite belongs to Robin, so Noor's table stays empty.
    expect((await call('GET', 'v2/workoutfavorites', undefined, tokenOf('noor', noor.password))).body).toEqual([]);
  });

  it('gives the changes of a mass update page by page', async () => {
    const items = Array.from({ length: 150 }, (_, id) => ({ id, name: `Name ${id}` }));
    massUpdateTable(current.service.data).set('m1', {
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
    // The two pages joined must equal the 150 items in their order, so no item is lost or repeated
    // where the pages meet. The null after the second page tells the reader to stop.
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

it('compresses a large answer for a caller who takes that', async () => {
  const read = (path: string, accepted: string) =>
    call('GET', path, undefined, robinsToken, { 'Accept-Encoding': accepted });
  const [small, compressed, plain] = [
    await read('v1/genders', 'gzip'),
    await read('v1/timezones', 'gzip, br'),
    await read('v1/timezones', 'identity'),
  ];
  // The genders are too small to be worth compressing, even for a caller who takes gzip.
  expect([small, compressed, plain].map(({ headers }) => headers.get('Content-Encoding'))).toEqual([
    null,
    'gzip',
    null,
  ]);
  // A cache must keep the forms apart, or it could give a compressed answer to a caller who can't
  // read it.
  expect(compressed.headers.get('Vary')).toBe('Origin, Accept-Encoding');
  expect(compressed.body.length).toBeGreaterThan(100);
  expect(compressed.body).toEqual(plain.body);
});

describe('a fault', () => {
  const order = (method: string, fault?: unknown) =>
    fetch(`${current.service.address}test/faults`, { method, body: JSON.stringify(fault) });

  it('can be ordered over HTTP only where that was asked for', async () => {
    // Without the option the path is like any other outside the API, and with no static folder
    // either it ends as 404.
    expect((await order('PUT', { path: '*', status: 503 })).status).toBe(404);
    await restart({ acceptsFaults: true });
    await order('PUT', { path: 'PUT v4/members', status: 403, body: 'Error 403 - This web app is stopped.' });
    // The fault is set for PUT, so a GET of the same path still succeeds.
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
    const files = join(current.folder, 'dist');
    await mkdir(files);
    // Each form holds a different text, so the text that arrives tells which file was sent.
    const forms = { 'start.js': 'plain', 'start.js.br': brotliCompressSync('brotli'), 'start.js.gz': gzipSync('gzip') };
    for (const [name, content] of Object.entries(forms)) await writeFile(join(files, name), content);
    await restart({ staticFolder: files });

    const tags = new Set<string | null>();
    for (const [accepted, text] of [
      ['gzip, br', 'brotli'],
      ['gzip, br;q=0', 'gzip'],
      ['identity', 'plain'],
    ]) {
      const answer = await fetch(`${current.service.address}start.js`, { headers: { 'Accept-Encoding': accepted! } });
      expect([await answer.text(), answer.headers.get('Content-Type'), answer.headers.get('Vary')]).toEqual([
        text,
        'text/javascript; charset=utf-8',
        'Accept-Encoding',
      ]);
      tags.add(answer.headers.get('ETag'));
    }
    // One tag for each form: with a shared one, a browser could be told that its copy is current
    // when it holds another form.
    expect(tags.size).toBe(3);
  });

  it('is served with its types, and nothing beside it', async () => {
    const files = join(current.folder, 'dist');
    await mkdir(files);
    // This file lies next to the served folder, so it can be reached only by a path that climbs
    // out.
    await writeFile(join(current.folder, 'secret.txt'), 'secret');
    await writeFile(join(files, '.hidden'), 'secret');
    await writeFile(join(files, 'index.html'), '<p>Velantor');
    await writeFile(join(files, 'start.js'), '1');
    await restart({ staticFolder: files });

    const page = await fetch(`${current.service.address}calendar/week/?tablet=1`);
    // `fetch` follows redirects, so this is where the request ended: at the root, with the query
    // kept.
    expect(page.url).toBe(`${current.service.address}?tablet=1`);
    expect(page.headers.get('Content-Security-Policy')).toContain("frame-ancestors 'none'");
    expect(page.headers.get('Cross-Origin-Opener-Policy')).toBe('same-origin');
    expect([page.status, page.headers.get('Content-Type'), await page.text()]).toEqual([
      200,
      'text/html; charset=utf-8',
      '<p>Velantor',
    ]);
    const script = await fetch(`${current.service.address}start.js`);
    expect(script.headers.get('Content-Type')).toBe('text/javascript; charset=utf-8');
    expect(await callRaw('/start.js', { 'If-None-Match': script.headers.get('ETag')! })).toBe(304);
    // `fetch` would resolve the dots before sending, hence `callRaw`. The encoded slash survives
    // URL parsing, `%00` decodes to a null character and `%zz` can't be decoded; they must end as
    // plain 404s, not as faults.
    for (const path of ['/none.js', '/.hidden', '/../secret.txt', '/..%2fsecret.txt', '/%00.txt', '/%zz.txt']) {
      expect([path, await callRaw(path)]).toEqual([path, 404]);
    }
  });
});
