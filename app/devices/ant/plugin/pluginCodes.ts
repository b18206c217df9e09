// The numbers that Android's ANT+ plug-in services send with their results and events.

export enum ANTPlusDeviceType {
  BikePower = 0x0b,
  ControllableDevice = 0x10,
  FitnessEquipment = 0x11,
  BloodPressure = 0x12,
  Geocache = 0x13,
  Environment = 0x19,
  WeightScale = 0x77,
  HeartRate = 0x78,
  /**
   * Appears in search results only as far as the device is concerned, which files it as
   * BikeCadence and BikeSpd.
   */
  BikeSpdCad = 0x79,
  BikeCadence = 0x7a,
  BikeSpd = 0x7b,
  StrideSdm = 0x7c,
  Unknown = -1,
}

export enum ANTPlusDeviceState {
  /**
   * Also the state that NativeANTDevice gives to a newly found profile before it is opened.
   */
  Dead = -100,
  Closed = 1,
  Searching = 2,
  Tracking = 3,
  /**
   * Treated like Tracking when deciding whether a device is connected.
   */
  Processing_request = 300,
  Unrecognized = -1,
}

export enum RequestAccessResult {
  Success = 0,
  UserCancelled = -2,
  ChannelNotAvailable = -3,
  OtherFailure = -4,
  DependencyNotInstalled = -5,
  DeviceAlreadyInUse = -6,
  SearchTimeout = -7,
  /**
   * Not a success code, but the router subscribes after it as it does after Success.
   */
  AlreadySubscribed = -8,
  BadParams = -9,
  AdapterNotDetected = -10,
  Unrecognized = -200,
}

export enum RequestStatus {
  /**
   * The calibration handlers compare with this value alone, so all the other codes count as
   * failure.
   */
  SUCCESS = 0,
  FAIL_CANCELLED = -2,
  UNRECOGNIZED = -3,
  FAIL_OTHER = -10,
  FAIL_ALREADY_BUSY_EXTERNAL = -20,
  FAIL_DEVICE_COMMUNICATION_FAILURE = -40,
  FAIL_DEVICE_TRANSMISSION_LOST = -41,
  FAIL_BAD_PARAMS = -50,
  FAIL_NO_PERMISSION = -60,
  FAIL_NOT_SUPPORTED = -61,
  FAIL_PLUGINS_SERVICE_VERSION = -62,
}

export enum BatteryStatus {
  New = 1,
  Good = 2,
  Ok = 3,
  Low = 4,
  Critical = 5,
  /**
   * Like Unrecognized, it has no battery level, so the level is undefined.
   */
  Invalid = 7,
  Unrecognized = -1,
}

/**
 * The router acts on three of these: GENERAL_CALIBRATION_SUCCESS, GENERAL_CALIBRATION_FAIL and
 * CTF_ZERO_OFFSET.
 */
export enum AntPlusBikePowerPcc_CalibrationId {
  GENERAL_CALIBRATION_SUCCESS = 0xac,
  GENERAL_CALIBRATION_FAIL = 0xaf,
  CTF_MESSAGE = 0x10,
  CTF_ZERO_OFFSET = 0x1001,
  CTF_SLOPE_ACK = 1092610,
  CTF_SERIAL_NUMBER_ACK = 1092611,
  CAPABILITIES = 0x12,
  CUSTOM_CALIBRATION_RESPONSE = 0xbb,
  CUSTOM_CALIBRATION_UPDATE_SUCCESS = 0xbd,
  INVALID = -1,
  UNRECOGNIZED = -2,
}

export enum AntPlusBikePowerPcc_DataSource {
  POWER_ONLY_DATA = 0x10,
  WHEEL_TORQUE_DATA = 0x11,
  CRANK_TORQUE_DATA = 0x12,
  CTF_DATA = 0x20,
  COAST_OR_STOP_DETECTED = 0x10000,
  INITIAL_VALUE_POWER_ONLY_DATA = 0xff10,
  INITIAL_VALUE_WHEEL_TORQUE_DATA = 0xff11,
  INITIAL_VALUE_CRANK_TORQUE_DATA = 0xff12,
  INITIAL_VALUE_CTF_DATA = 0xff20,
  INVALID = -1,
  INVALID_CTF_CAL_REQ = -2,
  UNRECOGNIZED = -3,
}

export enum AntPlusHeartRatePccDataState {
  LiveData = 1,
  InitialValue = 2,
  ZeroDetected = 3,
  Unrecognized = -1,
}

export enum EventFlag {
  UnrecognizedFlagPresent = 1,
  WasBuffered = 2,
}

/**
 * Keyed by plain numbers, so that a code outside the enum can be looked up too. Partial makes the
 * compiler insist on handling a miss.
 */
const DEVICE_TYPE_NAMES: Partial<Record<number, string>> = {
  [ANTPlusDeviceType.BikePower]: 'Bike Power Sensor',
  [ANTPlusDeviceType.ControllableDevice]: 'Control',
  [ANTPlusDeviceType.FitnessEquipment]: 'Fitness Equipment Device',
  [ANTPlusDeviceType.BloodPressure]: 'Blood Pressure Monitor',
  [ANTPlusDeviceType.Geocache]: 'Geocache Transmitter',
  [ANTPlusDeviceType.Environment]: 'Environment Sensor',
  [ANTPlusDeviceType.WeightScale]: 'Weight Sensor',
  [ANTPlusDeviceType.HeartRate]: 'Heart Rate Sensor',
  [ANTPlusDeviceType.BikeSpdCad]: 'Bike Speed and Cadence Sensor',
  [ANTPlusDeviceType.BikeCadence]: 'Bike Cadence Sensor',
  [ANTPlusDeviceType.BikeSpd]: 'Bike Speed Sensor',
  [ANTPlusDeviceType.StrideSdm]: 'Stride-Based Speed and Distance Sensor',
};

/**
 * Accepts any number: 0x78 gives 'Heart Rate Sensor', while -1 and codes without an entry give
 * 'Unknown'.
 */
export function deviceTypeName(deviceType: number): string {
  return DEVICE_TYPE_NAMES[deviceType] ?? 'Unknown';
}
