/*
 * Defines the container token by which code asks for network information.
 */
import type { NetworkInfo } from '@platform/network/NetworkInfo';
import { Token } from '../container/Token';

export const NetworkInfoType = Token.for<NetworkInfo>('NetworkInfo');
