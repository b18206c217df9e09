/** Encodes workout files for the disk and decodes them again. The class is also its own container identifier. */
export abstract class EncryptionService {
  abstract encryptBuffer(bytes: Uint8Array): Promise<Uint8Array>;
  abstract decryptBuffer(bytes: Uint8Array): Promise<Uint8Array>;
}

/** Workout files are stored unencrypted, because only the application can reach their folder. */
export class MobileEncryptionService extends EncryptionService {
  async encryptBuffer(bytes: Uint8Array): Promise<Uint8Array> {
    return bytes;
  }

  async decryptBuffer(bytes: Uint8Array): Promise<Uint8Array> {
    return bytes;
  }
}
