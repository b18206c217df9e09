// What a composite device needs of its Bluetooth and ANT+ sides. Every value here is read as an observable.

import type { SensorType, TrainerMode } from '@app/core/enumerations';
import type { LoggerFactory } from '@app/core/logging/LoggerFactory';
import type { CalibrationEventListener, CalibrationOutcome, Spindown, ZeroOffset } from './calibration';
import type { CompositeDevice } from './CompositeDevice';
import type { LowLevelDeviceState } from './deviceStates';
import type { TestMode, TrainerModeCommand } from './trainerModes';

export const READING_KINDS = ['power', 'cadence', 'speed', 'heartRate'] as const;
export type ReadingKind = (typeof READING_KINDS)[number];

interface TransportDevice {
  readonly connectionState: LowLevelDeviceState;
  /** Nothing was heard of the device for 15 seconds. */
  readonly isLost: boolean;
  /** In dBm. */
  readonly rssi?: number | null;
  disconnect(): void | Promise<void>;
}

export interface BLECharacteristic {
  readonly serviceUuid: string;
  readonly uuid: string;
  /** The parsed value, or null while there is none. */
  readonly value: unknown;
  readonly raw: Uint8Array | null;
}

/** A Bluetooth peripheral, or a trainer that offers the same services over the local network. */
export interface BLEDevice extends TransportDevice {
  readonly deviceIdentifier: string;
  readonly advertisingName: string | null | undefined;
  readonly advertisingDataCount: number;
  /** The uuids of the advertised services, then those of the discovered ones. */
  readonly supportedServices: readonly string[];
  /** Replaced at every notification. */
  readonly characteristicNotification:
    | { readonly count: number; readonly characteristic?: BLECharacteristic | null }
    | null
    | undefined;
  /** The device is subscribed to none of these characteristics from the next connection on, and to all others at once. */
  leaveOut?(uuids: readonly string[]): void;
  connectAndObserve(): void | Promise<void>;
  /** A failed write is logged, and the promise still resolves. */
  writeCharacteristicWithResponse(serviceUuid: string, uuid: string, base64: string): Promise<void>;
  writeCharacteristicWithoutResponse(serviceUuid: string, uuid: string, base64: string): Promise<void>;
}

/** What a device needs to know of its rider and bicycle. */
export interface UserConfiguration {
  /** Millimetres. */
  wheelCircumference: number;
  /** Kilograms. */
  userWeight: number;
}

export interface ANTDevice extends TransportDevice {
  readonly deviceNumber: number;
  readonly displayName: string;
  readonly sensorType: SensorType;
  /** The device speaks FE-C, the profile of trainers. This may turn true after its discovery. */
  readonly isFecDevice: boolean;
  readonly supportsPower: boolean;
  readonly supportsCadence: boolean;
  readonly supportsSpeed: boolean;
  readonly supportsHeartRate: boolean;

  /** Advances with every report, also when the readings stay the same. */
  readonly reportCount: number;
  readonly power?: number;
  readonly cadence?: number;
  /** Kilometres per hour. */
  readonly speed?: number;
  readonly heartRate?: number;
  /** From 0 to 1. */
  readonly batteryLevel?: number;

  readonly hardwareVersion?: number | null;
  readonly softwareVersion?: number | null;
  readonly manufacturerId?: number | null;
  readonly modelNumber?: number | null;
  /** How many milliseconds the device may take to tell its manufacturer and model. */
  readonly productInfoTimeout?: number | null;
  /** The offset of the last zero calibration. */
  offset?: number | null;
  connect(): void | Promise<void>;
  setUserConfigurationStore(store: UserConfiguration): void;
  setCalibrationEventListener(listener: CalibrationEventListener): void;
  requestZeroCalibration(): Promise<void>;
  requestSpindownCalibration(): Promise<void>;
  cancelSpindownCalibration(): Promise<void>;
  requestSetTrainerMode?(request: TrainerModeCommand): void | Promise<void>;
  /** The rider's weight is in kilograms. */
  requestSetUserConfiguration?(weight: number): void;
}

/** The logic of one make or profile: it turns what a device sends into readings, and commands into what it takes. */
export interface DeviceBehavior {
  /** Called once, when the behaviour joins its device. */
  init(device: CompositeDevice): void;
  dispose(): void;

  readonly sensorType?: SensorType;
  /** From 0 to 1. */
  readonly batteryLevel?: number | null;

  readonly supportsPower?: boolean;
  readonly supportsCadence?: boolean;
  readonly supportsSpeed?: boolean;
  readonly supportsHeartRate?: boolean;
  readonly power?: number | null;
  readonly cadence?: number | null;
  /** Kilometres per hour. */
  readonly speed?: number | null;
  readonly heartRate?: number | null;
  /** False when the device has not renewed this reading lately. */
  isFresh?(kind: ReadingKind): boolean;

  readonly isTrainer?: boolean;
  readonly supportedTrainerModes?: readonly TrainerMode[];
  /** How many seconds the trainer takes to follow a command. */
  readonly trainerTimeOffset?: number;
  readonly defaultErgPower?: number;
  readonly defaultTestMode?: TestMode | null;
  readonly supportsTilt?: boolean;
  readonly requiresRiderWeight?: boolean;
  readonly requiresWheelCircumference?: boolean;
  /** The trainer takes no commands from here, perhaps because another application has it. */
  readonly refusesControl?: boolean;
  setTrainerMode?(command: TrainerModeCommand): void | Promise<void>;

  readonly supportsZeroCalibration?: boolean;
  readonly supportsSpindownCalibration?: boolean;
  /** Kilometres per hour that the rider reaches before coasting. */
  readonly spindownCalibrationReadySpeed?: number | null;
  readonly isCalibrating?: boolean;
  readonly isCalibrationReady?: boolean;
  readonly zeroCalibrationResult?: CalibrationOutcome<ZeroOffset> | null;
  readonly spindownCalibrationResult?: CalibrationOutcome<Spindown> | null;
  requestCalibration?(): Promise<void>;
  cancelCalibration?(): Promise<void>;
}

export interface BLEBehavior extends DeviceBehavior {
  readonly name?: string;
  /** The uuids of characteristics that need no subscription while this is the device's first behaviour. */
  readonly redundant?: readonly string[];
  /** A device's first behaviour is notified, and the others if that one may need their readings. */
  onBLECharacteristicNotify?(serviceUuid: string, characteristic: BLECharacteristic): void | Promise<void>;
  setTargetTilt?(percent: number): void | Promise<void>;
}

/** Recognises one make or profile by a device's advertised name and services. */
export interface BLEBehaviorFactory {
  /** The advertisements so far cannot settle whether the device is of this kind. */
  needsMoreInfo(device: BLEDevice): boolean;
  create(device: BLEDevice, loggerFactory: LoggerFactory): BLEBehavior | null | undefined;
}
