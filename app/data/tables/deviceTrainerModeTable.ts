/*
 * Keeps a trainer's mode and its resistance values for each device and member.
 */
import { defineTable } from './defineTable';

export const deviceTrainerModeTable = defineTable('DeviceTrainerMode', {
  id: 'number',
  deviceId: 'string',
  memberId: 'number',
  trainerMode: 'TrainerMode | null',
  resistanceScale: 'number | null',
  standardLevel: 'StandardLevel | null',
});
