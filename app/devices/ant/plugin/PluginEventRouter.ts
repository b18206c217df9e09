/*
 * Connects the event emitters of the plug-in modules with the devices. For each module it
 * registers a listener per event name, finds the device by the handle in the event and passes the
 * values on in the form that the device stores. An access result does more: it updates the
 * profile's state and then subscribes to the data of that profile, without which a module is not
 * asked for readings. Calibration events go to the device's calibration listener instead. The
 * router keeps no state of its own about devices.
 */
import { logWarning } from '@app/core/logging/failures';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { action } from 'mobx';
import type { CalibrationEventListener } from '../../model/calibration';
import { KPH_PER_METRE_PER_SECOND } from '../fec/pageParsers';
import type { NativeANTDevice } from './NativeANTDevice';
import {
  AntPlusBikePowerPcc_CalibrationId as CalibrationId,
  ANTPlusDeviceState,
  ANTPlusDeviceType,
  RequestAccessResult,
  RequestStatus,
} from './pluginCodes';
import type {
  AccessResult,
  AntPluginModules,
  CalibrationMessage,
  EnhancedEventEmitter,
  LegacySubscriptions,
  ProfileEventName,
  ProfileEvents,
} from './pluginModules';

/**
 * A handler may return a promise, which the listener awaits so that a failure in it is logged.
 */
type Handler<Event> = (event: Event, device: NativeANTDevice) => void | Promise<void>;

// The events of each module. The older profiles tell who they are in other events than the newer ones.
const PLUGIN_EVENTS = ['EVENT_DEVICE_STATE_CHANGE', 'EVENT_REQUEST_ACCESS_RESULT_RECEIVED'] as const;
const COMMON_EVENTS = [
  ...PLUGIN_EVENTS,
  'EVENT_BATTERY_STATUS',
  'EVENT_NEW_MANUFACTURER_IDENTIFICATION',
  'EVENT_RSSI_DATA',
] as const;
const LEGACY_EVENTS = [
  ...PLUGIN_EVENTS,
  'EVENT_MANUFACTURER_SERIAL_DATA',
  'EVENT_RSSI_DATA',
  'EVENT_VERSION_MODEL_DATA',
] as const;
/**
 * Names what is listened for, while subscriptions further down asks the modules to send it. A new
 * event usually needs a place in both, and a handler. Heart rate has no battery event in either.
 */
const EVENTS_OF_MODULES = [
  ['AntPlusBikeCadencePcc', [...LEGACY_EVENTS, 'EVENT_BATTERY_STATUS', 'EVENT_CALCULATED_CADENCE']],
  [
    'AntPlusBikePowerPcc',
    [
      ...COMMON_EVENTS,
      'EVENT_CALCULATED_CRANK_CADENCE',
      'EVENT_CALCULATED_POWER',
      'EVENT_CALCULATED_WHEEL_SPEED',
      'EVENT_INSTANTANEOUS_CADENCE',
      'EVENT_MANUAL_CALIBRATION_NEW_CALIBRATION_MESSAGE',
      'EVENT_MANUAL_CALIBRATION_REQUEST_FINISHED',
      'EVENT_PEDAL_POWER_BALANCE',
    ],
  ],
  ['AntPlusBikeSpeedDistancePcc', [...LEGACY_EVENTS, 'EVENT_BATTERY_STATUS', 'EVENT_CALCULATED_SPEED']],
  [
    'AntPlusFitnessEquipmentPcc',
    [
      ...COMMON_EVENTS,
      'EVENT_CALCULATED_TRAINER_POWER',
      'EVENT_GENERAL_FITNESS_EQUIPMENT_DATA',
      'EVENT_NEW_TRAINER_STATUS',
      'EVENT_RAW_TRAINER_DATA',
      'EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_IN_PROGRESS',
      'EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_RESPONSE',
      'EVENT_SPINDOWN_CALIBRATION_REQUEST_FINISHED',
    ],
  ],
  ['AntPlusHeartRatePcc', [...LEGACY_EVENTS, 'EVENT_HEARTRATE_DATA']],
] as const;

/** Hands the events of the five profile modules to the devices that they are about, for as long as the application runs. */
export class PluginEventRouter {
  constructor(
    private readonly modules: AntPluginModules,
    private readonly getDevice: (handle: string) => NativeANTDevice | undefined,
    private readonly logger: ITaggedLogger,
  ) {}

  /**
   * To be called once. Nothing here removes the listeners, so a second call would add a second set
   * and count each reading twice.
   */
  listen(): void {
    for (const [module, names] of EVENTS_OF_MODULES) {
      for (const name of names) this.listenTo(this.modules[module], name);
    }
  }

  private listenTo<Name extends ProfileEventName>(module: EnhancedEventEmitter<ProfileEvents>, name: Name): void {
    // An event whose handler is null still gets a listener, which then does nothing, not even mark
    // the device as seen.
    const handler = this.handlers[name];
    // The action covers the code up to the first await. Handlers must therefore change observable
    // state before they wait for anything.
    const route = action(`${name} callback`, async (event: ProfileEvents[Name]) => {
      // Looked up anew for each event, because devices can be added or removed while the listener
      // stays.
      const device = this.getDevice(event.__handle);
      if (device) await handler?.(event, device);
      else if (handler) console.debug(`${name} but no device matches the event`, event);
    });
    // The emitter gets no promise back, so failures, for example of a subscription, have to be
    // caught and logged here.
    module.addListener(
      name,
      (event) => void route(event).catch((failure: unknown) => this.logger.log(`${name} failed:`, failure)),
    );
  }

  /**
   * The type demands an entry for every event name, so a new name does not compile until it has a
   * handler or an explicit null.
   */
  private readonly handlers: { [Name in ProfileEventName]: Handler<ProfileEvents[Name]> | null } = {
    // The event names the profile it is about, which matters for a combined sensor, where two
    // modules report for one handle.
    EVENT_DEVICE_STATE_CHANGE: (event, device) => device.onProfileStateChanged(event.deviceType, event.deviceState),
    EVENT_REQUEST_ACCESS_RESULT_RECEIVED: (event, device) => this.onAccessResult(event, device),

    EVENT_BATTERY_STATUS: ({ batteryStatus }, device) => device.onDetails({ batteryStatus }),
    EVENT_RSSI_DATA: ({ rssi }, device) => device.onDetails({ rssi }),
    EVENT_MANUFACTURER_SERIAL_DATA: ({ manufacturerId }, device) => device.onDetails({ manufacturerId }),
    // The newer profiles say hardwareRevision where the older ones say hardwareVersion. Both end
    // up in the same field.
    EVENT_NEW_MANUFACTURER_IDENTIFICATION: ({ hardwareRevision, manufacturerId, modelNumber }, device) =>
      device.onDetails({ hardwareVersion: hardwareRevision, manufacturerId, modelNumber }),
    EVENT_VERSION_MODEL_DATA: ({ hardwareVersion, modelNumber, softwareVersion }, device) =>
      device.onDetails({ hardwareVersion, modelNumber, softwareVersion }),

    // This and the next three events write the same field, so the latest cadence wins, whichever
    // event brought it.
    EVENT_CALCULATED_CADENCE: (event, device) => device.onReadings({ cadence: event.calculatedCadence }),
    EVENT_CALCULATED_CRANK_CADENCE: (event, device) => device.onReadings({ cadence: event.calculatedCrankCadence }),
    EVENT_INSTANTANEOUS_CADENCE: (event, device) => device.onReadings({ cadence: event.instantaneousCadence }),
    EVENT_RAW_TRAINER_DATA: (event, device) => device.onReadings({ cadence: event.instantaneousCadence }),
    EVENT_CALCULATED_POWER: (event, device) => device.onReadings({ power: event.calculatedPower }),
    EVENT_CALCULATED_TRAINER_POWER: (event, device) => device.onReadings({ power: event.calculatedPower }),
    // Passed on without conversion, unlike the two speeds below. The device also learns from it
    // that it can tell a speed.
    EVENT_CALCULATED_WHEEL_SPEED: (event, device) => device.onCalculatedWheelSpeedEvent(event.calculatedWheelSpeed),
    // The module reports metres per second and the device holds kilometres per hour: 10 becomes
    // 36.
    EVENT_CALCULATED_SPEED: (event, device) =>
      device.onReadings({ speed: event.calculatedSpeed * KPH_PER_METRE_PER_SECOND }),
    EVENT_GENERAL_FITNESS_EQUIPMENT_DATA: (event, device) =>
      device.onReadings({ speed: event.instantaneousSpeed * KPH_PER_METRE_PER_SECOND }),
    EVENT_HEARTRATE_DATA: (event, device) => device.onReadings({ heartRate: event.computedHeartRate }),
    EVENT_PEDAL_POWER_BALANCE: null,
    EVENT_NEW_TRAINER_STATUS: null,

    EVENT_MANUAL_CALIBRATION_NEW_CALIBRATION_MESSAGE: relay(onManualCalibrationNewCalibrationMessage),
    EVENT_MANUAL_CALIBRATION_REQUEST_FINISHED: relay((event, listener) =>
      listener.onZeroCalibrationRequestFinished(event.requestStatus === RequestStatus.SUCCESS),
    ),
    EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_IN_PROGRESS: relay((event, listener) =>
      listener.onSpindownCalibrationInProgress(event.targetSpeed),
    ),
    EVENT_SPINDOWN_CALIBRATION_NEW_CALIBRATION_RESPONSE: relay((event, listener) =>
      listener.onSpindownCalibrationResponse(event),
    ),
    EVENT_SPINDOWN_CALIBRATION_REQUEST_FINISHED: relay((event, listener) =>
      listener.onSpindownCalibrationRequestFinished(event.requestStatus === RequestStatus.SUCCESS),
    ),
  };

  /**
   * Answers the requestAccess calls. A combined sensor gets two results under one handle, first
   * for speed and then for cadence, and each leads to its own subscriptions.
   */
  private async onAccessResult(result: AccessResult, device: NativeANTDevice): Promise<void> {
    const { resultCode, initialDeviceState } = result;
    // Without the device object the profile is unknown, so neither a state nor a subscription can
    // follow.
    if (!result.device)
      return logWarning('EVENT_REQUEST_ACCESS_RESULT_RECEIVED but the event contains no device object');
    const { deviceType } = result.device;
    if (resultCode !== RequestAccessResult.Success) {
      logWarning(`We received a request access result with a non success status code: ${resultCode}`);
      // Half of a combined sensor would look connected and never tell a cadence.
      const isHalfOpen = device.isSpeedCadenceDevice && device.isSpeedProfileConnected;
      // Only the cadence result can reveal the half-open case, since cadence is requested after
      // speed is tracked. Disconnecting closes both sides, and returning here skips the
      // subscription.
      if (isHalfOpen && deviceType === ANTPlusDeviceType.BikeCadence) return device.disconnect();
    }
    // Runs before any await and so still inside the listener's action. An initial state of Closed
    // is not passed on, which leaves the recorded state of the profile as it was.
    if (initialDeviceState !== ANTPlusDeviceState.Closed) device.onProfileStateChanged(deviceType, initialDeviceState);
    // AlreadySubscribed is logged as a warning above but still leads to the subscriptions, because
    // access exists in that case.
    if (resultCode === RequestAccessResult.Success || resultCode === RequestAccessResult.AlreadySubscribed) {
      const subscribe = this.subscriptions[deviceType];
      if (subscribe) await subscribe(device);
      else console.debug('Unhandled device type', deviceType);
    }
  }

  /**
   * Keyed by the type in the result. BikeSpdCad has no entry: a combined sensor is opened as
   * BikeSpd and BikeCadence.
   */
  private readonly subscriptions: {
    readonly [Type in ANTPlusDeviceType]?: (device: NativeANTDevice) => Promise<void>;
  } = {
    // The circumference is read at this moment. A later change reaches the module with the next
    // subscription.
    [ANTPlusDeviceType.BikePower]: ({ handle, wheelMetres }) =>
      this.modules.AntPlusBikePowerPcc.subscribeEvents(handle, wheelMetres),
    [ANTPlusDeviceType.FitnessEquipment]: ({ handle }) =>
      this.modules.AntPlusFitnessEquipmentPcc.subscribeEvents(handle),
    // The calls run one after another, readings first. If one fails, those after it are not made,
    // and the failure ends up in the log of the listener.
    [ANTPlusDeviceType.BikeCadence]: async ({ handle }) => {
      const cadence = this.modules.AntPlusBikeCadencePcc;
      await cadence.subscribeCalculatedCadenceEvent(handle);
      await cadence.subscribeBatteryStatusEvent(handle);
      await subscribeToLegacyEvents(cadence, handle);
    },
    // The wheel circumference goes along because the module works out the speed from it.
    [ANTPlusDeviceType.BikeSpd]: async ({ handle, wheelMetres }) => {
      const speed = this.modules.AntPlusBikeSpeedDistancePcc;
      await speed.subscribeCalculatedSpeedEvent(handle, wheelMetres);
      await speed.subscribeBatteryStatusEvent(handle);
      await subscribeToLegacyEvents(speed, handle);
    },
    [ANTPlusDeviceType.HeartRate]: async ({ handle }) => {
      const heartRate = this.modules.AntPlusHeartRatePcc;
      await heartRate.subscribeHeartRateDataEvent(handle);
      await subscribeToLegacyEvents(heartRate, handle);
    },
  };
}

/**
 * Shared by the cadence, speed and heart rate modules, which need a separate call for each kind of
 * detail. Power and trainer get by with a single subscribeEvents.
 */
async function subscribeToLegacyEvents(module: LegacySubscriptions, handle: string): Promise<void> {
  await module.subscribeManufacturerAndSerialEvent(handle);
  await module.subscribeRssiEvent(handle);
  await module.subscribeVersionAndModelEvent(handle);
}

/**
 * Calibration events count as a sign of life even when no listener is set, so a device is not
 * taken for lost while it calibrates.
 */
function relay<Event>(tell: (event: Event, listener: CalibrationEventListener) => void): Handler<Event> {
  return (event, device) => {
    if (device.calibrationEventListener) tell(event, device.calibrationEventListener);
    device.onSeen();
  };
}

function onManualCalibrationNewCalibrationMessage(
  message: CalibrationMessage,
  listener: CalibrationEventListener,
): void {
  const { calibrationId: id } = message;
  // Each kind of message has its number in a different field: calibrationData for a general
  // success, ctfOffset for a zero offset. Other ids, such as CTF_SLOPE_ACK, are ignored.
  if (id === CalibrationId.GENERAL_CALIBRATION_SUCCESS) listener.onZeroCalibrationSuccess(message.calibrationData);
  if (id === CalibrationId.GENERAL_CALIBRATION_FAIL) listener.onZeroCalibrationFailure();
  if (id === CalibrationId.CTF_ZERO_OFFSET) listener.onZeroCalibrationCTFZeroOffset(message.ctfOffset);
}
