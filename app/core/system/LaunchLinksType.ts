/*
 * Defines the container token by which code asks for launch links.
 */
import type { LaunchLinks } from '@platform/launch-link/LaunchLinks';
import { Token } from '../container/Token';

export const LaunchLinksType = Token.for<LaunchLinks>('LaunchLinks');
