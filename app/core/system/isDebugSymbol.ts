import { Token } from '../container/Token';

/** Whether this is a build for developers. */
export const isDebugSymbol = Token.for<boolean>('isDebug');
