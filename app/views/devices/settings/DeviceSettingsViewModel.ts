/*
 * Holds the device that a settings screen shows and carries out what the rider asks of it. `init`
 * must run first: it follows the device by its id and loads the last calibration whenever a device
 * object is set. Zeroing runs through one `CalibrationAttempt`, whose outcome goes to the device
 * and then to storage. `dispose` ends the reactions, the search for device details and a zeroing
 * under way. Work that is not awaited is handed to `DeviceFailures` or logged, so that its errors
 * are not lost.
 */
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { inject } from '@app/core/container/inject';
import { fromDeviceTime } from '@app/core/dates/DateTime';
import type { WattlinkMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { ActionTracker } from '@app/core/tracking/ActionTracker';
import { tStr } from '@app/core/translation/tStr';
import { Devices } from '@app/devices/Devices';
import { DeviceConnector } from '@app/devices/discovery/DeviceConnector';
import type { ZeroOffset } from '@app/devices/model/calibration';
import { type Device, bestMatchDebuggingInfo } from '@app/devices/model/Device';
import { DeviceDetailService } from '@app/devices/naming/DeviceDetailService';
import { DeviceFriendlyNames } from '@app/devices/naming/DeviceFriendlyNames';
import { ActiveDeviceModel } from '@app/devices/readings/ActiveDeviceModel';
import { DeviceCalibrationService } from '@app/devices/settings/deviceSettings';
import type { DeviceTrainerModeConfigurationController } from '@app/devices/trainer/DeviceTrainerModeConfigurationController';
import { MemberService } from '@app/domain/member/MemberService';
import { makeObservable, observableRef, reaction } from 'mobx';
import { CalibrationAttempt } from '../calibration/CalibrationAttempt';
import { DeviceFailures } from '../DeviceFailures';
import { DeviceBestPractices } from '../help/helpTexts';

/** A power meter that has not answered after this many milliseconds will not answer. */
export const ZERO_CALIBRATION_LIMIT = 45_000;

/** The settings of one device, for its panel and for the quick actions of a ride. Observable. */
export class DeviceSettingsViewModel {
  /**
   * Null until `init` finds the device. If the device later disappears from the model, the last
   * known object stays here.
   */
  device: Device | null = null;

  private readonly zeroing: CalibrationAttempt;
  private readonly disposers: (() => void)[] = [];
  private stopMatching = () => {};
  /**
   * The `onOver` of the latest attempt, kept so that `dispose` can call it. It is not cleared when
   * an attempt ends, so an `onOver` has to bear being called twice.
   */
  private onZeroed = () => {};

  constructor(
    private readonly devices = inject(Devices),
    private readonly activeDeviceModel = inject(ActiveDeviceModel),
    private readonly connector = inject(DeviceConnector),
    private readonly names = inject(DeviceFriendlyNames),
    private readonly details = inject(DeviceDetailService),
    private readonly calibrations = inject(DeviceCalibrationService),
    private readonly panels = inject(SidePanelService),
    private readonly tracker = inject(ActionTracker),
    private readonly members = inject(MemberService),
    private readonly failures = inject(DeviceFailures),
    private readonly logger: ITaggedLogger = inject(TaggedLogger),
    modal = inject(ModalService),
  ) {
    this.zeroing = new CalibrationAttempt(modal, logger);
    makeObservable(this, { device: observableRef });
  }

  init(deviceId: string): void {
    // The delay of 1000 ms keeps a drag of the slider from sending an event for each step: at most
    // one goes out per second, with the value of that moment.
    this.disposers.push(
      reaction(
        () => this.device?.wattlinkAutoV2Responsiveness,
        (responsiveness = 0) => this.tracker.track('WattlinkResponsivenessChanged', { responsiveness }),
        { delay: 1000 },
      ),
      // A device that was dropped and found again is a new object under its old id.
      reaction(
        () => this.devices.model.getDevice(deviceId),
        (device) => device && this.setDevice(device),
        { fireImmediately: true },
      ),
    );
  }

  /**
   * The modal is closed before the attempt is cancelled, and the waiting caller is told last, when
   * nothing of the attempt is left on screen.
   */
  dispose(): void {
    for (const dispose of this.disposers) dispose();
    this.stopMatching();
    this.zeroing.closeModal();
    if (this.zeroing.isUnderWay && this.device) void this.zeroing.cancel(this.device);
    this.onZeroed();
  }

  get isMetric(): boolean {
    // Without a loaded member the readings are in imperial units.
    return this.members.member?.isMetric ?? false;
  }

  /** Null for a device that is not a trainer. */
  get trainer(): DeviceTrainerModeConfigurationController | null {
    return this.device && this.devices.trainerModes.getUserConfiguration(this.device);
  }

  get offersWattlink(): boolean {
    return !!this.device?.isTrainer && this.device.wattlink !== null && this.activeDeviceModel.hasPowerMeterConnected;
  }

  get isCalibrating(): boolean {
    // Either source is enough: the calibration object of the device or the flag on the device
    // itself.
    return !!(this.device?.calibration?.isCalibrating || this.device?.isCalibrating);
  }

  selectedWattlinkChanged(mode: WattlinkMode): void {
    this.device?.wattlinkChanged(mode);
    this.tracker.track('NewWattlinkSelected');
  }

  /**
   * Errors are passed on to the caller, which has to watch the promise; the rename screen does.
   */
  async setDeviceName(name: string): Promise<void> {
    if (this.device) await this.names.setUserSpecifiedDeviceName(this.device, name);
  }

  forgetDevice(device: Device): void {
    void this.failures.watch(this.connector.userWantsDeviceDisconnected(device));
    this.tracker.track('ForgetDeviceClicked');
  }

  showBestPractices(device: Device): void {
    // Ends the previous search first, so that a slow answer for an earlier press cannot open a
    // second panel. The new search stays active until the next press or `dispose`, and a detail
    // without a `bestPracticesId` opens nothing.
    this.stopMatching();
    this.stopMatching = this.details.getDeviceDetails(device, (detail) => {
      if (!detail?.bestPracticesId) return;
      this.logger.log(`Opening Best Practices for connected device ${bestMatchDebuggingInfo(device)}`);
      this.panels.openPrimary(DeviceBestPractices, { name: device.name, bestPracticesId: detail.bestPracticesId });
    });
  }

  /** Zeroes a power meter. `onOver` is called at the latest when the screen closes, and not before another attempt. */
  requestCalibration(onOver = () => {}): void {
    const { device, zeroing } = this;
    // A second request during an attempt is dropped, and its `onOver` is not called. A device that
    // is not connected ends the request at once instead.
    if (zeroing.isUnderWay) return;
    if (!device?.isConnected) return onOver();
    this.onZeroed = onOver;
    const giveUp = () => {
      zeroing.closeModal();
      onOver();
    };
    if (!device.supportsZeroCalibration) {
      const message = tStr('This power meter does not offer a manual zero.');
      const props = { title: tStr('Calibration Failed'), message, primaryLabel: tStr('OK'), onPrimary: giveUp };
      return zeroing.showModal(props, giveUp);
    }
    // A result that is successful but has no data counts as a failure. Trying again passes the
    // same `onOver` on, so the caller hears nothing between the attempts, just on success or when
    // the rider gives up.
    void zeroing.start(
      device,
      () => device.zeroCalibrationResult,
      (result) => {
        if (!result.successful || !result.data)
          return zeroing.showFailure(result, () => this.requestCalibration(onOver), giveUp);
        this.zeroCalibrationCompleted(device, result.data);
        onOver();
      },
    );
    zeroing.limitTo(ZERO_CALIBRATION_LIMIT);
  }

  private zeroCalibrationCompleted(device: Device, { offset, autoZeroStatus, timestamp }: ZeroOffset): void {
    // The device is updated before the row is saved, so the screen shows the new offset at once
    // and keeps it even if saving fails.
    const created = fromDeviceTime(timestamp);
    device.updateLastCalibration(offset, created);
    const row = { deviceId: device.id, autoZeroStatus, offset, temperature: null, duration: null, created };
    void this.failures.watch(this.calibrations.save(row));
  }

  private setDevice(device: Device): void {
    this.device = device;
    this.loadLastCalibration(device).catch((failure: unknown) =>
      this.logger.log(`The last calibration of ${device.id} could not be read:`, failure),
    );
  }

  private async loadLastCalibration(device: Device): Promise<void> {
    const last = await this.calibrations.getLastCalibration(device.id);
    // A zeroing may finish while the stored row is being read. If the device was zeroed at 10:05
    // and the row is from 10:00, the row is ignored; with no date on the device, or an equal or
    // older one, the row is applied.
    if (last && !device.lastCalibrationDate?.isAfter(last.created))
      device.updateLastCalibration(last.offset, last.created);
  }
}
