import { EncryptionService } from './EncryptionService';

/** Workout files are kept as they are: nobody but the application reaches its folder. */
export class MobileEncryptionService extends EncryptionService {
  async encryptBuffer(bytes: Uint8Array): Promise<Uint8Array> {
    return bytes;
  }

  async decryptBuffer(bytes: Uint8Array): Promise<Uint8Array> {
    return bytes;
  }
}
