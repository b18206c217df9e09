/*
 * Drives the bridge as a page would, with real WebSockets to a running service and a scripted
 * trainer that the service finds through zeroconf. `ask` opens a page and sends its first message,
 * and `untilAnnounced` waits until the trainer has been found, which must come before any test
 * that connects to it. The tests go from a full connection through refused origins to refused
 * requests. The last ones leave the service out and try TrainerFinder and addressOf directly.
 */
import { announcement, ScriptedNetworkTrainer } from '@testing/ScriptedNetworkTrainer';
import { robin, tokenOf } from '@testing/service';
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { type RunningService, startService } from '../startService';
import { BridgeRefusal } from './Bridge';
import { addressOf, TrainerFinder } from './TrainerFinder';

const token = tokenOf('robin', robin.password);
let trainer: ScriptedNetworkTrainer;
let service: RunningService;

beforeAll(async () => {
  // The trainer starts first, because the service needs its zeroconf settings to find it.
  trainer = await ScriptedNetworkTrainer.start();
  service = await startService({ zeroconf: trainer.zeroconf });
}, 60_000);
afterAll(() => Promise.all([service.stop(), trainer.stop()]));

/**
 * The defaults are worked out at each call, when the service already has its port. They give the
 * origin of the service's own page, so a test passes headers only to differ from it.
 */
function open(headers: Record<string, string> = { Origin: `http://127.0.0.1:${service.port}` }, port = service.port) {
  const page = new WebSocket(`ws://127.0.0.1:${port}/bridge`, { headers });
  // Terminating a socket that is still connecting emits an error, which would be thrown without a
  // listener.
  onTestFinished(() => page.on('error', () => {}).terminate());
  return page;
}

async function ask(request: unknown) {
  const page = open();
  const heard: string[] = [];
  // Both listeners are attached before the request goes out, so neither a quick answer nor a quick
  // close is missed. `closed` resolves to the close code. A string is sent as it is, which lets a
  // test send broken JSON.
  page.on('message', (message: Buffer) => heard.push(message.toString()));
  const closed = new Promise((resolve) => page.once('close', resolve));
  await once(page, 'open');
  page.send(typeof request === 'string' ? request : JSON.stringify(request));
  return { page, heard, closed };
}

async function untilAnnounced() {
  const { heard } = await ask({ token });
  // The first message is "ready", so more than one means that an announcement has come.
  await expect.poll(() => heard.length, { timeout: 20_000 }).toBeGreaterThan(1);
  return heard;
}

test('a signed-in page hears of the trainer and reaches it, until either side hangs up', async () => {
  const found = { address: '127.0.0.1', port: trainer.port };
  const [ready, announced = ''] = await untilAnnounced();
  expect([ready, JSON.parse(announced)]).toEqual(['ready', { name: 'KICKR CORE 12AB', ...found }]);

  // The two connections end from opposite sides. Closing the first page must make the bridge drop
  // the trainer, and unplugging the trainer must close the second page.
  const first = await ask({ token, trainer: found });
  await once(first.page, 'message');
  await expect.poll(() => trainer.isConnected, { timeout: 20_000 }).toBe(true);
  first.page.close();
  await expect.poll(() => trainer.isConnected, { timeout: 20_000 }).toBe(false);

  const second = await ask({ token, trainer: found });
  await expect.poll(() => trainer.isConnected, { timeout: 20_000 }).toBe(true);
  trainer.unplug();
  await second.closed;
}, 30_000);

test.each<[string, (port: number) => Record<string, string>]>([
  ['another site', () => ({ Origin: 'https://elsewhere.example' })],
  ['another port of this machine', (port) => ({ Origin: `http://127.0.0.1:${port + 1}` })],
  [
    'a site that has pointed its name here',
    (port) => ({ Origin: `http://evil.example:${port}`, Host: `evil.example:${port}` }),
  ],
  ['a sandboxed frame', () => ({ Origin: 'null' })],
  ['no page at all', () => ({})],
])('%s is turned away', async (_who, headers) => {
  // The refusal comes as an HTTP answer before the WebSocket opens, so the client emits an error
  // that holds the status, and `once` rejects with it.
  await expect(once(open(headers(service.port)), 'open')).rejects.toThrow('403');
});

test.each<[string, Record<string, string>, string]>([
  ['bike.example', { Origin: 'https://bike.example' }, 'https://bike.example:9000'],
  ['bike.example', { Origin: 'https://bike.example:8443', Host: 'bike.example:8443' }, 'https://bike.example:9000'],
  ['bike.example:8443', { Origin: 'https://bike.example:8443', Host: 'bike.example' }, 'https://bike.example'],
])(
  'behind a proxy that is known as %s, the public page is let in with %j, and not that of %s',
  async (publicHost, headers, otherPage) => {
    const proxied = await startService({ publicHost });
    onTestFinished(() => proxied.stop());
    await once(open(headers, proxied.port), 'open');
    // The scheme and the port count as well as the name: plain http is refused, and so is the same
    // name at another port. A Host in the row's headers replaces the default one.
    for (const Origin of ['http://bike.example', otherPage])
      await expect(once(open({ Host: 'bike.example', ...headers, Origin }, proxied.port), 'open')).rejects.toThrow(
        '403',
      );
  },
  60_000,
);

test.each<[string, () => unknown, BridgeRefusal]>([
  ['a search with a wrong password', () => ({ token: tokenOf('noor', 'guess') }), BridgeRefusal.NotSignedIn],
  [
    'a connection with an empty token',
    () => ({ token: '', trainer: { address: '127.0.0.1', port: trainer.port } }),
    BridgeRefusal.NotSignedIn,
  ],
  ['a request without a token', () => ({}), BridgeRefusal.Malformed],
  ['a request that is no JSON', () => '{', BridgeRefusal.Malformed],
  [
    "another port of the trainer's address",
    () => ({ token, trainer: { address: '127.0.0.1', port: service.port } }),
    BridgeRefusal.NotAnnounced,
  ],
  [
    "the trainer's port at another address",
    () => ({ token, trainer: { address: 'localhost', port: trainer.port } }),
    BridgeRefusal.NotAnnounced,
  ],
])(
  '%s is refused, and learns nothing',
  async (_what, request, code) => {
    // Once the trainer is known, NotAnnounced can only come from the address or port that was
    // asked for. The empty list shows that not even "ready" was sent.
    await untilAnnounced();
    const { heard, closed } = await ask(request());
    expect([await closed, heard]).toEqual([code, []]);
  },
  30_000,
);

test('when the zeroconf port is taken, nothing is found and the service says so once', async () => {
  const holder = createSocket('udp4');
  // Port 0 lets the system choose a free port, which this socket then holds while the finder tries
  // to bind it.
  await once(holder.bind(0, '127.0.0.1'), 'listening');
  const [log, found] = [vi.fn(), vi.fn()];
  const finder = new TrainerFinder(
    { ip: '127.0.0.1', bind: '127.0.0.1', port: holder.address().port, multicast: false },
    log,
  );
  onTestFinished(() => void (finder.stop(), holder.close()));
  finder.watch(found);
  await expect.poll(() => log.mock.calls, { timeout: 20_000 }).toEqual([[expect.stringContaining('EADDRINUSE')]]);
  expect(found).not.toHaveBeenCalled();
});

test('a trainer is found and reached among ever so many false names', async () => {
  // The ports follow the positions: the false names get 1000 to 1063, and the trainer, at position
  // 64, gets 1064.
  const names = [...Array.from({ length: 64 }, (_, count) => `False ${count}`), 'KICKR CORE 12AB'];
  const crowd = createSocket('udp4');
  onTestFinished(() => void crowd.close());
  crowd.on('message', (_question, { port, address }) => {
    for (const [position, name] of names.entries()) crowd.send(announcement(name, 1000 + position), port, address);
  });
  await once(crowd.bind(0, '127.0.0.1'), 'listening');
  const finder = new TrainerFinder(
    { ip: '127.0.0.1', bind: false, port: crowd.address().port, multicast: false },
    vi.fn(),
  );
  onTestFinished(() => finder.stop());
  finder.watch(() => {});
  await expect.poll(() => finder.isAnnounced('127.0.0.1', 1064), { timeout: 20_000 }).toBe(true);
  expect(finder.isAnnounced('127.0.0.1', 1000)).toBe(false);
});

test.each([
  [['fe80::1', '10.0.0.7', '192.168.1.20'], '192.168.1.20'],
  [['fe80::1', '10.0.0.7'], '10.0.0.7'],
  [['fe80::1'], '192.168.1.20'],
  [['127.0.0.1', '0.0.0.0'], '192.168.1.20'],
])('a trainer at 192.168.1.20 that announces %j is reached at %s', (addresses, expected) => {
  expect(addressOf({ addresses, referer: { address: '192.168.1.20', family: 'IPv4', port: 5353, size: 0 } })).toBe(
    expected,
  );
});
