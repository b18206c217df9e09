import { OneAtATime } from '../scheduling/OneAtATime';
import { answerOfBrowser } from '../storage/answerOfBrowser';
import type { SecureStore } from './SecureStore';

const DATABASE = 'velantor-secrets';
const KEYS = 'keys';
const SECRETS = 'secrets';
const MASTER = 'master';
const ALGORITHM = 'AES-GCM';
/** AES-GCM needs a nonce of this length, which must never be used twice. */
const NONCE_BYTES = 12;

declare global {
  interface Navigator {
    /** Only Chromium has storage buckets. */
    readonly storageBuckets?: {
      open(name: string, options?: { persisted: boolean }): Promise<{ readonly indexedDB: IDBFactory }>;
      keys(): Promise<readonly string[]>;
      delete(name: string): Promise<void>;
    };
  }
}

const buckets = () => globalThis.navigator?.storageBuckets;

interface Sealed {
  readonly nonce: Uint8Array<ArrayBuffer>;
  readonly content: ArrayBuffer;
}

interface Vault {
  /** Held because no transaction ends any more once the browser has collected the bucket of an open database. */
  readonly bucket: object | undefined;
  readonly database: IDBDatabase;
  readonly master: CryptoKey;
}

/**
 * Stores encrypted entries in IndexedDB, under a key that scripts cannot export. Operations run one at a time, in the
 * order in which they were called.
 */
export class BrowserSecureStore implements SecureStore {
  private vault: Promise<Vault> | null = null;
  private readonly operations = new OneAtATime();

  get(key: string): Promise<string | null> {
    return this.enqueue((vault) => read(vault, key));
  }

  set(key: string, value: string): Promise<void> {
    return this.enqueue((vault) => write(vault, key, value));
  }

  /**
   * A deleted record stays in the browser's files, beside the key that opens it. So the whole database is deleted, key
   * included, and the other entries move to a new one.
   */
  remove(key: string): Promise<void> {
    return this.enqueue(async (vault) => {
      const names = await run<string[]>(vault.database, SECRETS, 'readonly', (store) => store.getAllKeys());
      if (!names.includes(key)) return;
      const others = names.filter((name) => name !== key);
      // An entry that cannot be read must not keep this one in the store.
      const values = await Promise.all(others.map((name) => read(vault, name).catch(() => null)));
      vault.database.close();
      this.vault = null;
      await destroyVault();
      for (const [index, value] of values.entries()) {
        if (value !== null) await write(await this.open(), others[index]!, value);
      }
    });
  }

  private enqueue<T>(work: (vault: Vault) => Promise<T>): Promise<T> {
    return this.operations.run(async () => work(await this.open()));
  }

  /** After a long silence, everything fails at once until the browser has answered after all. */
  private open(): Promise<Vault> {
    if (this.vault) return this.vault;
    const opening = openVault(() => (this.vault = null));
    opening.then(
      () => (this.vault = opening),
      () => (this.vault = null),
    );
    return (this.vault = answerOfBrowser(opening));
  }
}

async function read({ database, master }: Vault, key: string): Promise<string | null> {
  const sealed = await run<Sealed | undefined>(database, SECRETS, 'readonly', (store) => store.get(key));
  return sealed ? unseal(master, key, sealed) : null;
}

async function write({ database, master }: Vault, key: string, value: string): Promise<void> {
  const sealed = await seal(master, key, value);
  await run(database, SECRETS, 'readwrite', (store) => store.put(sealed, key));
}

async function openVault(onClosed: () => void): Promise<Vault> {
  const bucket = await buckets()?.open(DATABASE, { persisted: true });
  const opening = (bucket?.indexedDB ?? indexedDB).open(DATABASE, 1);
  opening.onupgradeneeded = () => {
    opening.result.createObjectStore(KEYS);
    opening.result.createObjectStore(SECRETS);
  };
  const database = await resultOf(opening);
  database.onclose = onClosed;
  // The open connection of another tab would block the deletion of the database.
  database.onversionchange = () => {
    database.close();
    onClosed();
  };
  const known = await run<CryptoKey | undefined>(database, KEYS, 'readonly', (store) => store.get(MASTER));
  return { bucket, database, master: known ?? (await createMaster(database)) };
}

/** Chromium leaves a deleted database in a file that it shares with others; a deleted bucket leaves no file. */
async function destroyVault(): Promise<void> {
  await (buckets()?.delete(DATABASE) ?? resultOf(indexedDB.deleteDatabase(DATABASE)));
}

async function createMaster(database: IDBDatabase): Promise<CryptoKey> {
  const master = await crypto.subtle.generateKey({ name: ALGORITHM, length: 256 }, false, ['encrypt', 'decrypt']);
  await run(database, KEYS, 'readwrite', (store) => store.add(master, MASTER));
  return master;
}

/** The entry's name is authenticated with its value, so that one entry cannot be swapped for another. */
const cipher = (key: string, nonce: Uint8Array<ArrayBuffer>) => ({
  name: ALGORITHM,
  iv: nonce,
  additionalData: new TextEncoder().encode(key),
});

async function seal(master: CryptoKey, key: string, value: string): Promise<Sealed> {
  const nonce = crypto.getRandomValues(new Uint8Array(NONCE_BYTES));
  return { nonce, content: await crypto.subtle.encrypt(cipher(key, nonce), master, new TextEncoder().encode(value)) };
}

async function unseal(master: CryptoKey, key: string, { nonce, content }: Sealed): Promise<string> {
  return new TextDecoder().decode(await crypto.subtle.decrypt(cipher(key, nonce), master, content));
}

/** Settles when the transaction is on the disk. */
function run<T>(
  database: IDBDatabase,
  name: string,
  mode: IDBTransactionMode,
  ask: (store: IDBObjectStore) => IDBRequest,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(name, mode, { durability: 'strict' });
    const request = ask(transaction.objectStore(name));
    transaction.oncomplete = () => resolve(request.result as T);
    transaction.onabort = () => reject(transaction.error ?? new Error('The secure store failed'));
  });
}

function resultOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error('The secure store does not open'));
  });
}
