/*
 * Lists the Bluetooth services that the app knows and finds them again by uuid. Code that means a
 * certain service takes it from Services by its key; code that has only a uuid from a device goes
 * through ServicesMap, which is built once from the same list. An entry added to the list is thus
 * found both ways. The satisfies clause checks the entries and still keeps their exact keys for
 * the type.
 */
import { mapify } from '@app/core/tools/collections';
import { type ServiceEntry, standardUuid } from './entries';

/** Only these services are discovered. */
export const Services = {
  GenericAccess: { uuid: standardUuid(0x1800), name: 'Generic Access' },
  GenericAttribute: { uuid: standardUuid(0x1801), name: 'Generic Attribute' },
  DeviceInformation: { uuid: standardUuid(0x180a), name: 'Device Information' },
  Elite: { uuid: '347b0001-7635-408b-8918-8ff3949ce592', name: 'Elite', isAdvertised: true },
  HeartRate: { uuid: standardUuid(0x180d), name: 'Heart Rate', isAdvertised: true },
  BatteryService: { uuid: standardUuid(0x180f), name: 'Battery Service' },
  CyclingSpeedAndCadence: { uuid: standardUuid(0x1816), name: 'Cycling Speed and Cadence', isAdvertised: true },
  CyclingPower: { uuid: standardUuid(0x1818), name: 'Cycling Power', isAdvertised: true },
  FitnessMachine: { uuid: standardUuid(0x1826), name: 'Fitness Machine', isAdvertised: true },
  KineticZeZido: { uuid: 'e9410100-b434-446b-b5cc-36592fc4c724', name: 'Kinetic ZeZido', isAdvertised: true },
  KineticSmartControl: {
    uuid: 'e9410200-b434-446b-b5cc-36592fc4c724',
    name: 'Kinetic Smart Control',
    isAdvertised: true,
  },
  PowerBeam: { uuid: 'c0f4013a-a837-4165-bab9-654ef70747c6', name: 'Power Beam', isAdvertised: true },
  TacxNotify: { uuid: '6e40fec1-b5a3-f393-e0a9-e50e24dcca9e', name: 'Tacx Notify', isAdvertised: true },
  WahooService01: { uuid: 'a026ee01-0a7d-4ab3-97fa-f1500f9feb8b', name: 'Wahoo Service 1' },
  WahooService03: { uuid: 'a026ee03-0a7d-4ab3-97fa-f1500f9feb8b', name: 'Wahoo Service 3' },
  WahooService06: { uuid: 'a026ee06-0a7d-4ab3-97fa-f1500f9feb8b', name: 'Wahoo Service 6' },
  WahooAdvancedFitnessMachineService: {
    uuid: 'a026ee0b-0a7d-4ab3-97fa-f1500f9feb8b',
    name: 'Wahoo Advanced Fitness Machine Service',
  },
} satisfies Record<string, ServiceEntry>;

/**
 * The uuid is compared as a string, so its spelling has to match. The ones written out above are
 * in lower case.
 */
export const ServicesMap: ReadonlyMap<string, ServiceEntry> = mapify(Object.values(Services), ({ uuid }) => uuid);

/**
 * Undefined for a service that is not listed, so the caller needs a text of its own for that.
 */
export function prettyServiceName(uuid: string): string | undefined {
  return ServicesMap.get(uuid)?.name;
}
