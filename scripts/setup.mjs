import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, realpathSync, writeFileSync } from 'node:fs';
import { sep } from 'node:path';
import { fileURLToPath } from 'node:url';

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
  const lock = createHash('sha256')
    .update(readFileSync(`${root}/package-lock.json`))
    .digest('hex');
  const wanted = `${lock} ${platform} ${arch} ${INSTALL}`;
  const marker = `${root}/node_modules/.installed`;
  if (existsSync(marker) && readFileSync(marker, 'utf8') === wanted) return;
  console.log('Installing packages …');
  // On Windows npm is a script, which only a shell starts. The packages run with an older Node than some of them ask for.
  run(`${INSTALL} --engine-strict=false`, [], { shell: true });
  writeFileSync(marker, wanted);
}
