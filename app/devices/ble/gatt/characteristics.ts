/*
 * Lists the characteristics that the app knows and indexes them by uuid. An entry states how its
 * bytes are decoded: as text, through fields, or not at all. The small helpers build the entries
 * that need no fields. The map is derived from the list and the measurements from the map, once at
 * load, so an entry added to the list reaches the map, and the measurements too if it has
 * `readingsIn`.
 */
import { mapify } from '@app/core/tools/collections';
import { WahooCyclingPowerControlPoint } from '../wahoo/wahooProtocol';
import { type CharacteristicEntry, type ParsedValue, standardUuid } from './entries';
import { unsigned } from './fields';
import {
  FitnessMachineControlPoint,
  FitnessMachineFeature,
  FitnessMachineIndoorBikeData,
  FitnessMachineResistanceRange,
  FitnessMachineStatus,
  FitnessMachineSupportedPowerRange,
} from './fitnessMachine';
import { CscMeasurement, CyclingPowerMeasurement, HeartRateMeasurement } from './measurements';

/** A number is one that the Bluetooth standard assigns. */
function raw(id: number | Lowercase<string>, name: string): CharacteristicEntry<Uint8Array> {
  // 0x2a01 becomes '00002a01-0000-1000-8000-00805f9b34fb', while a text id is used as it stands
  // and must be in lower case to match. With neither `isText` nor `fields`, `interpret` gives null
  // and the bytes themselves become the value.
  return { uuid: typeof id === 'number' ? standardUuid(id) : id, name };
}

/** The maker's behaviour decodes these bytes into power, cadence and speed. */
function rawTrainerData(uuid: Lowercase<string>, name: string): CharacteristicEntry<Uint8Array> {
  // The function ignores the value and names all three kinds each time, whatever the bytes hold.
  // Its presence is also what puts the entry into `MEASUREMENTS`.
  return { uuid, name, readingsIn: () => ['power', 'cadence', 'speed'] };
}

/** A value without any text stays its empty bytes. */
function text(id: number, name: string): CharacteristicEntry<string | Uint8Array> {
  // The value is a bare string, so it carries no timestamp or `_raw`, and the augmentors are not
  // run on it.
  return { uuid: standardUuid(id), name, isText: true };
}

/**
 * The byte 0x55 gives `{ batteryLevel: { level: 85 } }`. From an empty value the group is still
 * stored but as `{}`, because the cut-off `level` stays absent, so readers must allow for a
 * missing level.
 */
const BatteryLevel: CharacteristicEntry<ParsedValue & { readonly batteryLevel?: { readonly level?: number } }> = {
  uuid: standardUuid(0x2a19),
  name: 'Battery Level Characteristic',
  fields: [{ prop: 'batteryLevel', fields: [unsigned('level', 1)] }],
};

/**
 * The byte is replaced by the text beside its number, so 1 gives the second text. A number that is
 * not listed, such as 2, stores undefined, and an empty value stores no prop. The entry's type
 * does not declare the prop, so it shows in the formatted value but not to typed readers.
 */
const CentralAddressResolution: CharacteristicEntry<ParsedValue> = {
  uuid: standardUuid(0x2aa6),
  name: 'Central Address Resolution',
  fields: [
    unsigned('centralAddressResolutionSupport', 1, {
      enumerations: [
        [0, 'address resolution is not supported in this device'],
        [1, 'address resolution is supported in this device'],
      ],
    }),
  ],
};

/** Only these characteristics are discovered. */
export const Characteristics = {
  DeviceName: text(0x2a00, 'Device Name'),
  Appearance: raw(0x2a01, 'Appearance'),
  PeripheralPreferredConnectionParameters: raw(0x2a04, 'Peripheral Preferred Connection Parameters'),
  ServiceChanged: raw(0x2a05, 'Service Changed'),
  BatteryLevel,
  BatteryLevelState: raw(0x2a1a, 'Battery Level State'),
  TemperatureMeasurement: raw(0x2a1c, 'Temperature Measurement'),
  SystemId: raw(0x2a23, 'System ID'),
  ModelNumberString: text(0x2a24, 'Model Number String'),
  SerialNumberString: text(0x2a25, 'Serial Number String'),
  FirmwareRevisionString: text(0x2a26, 'Firmware Revision String'),
  HardwareRevisionString: text(0x2a27, 'Hardware Revision String'),
  ManufacturerNameString: text(0x2a29, 'Manufacturer Name String'),
  HeartRateMeasurement,
  BodySensorLocation: raw(0x2a38, 'Body Sensor Location'),
  ScControlPoint: raw(0x2a55, 'SC Control Point'),
  CscMeasurement,
  CscFeature: raw(0x2a5c, 'CSC Feature'),
  SensorLocation: raw(0x2a5d, 'Sensor Location'),
  CyclingPowerMeasurement,
  CyclingPowerFeature: raw(0x2a65, 'Cycling Power Feature'),
  CyclingPowerControlPoint: raw(0x2a66, 'Cycling Power Control Point'),
  CentralAddressResolution,
  EliteControlPoint: raw('347b0010-7635-408b-8918-8ff3949ce592', 'Elite Control Point'),
  FitnessMachineControlPoint,
  FitnessMachineFeature,
  FitnessMachineIndoorBikeData,
  FitnessMachineStatus,
  FitnessMachineResistanceRange,
  FitnessMachinePowerRange: FitnessMachineSupportedPowerRange,
  KineticZeZidoControlPoint: raw('e9410102-b434-446b-b5cc-36592fc4c724', 'ZeZidoControlPoint'),
  KineticZeZidoPowerMeasurement: rawTrainerData('e9410101-b434-446b-b5cc-36592fc4c724', 'ZeZidoPowerMeasurement'),
  KineticSmartControlConfigCharacteristic: raw(
    'e9410202-b434-446b-b5cc-36592fc4c724',
    'KineticSmartControlConfigCharacteristic',
  ),
  KineticSmartControlControlPoint: raw('e9410203-b434-446b-b5cc-36592fc4c724', 'KurtKineticSmartConstrolPoint'),
  KineticSmartControlPowerCharacteristic: rawTrainerData(
    'e9410201-b434-446b-b5cc-36592fc4c724',
    'KurtKineticSmartControlPowerCharacteristic',
  ),
  PowerBeamControlPoint: raw('ca31a533-a858-4dc7-a650-fdeb6dad4c14', 'Power Beam Control Point'),
  TrainingStatus: raw(0x2ad3, 'Training Status'),
  TacxNotifyRx: rawTrainerData('6e40fec2-b5a3-f393-e0a9-e50e24dcca9e', 'RX'),
  TacxNotifyTx: raw('6e40fec3-b5a3-f393-e0a9-e50e24dcca9e', 'TX'),
  WahooAdvancedFitnessMachineCharacteristic: raw(
    'a026e037-0a7d-4ab3-97fa-f1500f9feb8b',
    'Wahoo Advanced Fitness Machine Characteristic',
  ),
  WahooAdvancedFitnessMachineControlPoint: raw(
    'a026e037-0a7d-4ab3-97fa-f1500f9feb8b',
    'Wahoo Advanced Fitness Machine ControlPoint',
  ),
  WahooCyclingPowerControlPoint,
};

/**
 * A uuid has one place in the map, so the two Wahoo Advanced Fitness Machine entries, which have
 * the same uuid, share one. Both are raw, so the value is the same whichever is kept, and only the
 * name can differ. The definitions that decode incoming values are built from this map, so a uuid
 * that is not in it keeps its raw bytes and has an empty name.
 */
export const CharacteristicMap: ReadonlyMap<string, CharacteristicEntry> = mapify(
  Object.values(Characteristics),
  ({ uuid }) => uuid,
);

/** The characteristics that carry readings. */
export const MEASUREMENTS = [...CharacteristicMap.values()].filter((entry) => entry.readingsIn);
