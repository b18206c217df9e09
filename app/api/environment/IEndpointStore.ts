import { Token } from '@app/core/container/Token';

/** The device's secure store: its entries are readable at all times and never leave this device. */
export interface IEndpointStore {
  /** Null when there is no such entry. */
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export const IEndpointStoreType = Token.for<IEndpointStore>('IEndpointStore');

/** Tells whether the signed-in member is an administrator. */
export const IsAdministratorType = Token.for<() => boolean>('IsAdministrator');
