import * as fs from 'node:fs';

/** Begins the name of a folder in which new content is prepared. */
const WORKSHOP = '.set-up-';
/** Nobody works longer in a workshop. */
const LONGEST_WORK = 600_000;
const REMOVE = { recursive: true, force: true, maxRetries: 10 };

export const contentOf = (folder) => fs.readdirSync(folder).filter((name) => !name.startsWith(WORKSHOP));

/**
 * Fills a folder anew, unless it still has what was made from the same `sources`. `make` returns where the new content is,
 * which takes the place of the old once it is complete. So a process that is broken off, or does the same at the same time,
 * spoils nothing. All happens inside the folder, because in a container that can be a volume, which cannot be moved.
 */
export function renewFolder(folder, sources, make) {
  try {
    renew(folder, sources, make);
  } catch (error) {
    // The system's message says what it refuses. Any other error is a fault of these scripts.
    console.error(error.syscall ? error.message : error);
    if (error.code === 'EACCES')
      console.error('After "sudo npm start" or "sudo git clone", make the folder yours again: sudo chown -R $USER .');
    process.exit(1);
  }
}

function renew(folder, sources, make) {
  const marker = `${folder}/.made-from`;
  const list = `${folder}/.package-lock.json`;
  // Whoever removes packages by hand changes these names, and whoever uses npm its list of what is installed.
  const state = () => {
    const names = fs.readdirSync(folder).filter((name) => !name.startsWith('.'));
    return [sources, ...names, read(list)].join();
  };
  const isCurrent = () => read(marker) === state();

  fs.mkdirSync(folder, { recursive: true });
  for (const name of fs.readdirSync(folder).filter((each) => each.startsWith(WORKSHOP))) {
    try {
      const age = Date.now() - fs.statSync(`${folder}/${name}`).mtimeMs;
      if (age > LONGEST_WORK) fs.rmSync(`${folder}/${name}`, REMOVE);
    } catch {
      // Another process has removed it, or it belongs to another user.
    }
  }
  if (isCurrent()) return;

  const workshop = fs.mkdtempSync(`${folder}/${WORKSHOP}`);
  const close = () => fs.rmSync(workshop, REMOVE);
  process.once('exit', close);
  const made = make(workshop);
  if (!isCurrent()) {
    fs.rmSync(marker, REMOVE);
    const old = fs.mkdtempSync(`${workshop}/old-`);
    for (const name of contentOf(folder)) move(`${folder}/${name}`, `${old}/${name}`, false);
    for (const name of fs.readdirSync(made)) move(`${made}/${name}`, `${folder}/${name}`);
    fs.writeFileSync(marker, state());
  }
  close();
}

/** Nothing, if the file is not there: another process may be removing it. */
function read(file) {
  try {
    return fs.readFileSync(file, 'utf8');
  } catch {
    return '';
  }
}

/**
 * What cannot be moved is copied if it is still needed: on Windows while a virus scanner reads in it, in a container if it
 * came with the image.
 */
function move(from, to, isNeeded = true) {
  try {
    fs.renameSync(from, to);
  } catch ({ code }) {
    // Another process has just moved it, or put the same there, which XFS calls EEXIST.
    if (['ENOENT', 'ENOTEMPTY', 'EEXIST'].includes(code)) return;
    if (isNeeded) fs.cpSync(from, to, { recursive: true, verbatimSymlinks: true });
    fs.rmSync(from, REMOVE);
  }
}
