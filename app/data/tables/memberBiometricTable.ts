/*
 * Stores biometric values of members; the row's own id is the key, so one member can have several
 * of a type.
 */
import { defineTable } from './defineTable';

export const memberBiometricTable = defineTable('MemberBiometric', {
  id: 'number',
  memberId: 'number',
  type: 'BiometricType',
  value: 'number | null',
  updated: 'DateTime',
});
