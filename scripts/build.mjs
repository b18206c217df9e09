import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { installPackages, root, run } from './setup.mjs';

const SOURCES = [
  'app',
  'platform',
  'service',
  'assets',
  'packaging',
  'scripts',
  'index.html',
  'vite.config.ts',
  'package-lock.json',
];

const git = (...args) => execFileSync('git', args, { cwd: root, maxBuffer: 1e9 }).toString();

/**
 * A hash that changes with every source file and with the settings that are built in. Without git there is none, and the
 * application is built at each start. The same holds in a folder that another repository ignores.
 */
function fingerprint() {
  try {
    const files = git('ls-files', '-z', '--cached', '--others', '--exclude-standard', ...SOURCES)
      .split('\0')
      .filter(Boolean);
    if (!files.length) return null;
    const settings = Object.keys(process.env).filter((name) => name.startsWith('VITE_'));
    const hash = createHash('sha256').update(JSON.stringify(process.env, settings.sort()));
    for (const file of files.filter((name) => existsSync(`${root}/${name}`)).sort()) {
      hash
        .update(file)
        .update('\0')
        .update(readFileSync(`${root}/${file}`));
    }
    return hash.digest('hex');
  } catch {
    return null;
  }
}

export function buildIfChanged() {
  const marker = `${root}/dist/.built-from`;
  const sources = fingerprint();
  if (sources && existsSync(marker) && readFileSync(marker, 'utf8') === sources) return;
  console.log('Building the application …');
  // Every log file names the commit, if there is one yet.
  if (sources) {
    const format = '--format=%h(parentCommits=%P)';
    process.env.VITE_GIT_COMMIT_HASH ??= git('log', '-1', '--abbrev=10', format, '--ignore-missing', 'HEAD').trim();
  }
  run(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'error']);
  if (sources) writeFileSync(marker, sources);
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  installPackages();
  buildIfChanged();
}
