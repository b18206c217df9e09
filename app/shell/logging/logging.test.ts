/*
 * Follows log lines from TaggedLogger over the message bus into LoggingFromMessageBus and its
 * files, which live in memory here. The bus, files, writer and logger are rebuilt before each
 * test, but the test itself calls init, because lines published earlier are in no file. Timers are
 * faked, so lines stay in LogFile until readLog moves the clock by LINE_PAUSE or something else
 * hands them over. The file name helpers and NativeEventLogger are tested as well.
 */
import { Locale } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import { generateLogFileName, parseNameAndPartitionFromLogFile } from '@app/core/logging/logFileNames';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { MobileFileSystem } from '@app/data/files/MobileFileSystem';
import { openMemoryFiles } from '@platform/files/openMemoryFiles';
import type { LastWords } from '@platform/last-words/browserLastWords';
import type { NativeLogEvent } from '@platform/native-log/browserNativeLogEvents';
import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { LINE_PAUSE } from './LogFile';
import { LoggingFromMessageBus, maxLogFileSize } from './LoggingFromMessageBus';
import { NativeEventLogger } from './NativeEventLogger';

/**
 * Holds the fields that describeSystem reads. The tab and the line feed in the device name are
 * there to be escaped, as they separate fields and lines in the log.
 */
const systemInfo = {
  appChannel: 'Production',
  gitCommitHash: '0123456789',
  systemLocale: Locale.English,
  deviceName: 'A\tphone\nof mine',
  deviceIdiom: 'Phone',
  os: 'Android 14;34',
  platform: 'React Native 0.22.0; Android',
  appVersion: '5.2.0.17',
  timezone: 'Europe/Berlin',
} as SystemInfoProvider;

/**
 * The culture names the system's locale and then the current one; they are equal until a
 * LocaleChanged message arrives.
 */
const HEADER =
  'channel:Production, commit:0123456789, culture:en-US;en-US, device:A[tab]phone[nl]of mine; Phone, ' +
  'os:Android 14;34, platform:React Native 0.22.0; Android, version:5.2.0.17, timezone:Europe/Berlin';

let bus: MessageBus;
let files: MobileFileSystem;
let writer: LoggingFromMessageBus;
let logger: TaggedLogger;
let lastWords: TestLastWords;

/** What a page leaves behind when it closes. */
class TestLastWords implements LastWords {
  /**
   * Before the writer registers its own function, the page leaves an empty list.
   */
  private say = () => '[]';
  constructor(private words: string | null = null) {}
  onEnd(say: () => string): void {
    this.say = say;
  }
  take(): string | null {
    return this.words;
  }
  /**
   * Calls the writer's function now, so the result holds the lines unconfirmed at this moment. The
   * returned object plays the storage that the next page reads.
   */
  endPage(): TestLastWords {
    return new TestLastWords(this.say());
  }
}

/** The messages of each file, in the order in which the files were begun. */
async function readLog(): Promise<{ name: string; messages: string[] }[]> {
  // Fires the pending timers, so waiting lines are handed to the file system before it is asked
  // for its files.
  vi.advanceTimersByTime(LINE_PAUSE);
  // A file name begins with its id, so sorting the paths gives the order of creation.
  const paths = (await files.getFiles('log')).sort();
  return Promise.all(
    paths.map(async (path) => {
      // Each line ends with a line feed, so the last piece must be empty; anything else would be
      // half a line.
      const lines = (await files.read(path)).split('\n');
      expect(lines.pop(), 'what follows the last line feed').toBe('');
      // The first three fields are the mark with the time, the thread and the tag. Joining the
      // rest with tabs restores a message that contained tabs itself.
      return { name: path.split('/').at(-1)!, messages: lines.map((line) => line.split('\t').slice(3).join('\t')) };
    }),
  );
}

beforeEach(async () => {
  // Dates stay real; faking the two timer functions is enough to control when LogFile hands over
  // its lines.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.spyOn(console, 'debug').mockReturnValue();
  // Files begun within one millisecond must still sort by their ids.
  let random = 0;
  vi.spyOn(Math, 'random').mockImplementation(() => (random += 0.01));
  bus = new MessageBus();
  files = new MobileFileSystem(await openMemoryFiles());
  lastWords = new TestLastWords();
  // The constructor subscribes to the bus, but write drops each line until init has begun a file.
  writer = new LoggingFromMessageBus(systemInfo, bus, files, lastWords);
  logger = new TaggedLogger('X', new LoggingToMessageBus(bus));
});

test('a line tells how, when and by whom it was logged', async () => {
  // Dropped, as no file exists yet: the file read below starts with the header.
  logger.log('before the first file');
  writer.init();
  logger.logWithoutIndexing('a', 1);
  logger.logWithIndexing('b', { c: null }, null);

  vi.advanceTimersByTime(LINE_PAUSE);
  const [path] = await files.getFiles('log');
  const [header, first, second, end] = (await files.read(path!)).split('\n');
  // Covers the time and the thread field, so each pattern below has to add just the mark, the tag
  // and the message.
  const time = String.raw`\d\d/\d\d/\d{4} \d\d:\d\d:\d\d\.\d{3} [AP]M\t\(Thread 1\)`;
  // The header is appended with a null flag, which formatLine marks with a question mark.
  expect(header).toMatch(new RegExp(`^\\? ${time}\tFileLogger\t`));
  expect(header!.split('\t').slice(3).join('\t')).toBe(HEADER);
  // The call to logWithoutIndexing yields the plus mark, which formatLine writes for a true flag;
  // logWithIndexing yields the minus mark of a false one.
  expect(first).toMatch(new RegExp(`^\\+ ${time}\tX\ta 1$`));
  // A null argument becomes empty text after its separating space, hence the space at the end; a
  // null inside an object is kept.
  expect(second).toMatch(new RegExp(`^- ${time}\tX\tb {"c":null} $`));
  expect(end).toBe('');
});

test('the lines before a sign-in end up in a file of whoever signed in', async () => {
  writer.init();
  const launch = writer.getCurrentLogFileName()!;
  // The id is read right after an unawaited publish, which works because the writer switches files
  // synchronously.
  void bus.publish({ type: MessageTypes.DidLogin, id: 42 });
  const ride = writer.getCurrentLogFileName()!;
  // Signing out begins a file without a member. The one before keeps 42, and the new one is
  // renamed for 7 at the next sign-in.
  void bus.publish({ type: MessageTypes.DidLogout });
  const between = writer.getCurrentLogFileName()!;
  void bus.publish({ type: MessageTypes.DidLogin, id: 7 });
  const last = writer.getCurrentLogFileName()!;

  expect(await readLog()).toEqual([
    { name: `${launch}_42.log`, messages: [HEADER, `Logging will continue in log file ${ride}`] },
    {
      name: `${ride}_42.log`,
      messages: [HEADER, `Logging continued from log file ${launch}`, `Logging will continue in log file ${between}`],
    },
    {
      name: `${between}_7.log`,
      messages: [HEADER, `Logging continued from log file ${ride}`, `Logging will continue in log file ${last}`],
    },
    { name: `${last}_7.log`, messages: [HEADER, `Logging continued from log file ${between}`] },
  ]);
});

test('each crossing of the limit starts one file, and no line is lost on the way', async () => {
  writer.init();
  // The letter takes two bytes in UTF-8, so 1,310,720 of them make 2,621,440 bytes, half the
  // limit. Counted in characters, four lines would fit into a file instead of two.
  const long = 'ü'.repeat(maxLogFileSize / 4);
  for (let line = 0; line < 5; line += 1) logger.log(`${line}${long}`);

  const log = await readLog();
  const numbers = log.map(({ messages }) =>
    messages.filter((message) => message.endsWith('ü')).map((message) => message[0]),
  );
  expect(numbers).toEqual([['0', '1'], ['2', '3'], ['4']]);
  expect(log[0]!.messages.at(-1)).toMatch(/^Logging will continue/);
});

test('lines on their way when the page goes are in the file after the next start, once', async () => {
  writer.init();
  logger.log('confirmed: ü');
  // Flushes the header and the first line, so that the confirmed position lies behind them before
  // append is replaced.
  await readLog();
  const append = vi.spyOn(files, 'append');
  const realAppend = append.getMockImplementation() ?? MobileFileSystem.prototype.append.bind(files);
  // The first line reaches the disk, but the page closes before it is told so. The others never reach the disk.
  append.mockImplementationOnce((...args) => realAppend(...args).then(() => new Promise(() => {})));
  // A promise that does not settle leaves its line unconfirmed, as when the page closes before the
  // disk answers.
  append.mockImplementation(() => new Promise(() => {}));
  for (const text of ['written: ü', 'lost: ü', 'lost too']) logger.log(text);
  // Hands over the lines of the first file at once and begins a second, so two files have
  // unconfirmed lines when the page ends.
  void bus.publish({ type: MessageTypes.StartNewLogFile, memberId: null });
  logger.log('waiting');
  const left = lastWords.endPage();
  // The next writer needs the real append to add what is missing.
  append.mockRestore();

  const nextBus = new MessageBus();
  new LoggingFromMessageBus(systemInfo, nextBus, files, left).init();
  // Adding the lines runs in the background after init. The third file is the one that the next
  // writer begins.
  await vi.waitFor(async () => expect(await readLog()).toHaveLength(3));
  const [first, second] = await readLog();
  // The file is longer than the confirmed position by the line that was written, so the next start
  // skips that many bytes and adds the rest. Positions are bytes; an offset in characters would go
  // wrong after the two-byte letters.
  expect(first!.messages.slice(1, -1)).toEqual(['confirmed: ü', 'written: ü', 'lost: ü', 'lost too']);
  // None of this file had reached the disk, so its position is 0 and its whole text is added.
  expect(second!.messages).toEqual([HEADER, expect.stringMatching(/^Logging continued/), 'waiting']);
});

test('lines of a hidden page, which may end without notice, go to the disk at once', async () => {
  writer.init();
  const append = vi.spyOn(files, 'append');
  const written = () => append.mock.calls.map(([, bytes]) => new TextDecoder().decode(bytes as Uint8Array)).join('');
  logger.log('before');
  void bus.publish({ type: MessageTypes.AppDeactivated });
  // The clock has not moved: the deactivation itself hands over what was waiting.
  expect(written()).toContain('before');
  logger.log('while hidden');
  expect(written()).toContain('while hidden');

  void bus.publish({ type: MessageTypes.AppActivated });
  logger.log('after');
  // Once the page is visible again, a line waits for the timer, which nobody advances here.
  expect(written()).not.toContain('after');
});

test('no password and no token reaches a file', async () => {
  writer.init();
  // The encoded credentials are searched for as well as the plain password, since either would
  // reveal it.
  const token = btoa('rider:s3cret!');
  // The password sits in JSON text inside an object, so redaction has to reach into nested strings
  // too.
  logger.log('failed', { headers: { Authorization: `Basic ${token}` }, data: JSON.stringify({ Password: 's3cret!' }) });
  logger.log(new Error(`refused: Basic ${token}`));
  const text = JSON.stringify(await readLog());
  expect(text).toContain('refused: Basic [removed]');
  expect(text).not.toMatch(new RegExp(`s3cret|${token}`));
});

test('a failure is in the log once, whoever else handles it', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // Also connects the warnings to the writer; logFailure reaches the file through that connection.
  writer.init();
  const cause = new Error(`refused: Basic ${btoa('rider:s3cret!')}`);
  logFailure('An edit was not saved', cause);
  // This error wraps a cause that is already logged, so it adds no second line.
  logFailure('An activity was not changed', new Error('Request failed', { cause }));
  expect((await readLog())[0]!.messages.slice(1)).toEqual(['An edit was not saved: Error: refused: Basic [removed]']);
});

test('a change of language is noted, and heads the next file', async () => {
  writer.init();
  void bus.publish({ type: MessageTypes.LocaleChanged, locale: Locale.German });
  void bus.publish({ type: MessageTypes.StartNewLogFile, memberId: null });
  const [before, after] = await readLog();
  // The line is written before the writer stores the new locale, so it can name both.
  expect(before!.messages[1]).toBe('Locale changed from en-US to de');
  expect(after!.messages[0]).toContain('culture:en-US;de,');
});

test('the list of finished files leaves out the one being written', async () => {
  // Subscribed before the request, because the answer comes as a message of its own.
  const listed = new Promise((resolve) => bus.subscribe(MessageTypes.CompleteLogs, ({ logs }) => resolve(logs)));
  writer.init();
  const finished = writer.getCurrentLogFileName()!;
  void bus.publish({ type: MessageTypes.DidLogin, id: 42 });
  void bus.publish({ type: MessageTypes.RequestCompleteLogs });
  // The sign-in renamed the finished file for member 42 and began another, which is left out by
  // its id.
  expect(await listed).toEqual([
    { name: finished, partition: '42', type: null, path: files.resolve(`log/${finished}_42.log`) },
  ]);
});

test('a disk that refuses one line loses that line only', async () => {
  // LogFile reports a refused append on the console.
  vi.spyOn(console, 'error').mockReturnValue();
  writer.init();
  vi.spyOn(files, 'append').mockRejectedValueOnce(new Error('disk full'));
  logger.log('lost');
  logger.log('kept');
  expect((await readLog())[0]!.messages.slice(1)).toEqual(['kept']);
});

// A blank member counts as none, and the path parts before 42 are dropped, so a member cannot lead
// the name out of the log folder.
test.each([
  [null, '63.log'],
  [' ', '63.log'],
  ['42', '63_42.log'],
  ['../../42', '63_42.log'],
])('a file of member %o is named %s', (partition, name) => expect(generateLogFileName('63', partition)).toBe(name));

// Behind an optional prefix come the id and then the member: bluegiga_55_7 gives id 55 and member
// 7. The kind comes from the folder, with the prefix added for bluegiga but not for stick; the log
// folder has none.
test.each([
  ['/documents/log/63_42.log', { name: '63', partition: '42', type: null }],
  ['/documents/log/63.log', { name: '63', partition: null, type: null }],
  ['/documents/ble/bluegiga_55_7.log', { name: '55', partition: '7', type: 'ble/bluegiga' }],
  ['/documents/ant/stick_55.log', { name: '55', partition: null, type: 'ant' }],
])('%s names its file, member and kind', (path, expected) =>
  expect(parseNameAndPartitionFromLogFile(path)).toEqual(expected),
);

describe('events of the machine', () => {
  it('are logged once each, however often listening begins, and its warnings are tracked', () => {
    const listeners = new Map<NativeLogEvent, Set<(payload: string) => void>>();
    const native = new NativeEventLogger(bus, logger, {
      addListener: (event, listener) => {
        // Each init passes new functions, so the set would hold both if the first were not
        // removed.
        const known = listeners.get(event) ?? new Set();
        listeners.set(event, known.add(listener));
        return () => known.delete(listener);
      },
    });
    const heard: unknown[] = [];
    bus.subscribe(MessageTypes.WriteLog, ({ message }) => heard.push(message));
    bus.subscribe(MessageTypes.TrackedAction, ({ value }) => heard.push(value));
    native.init();
    native.init();

    // Each listener gets the event's own name as payload, which makes the source visible in what
    // is heard.
    for (const [event, known] of listeners) for (const raise of known) raise(event);
    // The tracked action comes before the log line of the same event, and the one for the end
    // carries no payload.
    expect(heard).toEqual([
      'EVENT_LOG',
      { action: 'OnTrimMemoryCalled', value: 'EVENT_LOG_ON_TRIM_MEMORY' },
      'EVENT_LOG_ON_TRIM_MEMORY',
      { action: 'OnDestroyCalled', value: undefined },
      'EVENT_LOG_ON_DESTROY',
    ]);
  });
});
