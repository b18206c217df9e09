import { spawnSync } from 'node:child_process';

export function findChromium() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  for (const name of ['chromium', 'chromium-browser', 'google-chrome']) {
    const { status, stdout } = spawnSync('sh', ['-c', `command -v ${name}`], { encoding: 'utf8' });
    if (status === 0) return stdout.trim();
  }
  return null;
}

/** In older ones, what a page could not load or had deleted is out of reach until they are started again. */
const OLDEST_VERSION = 156;

function isChromiumReady() {
  const path = findChromium();
  if (!path) return false;
  const [version] = /\d+/.exec(spawnSync(path, ['--version'], { encoding: 'utf8' }).stdout) ?? [];
  return !(Number(version) < OLDEST_VERSION);
}

/** The journeys need a real browser. Debian's is installed where that is possible; elsewhere we say how. */
export function ensureChromium() {
  if (isChromiumReady()) return;
  const canInstall = process.getuid?.() === 0 && spawnSync('sh', ['-c', 'command -v apt-get']).status === 0;
  if (canInstall) {
    console.log('Installing Chromium …');
    spawnSync('sh', ['-c', 'apt-get update -qq && apt-get install -y -qq chromium'], {
      stdio: ['ignore', 'ignore', 'inherit'],
    });
    if (isChromiumReady()) return;
  }
  console.error(
    `The tests drive Chromium ${OLDEST_VERSION} or newer, and none was found.\n` +
      'On Debian: sudo apt-get install chromium. Elsewhere: install it and set CHROMIUM_PATH to its program file.',
  );
  process.exit(1);
}
