import type { FileStore } from '@platform/files/FileOperations';
import { foldPath } from '@platform/files/foldPath';
import { unzipSync, type UnzipFileInfo, Zip, ZipDeflate } from 'fflate';

/** How much is unpacked or packed before the page gets to draw again. */
const STEP_SIZE = 500_000;
/** Even a small archive reports its progress in this many steps. */
const MIN_STEPS = 10;

/** Packs folders into archives and unpacks them, both on the files of the application. Paths are absolute. */
export class ZipArchiver {
  constructor(private readonly files: FileStore) {}

  /**
   * Unpacks into a folder, which is created when missing. The files are first unpacked into a temporary folder and then
   * moved into place, so a new folder from the archive is complete or missing. `onProgress` gets a value from 0 to 1.
   */
  async extract(archive: Uint8Array, folder: string, onProgress?: (progress: number) => void): Promise<void> {
    const aside = `${foldPath(folder)}.unpacking`;
    const entries = entriesOf(archive);
    for (const { name } of entries) {
      if (!foldPath(`${aside}/${name}`).startsWith(`${aside}/`)) {
        throw new Error(`The archive is refused: "${name}" would lie outside its folder`);
      }
    }
    if (await this.files.find(aside)) await this.files.remove(aside);
    await this.files.makeFolder(aside);
    await this.unpack(archive, entries, aside, onProgress);
    await this.files.makeFolder(folder);
    await this.settle(aside, foldPath(folder));
    await this.files.remove(aside);
  }

  /** Packs what is in the folder; the names in the archive are relative to it. */
  async create(folder: string, archive: string): Promise<void> {
    const pieces: Uint8Array[] = [];
    const zip = new Zip((failure, piece) => {
      if (failure) throw failure;
      pieces.push(piece);
    });
    await this.pack(zip, foldPath(folder), '');
    zip.end();
    await this.files.write(archive, pieces);
  }

  private async unpack(
    archive: Uint8Array,
    entries: readonly UnzipFileInfo[],
    folder: string,
    onProgress: (progress: number) => void = () => undefined,
  ): Promise<void> {
    const total = entries.reduce((size, { originalSize }) => size + originalSize, 0);
    let done = 0;
    onProgress(0);
    for (const step of inSteps(entries, Math.min(STEP_SIZE, total / MIN_STEPS))) {
      const names = new Set(step.map(({ name }) => name));
      const contents = Object.entries(unzipSync(archive, { filter: ({ name }) => names.has(name) }));
      await Promise.all(contents.flatMap(([name, content]) => this.place(`${folder}/${name}`, content)));
      done += step.reduce((size, { originalSize }) => size + originalSize, 0);
      onProgress(total ? done / total : 1);
    }
  }

  private place(path: string, content: Uint8Array): Promise<void>[] {
    if (path.endsWith('/')) return [this.files.makeFolder(path)];
    return [this.files.makeFolder(path.slice(0, path.lastIndexOf('/'))), this.files.write(path, [content])];
  }

  /** Moves the contents of one folder into another, and merges the folders that exist in both. */
  private async settle(from: string, to: string): Promise<void> {
    for (const { path, name, isFolder } of await this.files.list(from)) {
      const target = `${to}/${name}`;
      if (isFolder && (await this.files.find(target))?.isFolder) await this.settle(path, target);
      else await this.files.move(path, target);
    }
  }

  private async pack(zip: Zip, folder: string, prefix: string): Promise<void> {
    for (const { path, name, isFolder, size } of await this.files.list(folder)) {
      if (isFolder) {
        await this.pack(zip, path, `${prefix}${name}/`);
        continue;
      }
      const file = new ZipDeflate(prefix + name);
      zip.add(file);
      for (let position = 0; position < size; position += STEP_SIZE) {
        file.push(await this.files.read(path, position, STEP_SIZE));
      }
      file.push(new Uint8Array(), true);
    }
  }
}

function entriesOf(archive: Uint8Array): UnzipFileInfo[] {
  const entries: UnzipFileInfo[] = [];
  unzipSync(archive, { filter: (entry) => entries.push(entry) < 0 });
  return entries;
}

function* inSteps(entries: readonly UnzipFileInfo[], stepSize: number): Iterable<UnzipFileInfo[]> {
  let step: UnzipFileInfo[] = [];
  let size = 0;
  for (const entry of entries) {
    step.push(entry);
    size += entry.originalSize;
    if (size < stepSize) continue;
    yield step;
    step = [];
    size = 0;
  }
  if (step.length) yield step;
}
