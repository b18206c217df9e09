/*
 * Defines the container token by which code asks for the secure store.
 */
import type { SecureStore } from '@platform/secure-store/SecureStore';
import { Token } from '../container/Token';

export const SecureStoreType = Token.for<SecureStore>('SecureStore');
