/*
 * Records which devices a member has paired and whether they connect by themselves.
 */
import { defineTable } from './defineTable';

export const devicePairingTable = defineTable('DevicePairing', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  autoconnect: 'boolean',
  lastConnected: 'DateTime | null',
});
