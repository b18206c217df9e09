import { Token } from '@app/core/container/Token';

/** Tells whether the signed-in member is an administrator. */
export const IsAdministratorType = Token.for<() => boolean>('IsAdministrator');
