import { execFileSync } from 'node:child_process';
import { createHash, randomUUID } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { renewFolder } from './renewFolder.mjs';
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
  const sources = fingerprint();
  renewFolder(`${root}dist`, sources ?? randomUUID(), (workshop) => {
    console.log('Building the application …');
    // Every log file names the commit, if there is one yet.
    if (sources) {
      const format = '--format=%h(parentCommits=%P)';
      process.env.VITE_GIT_COMMIT_HASH ??= git('log', '-1', '--abbrev=10', format, '--ignore-missing', 'HEAD').trim();
    }
    const made = `${workshop}/dist`;
    // Vite refuses to build twice at a time, unless it is told that this does no harm.
    const options = ['--bypass-lock', '--logLevel', 'error', '--outDir', made];
    run(process.execPath, ['node_modules/vite/bin/vite.js', 'build', ...options]);
    return made;
  });
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  installPackages();
  buildIfChanged();
}
