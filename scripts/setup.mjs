import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  copyFileSync,
  existsSync,
  lstatSync,
  readdirSync,
  readFileSync,
  realpathSync,
  rmSync,
  statfsSync,
} from 'node:fs';
import { sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { contentOf, renewFolder } from './renewFolder.mjs';

const folder = realpathSync.native(fileURLToPath(new URL('..', import.meta.url)));
/** As Vite names files: with slashes, and in the disk's own upper and lower case, which Windows ignores. */
export const root = `${folder.replaceAll(sep, '/')}/`;

/** Runs a program without the machine's `NODE_ENV`, which can make npm leave out packages and Vite the offline copy. */
export function run(command, args, options = {}) {
  const env = { ...process.env, NODE_ENV: undefined };
  const { status, signal, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit', env, ...options });
  if (error) throw error;
  // The terminal was closed. After `nohup` this process goes on, and so does its work.
  if (signal === 'SIGHUP') return run(command, args, options);
  if (signal === 'SIGKILL')
    console.error('The system has ended this, probably for want of memory. Free some, and try again.');
  if (status !== 0) process.exit(status ?? 1);
}

/** In bytes. The packages need a little less. */
const LEAST_ROOM = 500e6;
/** The machine's npm may be set to leave out some kinds of packages. */
const INSTALL = 'npm ci --include=dev --include=optional --include=peer --no-audit --no-fund --loglevel=error';

/** Installs the packages of the lock file for this kind of machine, unless just these are installed already. */
export function installPackages() {
  const { platform, arch, versions } = process;
  const leastNode = JSON.parse(readFileSync(`${root}/package.json`, 'utf8')).engines.node.replace('>=', '');
  // An older one fails somewhere in the packages, with a message that doesn't tell why.
  if (versions.node.localeCompare(leastNode, 'en', { numeric: true }) < 0) {
    console.error(`Velantor needs Node ${leastNode} or newer, and this is ${versions.node}.`);
    process.exit(1);
  }
  if (/[#?]/.test(folder)) {
    console.error(`Velantor cannot be built in a folder with # or ? in its name. Rename it, and try again: ${folder}`);
    process.exit(1);
  }
  const lock = createHash('sha256')
    .update(readFileSync(`${root}/package-lock.json`))
    .digest('hex');
  const packages = `${root}node_modules`;
  // Through a link, packages find each other only in a folder of the same name. npm replaces a link, too.
  const isLink = lstatSync(packages, { throwIfNoEntry: false })?.isSymbolicLink();
  const isUsable = existsSync(packages) && realpathSync(packages).endsWith('node_modules');
  if (isLink && !isUsable) rmSync(packages, { recursive: true });
  renewFolder(packages, `${lock} ${platform} ${arch} ${INSTALL}`, (workshop) => {
    console.log('Installing packages (half a gigabyte) …');
    const room = () => {
      const { bavail, bsize } = statfsSync(workshop);
      return bavail * bsize;
    };
    // Without a network there are no new ones. So the old ones go first only if the disk lacks room for both, and for those
    // of other processes that are installing too: each has a workshop.
    const old = contentOf(packages);
    const workshops = readdirSync(packages).length - old.length;
    if (room() < workshops * LEAST_ROOM)
      for (const name of old) rmSync(`${packages}/${name}`, { recursive: true, force: true });
    // On a full disk, npm tells another reason, or leaves files empty and calls that a success.
    if (room() && room() < LEAST_ROOM) {
      console.error('The disk has too little room. Make some, and try again.');
      process.exit(1);
    }
    for (const file of ['package.json', 'package-lock.json', '.npmrc'])
      if (existsSync(`${root}${file}`)) copyFileSync(`${root}${file}`, `${workshop}/${file}`);
    // On Windows npm is a script, which only a shell starts. When the terminal is closed, the shell ends at once, and npm
    // later: the pipe makes this wait for both.
    const options = { cwd: workshop, shell: true, stdio: ['inherit', 'inherit', 'inherit', 'pipe'] };
    // The packages run with an older Node than some of them ask for.
    run(`${INSTALL} --engine-strict=false`, [], options);
    return `${workshop}/node_modules`;
  });
}
