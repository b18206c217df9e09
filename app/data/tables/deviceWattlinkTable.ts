import { WattlinkMode } from '@app/core/enumerations';
import { defineTable } from './defineTable';

/** How a trainer's power is matched to a power meter; the offset and the responsiveness each serve one mode only. */
export const deviceWattlinkTable = defineTable('DeviceWattlink', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  wattlinkMode: ['WattlinkMode', { property: 'mode', defaultValue: WattlinkMode.AutoV2 }],
  wattlinkManualOffset: ['number | null', { property: 'manualOffset' }],
  wattlinkAutoV2Responsiveness: ['number', { property: 'autoV2Responsiveness', defaultValue: 0.5 }],
});
