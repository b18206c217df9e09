/** What workout files pass through to and from the disk. Also the identifier under which the container gives it. */
export abstract class EncryptionService {
  abstract encryptBuffer(bytes: Uint8Array): Promise<Uint8Array>;
  abstract decryptBuffer(bytes: Uint8Array): Promise<Uint8Array>;
}

/** Workout files are kept as they are: nobody but the application reaches its folder. */
export class MobileEncryptionService extends EncryptionService {
  async encryptBuffer(bytes: Uint8Array): Promise<Uint8Array> {
    return bytes;
  }

  async decryptBuffer(bytes: Uint8Array): Promise<Uint8Array> {
    return bytes;
  }
}
