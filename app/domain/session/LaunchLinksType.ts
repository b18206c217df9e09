/*
 * Creates the token under which the platform's launch links are injected.
 */
import { Token } from '@app/core/container/Token';
import type { LaunchLinks } from '@platform/launch-link/LaunchLinks';

export const LaunchLinksType = Token.for<LaunchLinks>('LaunchLinks');
