import { isWhole } from './isWhole';

/** The first start could not fetch the packaged data, which is not part of the page itself. */
export class PackagedFileMissing extends Error {
  override readonly name = 'PackagedFileMissing';
}

export async function loadPackagedFile(name: string): Promise<Uint8Array> {
  const response = await fetch(`./${name}`).catch((failure: unknown) => {
    throw new PackagedFileMissing(`${name} could not be loaded: ${String(failure)}`);
  });
  if (!response.ok) throw new PackagedFileMissing(`${name} could not be loaded: status ${response.status}`);
  const content = new Uint8Array(await response.arrayBuffer().catch(() => new ArrayBuffer(0)));
  // A proxy may have truncated the file or answered with a page of its own.
  if (!isWhole(content)) throw new PackagedFileMissing(`${name} arrived broken, with ${content.length} bytes`);
  return content;
}
