/** For tests: the raw contents of the database, as an attacker would find them. */
export async function readRawEntries(): Promise<{ keys: CryptoKey[]; bytes: string }> {
  // The store must have created the database before. Opened here first, it would come into being
  // without object stores, and the transactions below would throw.
  const database = await settle(indexedDB.open('velantor-secrets'));
  const all = (name: string) => settle(database.transaction(name).objectStore(name).getAll());
  const secrets = (await all('secrets')) as { nonce: Uint8Array; content: ArrayBuffer }[];
  const keys = (await all('keys')) as CryptoKey[];
  // A connection left open would block the deletion by which the store removes an entry.
  database.close();
  return { keys, bytes: secrets.map(({ content }) => new TextDecoder().decode(content)).join('\n') };
}

function settle<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
