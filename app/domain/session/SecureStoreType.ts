import { Token } from '@app/core/container/Token';
import type { SecureStore } from '@platform/secure-store/SecureStore';

export const SecureStoreType = Token.for<SecureStore>('SecureStore');
