/*
 * Checks that the lint setup refuses what it should and accepts the permitted counterparts. A
 * table holds small source files, each with the one rule that must refuse it, or null. They are
 * written to a temporary folder and linted there in a single run before the tests, which only read
 * the shared findings. Each row is then a test of its own.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { beforeAll, expect, test } from 'vitest';

const root = fileURLToPath(new URL('../..', import.meta.url));
const FLOORS = 'house(floors)';

const forgottenCase = `
  export function read(answer: 'yes' | 'no' | 'later'): boolean {
    switch (answer) {
      case 'yes':
        return true;
      default:
        return false;
    }
  }`;

/**
 * `request` starts as `++latest` and is later compared with `latest`, which is the pattern that
 * the rule looks for.
 */
const counted = `
  let latest = 0;
  export async function ask(answer: Promise<string>): Promise<string | null> {
    const request = ++latest;
    const text = await answer;
    return request === latest ? text : null;
  }`;

/**
 * The path of a row matters as much as its source, because it decides the floor: `app/data` lies
 * below `app/domain`, so that import goes uphill. Most imported files don't exist in the temporary
 * folder, and needn't, since the floors rule judges paths alone. The egg and the hen must both be
 * there, as they form the cycle, which is reported once in each.
 */
const planted: readonly [file: string, source: string, refusedBy: string | null][] = [
  ['app/data/uphill.ts', "import '@app/domain/member/Member';", FLOORS],
  ['app/data/uphillType.ts', "export type { Member } from '../domain/member/Member';", FLOORS],
  ['app/core/uphillOnDemand.ts', "await import('@app/shell/start');", FLOORS],
  ['app/domain/downhill.ts', "import '@app/data/files/FileSystem';", null],
  ['app/views/login/otherFeature.ts', "import '../account/Account';", FLOORS],
  ['app/views/login/parts/ownFeature.ts', "import '../LoginView';", null],
  ['app/attic/noFloor.ts', "import '@app/core/enumerations';", FLOORS],
  ['platform/files/application.ts', "import '@app/core/enumerations';", FLOORS],
  ['service/database.ts', "import '@app/data/files/FileSystem';", FLOORS],
  ['assets/workouts/served.ts', "import '@service/startService';", FLOORS],
  ['service/levels/uphill.ts', "import '../plans/basis';", FLOORS],
  ['service/plans/uphill.ts', "import './adaptation/illness';", FLOORS],
  ['service/plans/adaptation/downhill.ts', "import '../basis';", null],
  ['service/attic/noFloor.ts', "import '../store/Store';", FLOORS],
  ['service/store/top.ts', "import '../allResources';", FLOORS],
  ['service/arithmetic.ts', "import '@app/formats/workout-file/makeCourse';", null],
  ['app/shell/harness.ts', "import '@testing/testDevice';", FLOORS],
  ['app/core/anything.test.ts', "import '@testing/testDevice';\nimport '@app/shell/start';", null],
  ['app/core/egg.ts', "import './hen';", 'import(no-cycle)'],
  ['app/core/hen.ts', "import './egg';", 'import(no-cycle)'],
  ['app/core/floating.ts', 'Promise.resolve();', 'typescript(no-floating-promises)'],
  ['app/core/forgottenCase.ts', forgottenCase, 'typescript(switch-exhaustiveness-check)'],
  ['app/core/counted.ts', counted, 'house(latest-only)'],
  ['app/core/dayOfNow.ts', 'const now = utcNow();\nexport const day = toStoredDay(now);', 'house(today)'],
  ['app/core/dayOfRide.ts', 'export const day = toStoredDay(ride.dateTime);', null],
  [
    'app/core/startOfToday.ts',
    "export const day = getLocalNow(zone).subtract(1, 'week').startOf('day');",
    'house(today)',
  ],
  ['app/core/isOver.ts', "export const isOver = end.isBefore(utcNow(), 'day');", 'house(today)'],
  ['app/core/isRecent.ts', "export const isRecent = utcNow().diff(end, 'hours') < 1;", null],
  ['app/core/hasBegun.ts', 'export const hasBegun = moment().isAfter(plan.start);', 'house(today)'],
  ['app/core/hasBegunThere.ts', 'export const hasBegun = moment.tz(zone).isAfter(plan.start);', 'house(today)'],
  ['app/core/stamp.ts', 'export const stamp = Date.now();', 'house(clock)'],
  ['app/core/title.ts', 'export const { title } = document;', 'eslint(no-restricted-globals)'],
];

/**
 * Filled once by `beforeAll` and only read afterwards.
 */
let findings: readonly { filename: string; code: string }[];

// The files are planted in a folder of their own, so that a lint or a build running meanwhile doesn't see them.
beforeAll(() => {
  const folder = mkdtempSync(join(tmpdir(), 'velantor-lint-'));
  // Both keep their place relative to the folder. The floors rule derives the repository's root
  // from its own location, so the copied rule takes the temporary folder for the root and sees
  // paths such as `app/data/uphill.ts`.
  for (const path of ['.oxlintrc.json', 'scripts/lint'])
    cpSync(join(root, path), join(folder, path), { recursive: true });
  // A link makes the installed linter and packages available without copying them. Removing the
  // folder later deletes the link, not what it points to.
  symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'));
  for (const [file, source] of planted) {
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    writeFileSync(join(folder, file), source);
  }
  const files = planted.map(([file]) => file);
  // The exit status is ignored, since a linter that finds errors is expected to fail here. What
  // counts is the JSON on its standard output.
  const { stdout } = spawnSync('npx', ['oxlint', '--format=json', ...files], { cwd: folder, encoding: 'utf8' });
  rmSync(folder, { recursive: true });
  findings = JSON.parse(stdout).diagnostics;
}, 60_000);

test.each(planted)('judges %s', (file, _source, refusedBy) => {
  // The comparison is with the whole list, so a second finding in the same file fails the test
  // just as a missing one does. A null expects an empty list.
  const rules = findings.filter(({ filename }) => filename === file).map(({ code }) => code);
  expect(rules).toEqual(refusedBy ? [refusedBy] : []);
});
