// Android's ANT+ plug-in services, which decode the pages themselves. A browser has none; only a native host can give them.
// Every call names its device by a handle. A call may reject, but a refusal by the device comes as an event.

import { Token } from '@app/core/container/Token';
import type { SpindownResponse } from '../../model/calibration';
import type {
  AntPlusBikePowerPcc_CalibrationId,
  ANTPlusDeviceState,
  ANTPlusDeviceType,
  BatteryStatus,
  RequestAccessResult,
  RequestStatus,
} from './pluginCodes';

export interface Subscription {
  remove(): void;
}

/** The events of one module, by name. */
export interface EnhancedEventEmitter<Events> {
  addListener<Name extends keyof Events>(name: Name, handler: (event: Events[Name]) => void): Subscription;
}

export interface SearchResult {
  readonly resultId: number;
  readonly deviceNumber: number;
  readonly deviceType: ANTPlusDeviceType;
  readonly displayName: string;
}

export interface SearchEvents {
  /** Whether this search reports signal strength. */
  SEARCH_STARTED: boolean;
  SEARCH_STOPPED: unknown;
  RSSI_UPDATE: { resultId: number; rssi: number };
  DEVICE_FOUND: SearchResult;
}

export interface CalibrationMessage {
  readonly calibrationId: AntPlusBikePowerPcc_CalibrationId;
  readonly calibrationData: number;
  readonly ctfOffset: number;
}

export interface AccessResult {
  readonly device?: { readonly deviceType: ANTPlusDeviceType };
  readonly resultCode: RequestAccessResult;
  readonly initialDeviceState: ANTPlusDeviceState;
}

/** What the profile modules report. Speeds are in metres per second, except the wheel speed, which is in km/h. */
export interface ProfilePayloads {
  EVENT_DEVICE_STATE_CHANGE: { deviceType: ANTPlusDeviceType; deviceState: ANTPlusDeviceState };
  EVENT_REQUEST_ACCESS_RESULT_RECEIVED: AccessResult;
  EVENT_BATTERY_STATUS: { batteryStatus: BatteryStatus };
  EVENT_NEW_MANUFACTURER_IDENTIFICATION: { hardwareRevision: number; manufacturerId: number; modelNumber: number };
  EVENT_MANUFACTURER_SERIAL_DATA: { manufacturerId: number };
  EVENT_VERSION_MODEL_DATA: { hardwareVersion: number; modelNumber: number; softwareVersion: number };
  EVENT_RSSI_DATA: { rssi: number };
  EVENT_CALCULATED_CADENCE: { calculatedCadence: number };
  EVENT_CALCULATED_CRANK_CADENCE: { calculatedCrankCadence: number };
  EVENT_INSTANTANEOUS_CADENCE: { instantaneousCadence: number };
  EVENT_RAW_TRAINER_DATA: { instantaneousCadence: number };
  EVENT_CALCULATED_POWER: { calculatedPower: number };
  EVENT_CALCULATED_TRAINER_POWER: { calculatedPower: number };
  EVENT_CALCULATED_WHEEL_SPEED: { calculatedWheelSpeed: number };
  EVENT_CALCULATED_SPEED: { calculatedSpeed: number };
  EVENT_GENERAL_FITNESS_EQUIPMENT_DATA: { instantaneousSpeed: number };
  EVENT_HEARTRATE_DATA: { computedHeartRate: number };
  EVENT_MANUAL_CALIBRATION_NEW_CALIBRATION_MESSAGE: CalibrationMessage;
  EVENT_MANUAL_CALIBRATION_REQUEST_FINISHED: { requestStatus: RequestStatus };
  EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_IN_PROGRESS: { targetSpeed?: number };
  EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_RESPONSE: SpindownResponse;
  EVENT_SPINDOWN_CALIBRATION_REQUEST_FINISHED: { requestStatus: RequestStatus };
  EVENT_PEDAL_POWER_BALANCE: object;
  EVENT_NEW_TRAINER_STATUS: object;
}

export type ProfileEventName = keyof ProfilePayloads;
export type ProfileEvents = { [Name in ProfileEventName]: ProfilePayloads[Name] & { readonly __handle: string } };

type Call<Arguments extends unknown[] = []> = (handle: string, ...rest: Arguments) => Promise<void>;

export interface ProfileModule<AccessOptions extends unknown[] = []> extends EnhancedEventEmitter<ProfileEvents> {
  requestAccess: Call<[deviceNumber: number, ...AccessOptions]>;
  /** Resolves also when access was never granted. */
  close: Call;
}

export interface LegacySubscriptions {
  subscribeManufacturerAndSerialEvent: Call;
  subscribeRssiEvent: Call;
  subscribeVersionAndModelEvent: Call;
}

type RotationModule = ProfileModule<[isCombinedSensor: boolean]> &
  LegacySubscriptions & { subscribeBatteryStatusEvent: Call };

export interface AntPluginModules {
  readonly MultiDeviceSearch: EnhancedEventEmitter<SearchEvents> & { start(): Promise<void>; stop(): Promise<void> };
  readonly AntPlusBikeCadencePcc: RotationModule & { subscribeCalculatedCadenceEvent: Call };
  readonly AntPlusBikeSpeedDistancePcc: RotationModule & { subscribeCalculatedSpeedEvent: Call<[wheelMetres: number]> };
  readonly AntPlusHeartRatePcc: ProfileModule & LegacySubscriptions & { subscribeHeartRateDataEvent: Call };
  readonly AntPlusBikePowerPcc: ProfileModule & {
    subscribeEvents: Call<[wheelMetres: number]>;
    requestManualCalibration: Call;
  };
  readonly AntPlusFitnessEquipmentPcc: ProfileModule & {
    subscribeEvents: Call;
    requestSpinDownCalibration: Call;
    requestSetTargetPower: Call<[watts: number]>;
    requestSetBasicResistance: Call<[percent: number]>;
  };
}

export const AntPluginModulesType = Token.for<AntPluginModules>('AntPluginModules');

/** What ANT+ needs of the phone. The flags are observable. */
export interface IAntAvailabilityChecker {
  /** ANT+ can be used now. */
  readonly isAvailable: boolean;
  readonly hasAntPlusPlugins: boolean;
  readonly hasAntRadioService: boolean;
  readonly hasAntUsbService: boolean;
  /** The phone has an ANT+ radio, or a dongle on its USB port. */
  readonly hasHardwareAvailable: boolean;
  /** Checks the phone, also when it has been checked before. */
  init(): Promise<void>;
  suspend(): void;
  /** These lead the rider to the page that installs the application. */
  installAntPlusPlugins(): Promise<void>;
  installAntRadioService(): Promise<void>;
  installAntUsbService(): Promise<void>;
}

export const IAntAvailabilityCheckerType = Token.for<IAntAvailabilityChecker>('IAntAvailabilityChecker');
