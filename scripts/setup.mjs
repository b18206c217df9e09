import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit', ...options });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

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
  const wanted = `${lock} ${platform} ${arch}`;
  const marker = `${root}/node_modules/.installed`;
  if (existsSync(marker) && readFileSync(marker, 'utf8') === wanted) return;
  console.log('Installing packages …');
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
  writeFileSync(marker, wanted);
}
