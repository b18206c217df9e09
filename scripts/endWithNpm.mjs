import { isatty } from 'node:tty';

const BETWEEN_LOOKS = 250;
/** What `npm start` and `npm run dev` run. */
const OWN_SCRIPT = /^node scripts\/(start|dev)\.mjs$/;

/**
 * When `kill` ends npm, npm passes that on to the shell through which it has started this process, but Debian's shell
 * then ends without a word. So this process ends once its shell is gone. After `nohup` it goes on when the terminal is
 * closed, which ends npm and the shell too.
 */
export function endWithNpm() {
  let watch;
  // A shell that npm has started for something else has npm's variables too, and may end earlier than this process. On
  // Windows, a process keeps the number of its parent.
  if (OWN_SCRIPT.test(process.env.npm_lifecycle_script) && process.platform !== 'win32') {
    const shell = process.ppid;
    watch = setInterval(() => {
      if (process.ppid === shell) return;
      clearInterval(watch);
      // If the terminal was closed, this process hears of it in the meantime.
      watch = setTimeout(() => process.kill(process.pid, 'SIGTERM'), BETWEEN_LOOKS);
    }, BETWEEN_LOOKS).unref();
  }
  // Node undoes what `nohup` has set, but no stream leads to the terminal any more. A Mac leaves the input there.
  const streams = process.platform === 'darwin' ? [1, 2] : [0, 1, 2];
  if (!streams.some((stream) => isatty(stream))) process.on('SIGHUP', () => clearTimeout(watch));
}
