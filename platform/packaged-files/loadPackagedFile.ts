/** Packaged data is fetched at the first start, and not kept in the page. */
export class PackagedFileMissing extends Error {
  override readonly name = 'PackagedFileMissing';
}

export async function loadPackagedFile(name: string): Promise<Uint8Array> {
  const response = await fetch(`./${name}`).catch((failure: unknown) => {
    throw new PackagedFileMissing(`${name} could not be loaded: ${String(failure)}`);
  });
  if (!response.ok) throw new PackagedFileMissing(`${name} could not be loaded: status ${response.status}`);
  return new Uint8Array(await response.arrayBuffer());
}
