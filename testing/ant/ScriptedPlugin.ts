/*
 * Plays the native ANT+ modules: operations are written down as text in calls, while readings come
 * from the test, through a module's report or reportSearch. Each sensor module has its own emitter
 * and its own set of open handles, both made by profile. A handle has to go through requestAccess
 * before anything can be reported for it, and close ends that.
 */
import { ANTPlusDeviceState, ANTPlusDeviceType, RequestAccessResult } from '@app/devices/ant/plugin/pluginCodes';
import type {
  AntPluginModules,
  EnhancedEventEmitter,
  ProfileEventName,
  ProfileEvents,
  ProfilePayloads,
  SearchEvents,
} from '@app/devices/ant/plugin/pluginModules';
import { observable } from 'mobx';
import { EventEmitter } from 'node:events';

/**
 * Puts types for names and payloads over Node's emitter. addListener is an arrow function in a
 * field, so it still works when modules hands it on without its object.
 */
class Events<Payloads> implements EnhancedEventEmitter<Payloads> {
  private readonly emitter = new EventEmitter();

  readonly addListener = <Name extends keyof Payloads>(name: Name, handler: (event: Payloads[Name]) => void) => {
    this.emitter.on(String(name), handler);
    return { remove: () => void this.emitter.off(String(name), handler) };
  };

  readonly emit = (name: keyof Payloads, event: unknown) => void this.emitter.emit(String(name), event);
}

/** Android's ANT+ plug-in services. By default they grant access. They report only for open handles. */
export class ScriptedPlugin {
  /** Each call as "module.operation(arguments)". */
  readonly calls: string[] = [];
  /**
   * A request for one of these types still gets a result event, with ChannelNotAvailable and a
   * dead device.
   */
  readonly refusedProfiles = new Set<ANTPlusDeviceType>();
  /**
   * Observable, so that MobX reactions notice when a test changes a flag.
   */
  readonly checker = observable({
    isAvailable: true,
    hasAntPlusPlugins: true,
    hasAntRadioService: true,
    hasAntUsbService: true,
    hasHardwareAvailable: true,
    init: this.call('checker.init'),
    suspend: () => {},
    installAntPlusPlugins: this.call('install.plugins'),
    installAntRadioService: this.call('install.radio'),
    installAntUsbService: this.call('install.usb'),
  });

  /**
   * Has to stand above modules, whose initializer already reads addListener from it.
   */
  private readonly searchEvents = new Events<SearchEvents>();
  private results = 0;

  readonly modules = {
    MultiDeviceSearch: {
      addListener: this.searchEvents.addListener,
      start: this.call('search.start'),
      stop: this.call('search.stop'),
    },
    AntPlusBikeCadencePcc: {
      ...this.profile('cadence', ANTPlusDeviceType.BikeCadence),
      ...this.legacySubscriptions('cadence'),
      subscribeBatteryStatusEvent: this.call('cadence.battery'),
      subscribeCalculatedCadenceEvent: this.call('cadence.readings'),
    },
    AntPlusBikeSpeedDistancePcc: {
      ...this.profile('speed', ANTPlusDeviceType.BikeSpd),
      ...this.legacySubscriptions('speed'),
      subscribeBatteryStatusEvent: this.call('speed.battery'),
      subscribeCalculatedSpeedEvent: this.call('speed.readings'),
    },
    AntPlusHeartRatePcc: {
      ...this.profile('heart', ANTPlusDeviceType.HeartRate),
      ...this.legacySubscriptions('heart'),
      subscribeHeartRateDataEvent: this.call('heart.readings'),
    },
    AntPlusBikePowerPcc: {
      ...this.profile('power', ANTPlusDeviceType.BikePower),
      subscribeEvents: this.call('power.all'),
      requestManualCalibration: this.call('power.calibrate'),
    },
    AntPlusFitnessEquipmentPcc: {
      ...this.profile('trainer', ANTPlusDeviceType.FitnessEquipment),
      subscribeEvents: this.call('trainer.all'),
      requestSpinDownCalibration: this.call('trainer.calibrate'),
      requestSetTargetPower: this.call('trainer.targetPower'),
      requestSetBasicResistance: this.call('trainer.resistance'),
    },
  } satisfies AntPluginModules;

  /** Gives the id of the search result. */
  find(deviceNumber: number, deviceType: ANTPlusDeviceType): number {
    // The first result gets id 1, and the numbers go on rising over later searches.
    const resultId = ++this.results;
    this.reportSearch('DEVICE_FOUND', { resultId, deviceNumber, deviceType, displayName: `Sensor ${deviceNumber}` });
    return resultId;
  }

  reportSearch<Name extends keyof SearchEvents>(name: Name, event: SearchEvents[Name]): void {
    this.searchEvents.emit(name, event);
  }

  /**
   * Only the name is fixed here; the arguments are joined when the operation runs.
   * call('search.start') run with 11 and true records "search.start(11, true)".
   */
  private call(name: string) {
    return async (...values: (string | number | boolean)[]) => void this.calls.push(`${name}(${values.join(', ')})`);
  }

  private legacySubscriptions(module: string) {
    return {
      subscribeManufacturerAndSerialEvent: this.call(`${module}.manufacturer`),
      subscribeRssiEvent: this.call(`${module}.rssi`),
      subscribeVersionAndModelEvent: this.call(`${module}.version`),
    };
  }

  private profile(module: string, deviceType: ANTPlusDeviceType) {
    // Both belong to one module, so a handle opened for power is unknown to the trainer module.
    const events = new Events<ProfileEvents>();
    const open = new Set<string>();
    const report = <Name extends ProfileEventName>(handle: string, name: Name, payload: ProfilePayloads[Name]) => {
      // Makes a test fail when it reports to a handle that was not opened or is closed already,
      // instead of sending an event that the plug-in would not send.
      if (!open.has(handle)) throw new Error(`The ${module} module has no access to ${handle}`);
      events.emit(name, { ...payload, __handle: handle });
    };
    return {
      addListener: events.addListener,
      report,
      requestAccess: async (handle: string, ...rest: (number | boolean)[]) => {
        await this.call(`${module}.requestAccess`)(handle, ...rest);
        const isRefused = this.refusedProfiles.has(deviceType);
        // Opened even for a refusal, because report throws for a handle that is not open. The
        // refused handle is taken out again once its result is sent.
        open.add(handle);
        report(handle, 'EVENT_REQUEST_ACCESS_RESULT_RECEIVED', {
          device: { deviceType },
          resultCode: isRefused ? RequestAccessResult.ChannelNotAvailable : RequestAccessResult.Success,
          initialDeviceState: isRefused ? ANTPlusDeviceState.Dead : ANTPlusDeviceState.Tracking,
        });
        if (isRefused) open.delete(handle);
      },
      close: async (handle: string) => {
        await this.call(`${module}.close`)(handle);
        // Closing a handle that is not open is recorded in calls, but reports no change of state.
        if (!open.has(handle)) return;
        // Goes out while the handle is still open, as report demands.
        report(handle, 'EVENT_DEVICE_STATE_CHANGE', { deviceType, deviceState: ANTPlusDeviceState.Closed });
        open.delete(handle);
      },
    };
  }
}
