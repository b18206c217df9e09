/*
 * Gathers the device and browser services of a ride in one object, so that code such as the
 * notification and the keep-awake functions reaches them through it and not by direct import.
 */
import { type AppState, browserAppState } from '@platform/app-state/browserAppState';
import { readPowerState } from '@platform/battery/readPowerState';
import { browserDeviceInfo } from '@platform/device-info/browserDeviceInfo';
import { is24HourTimeFormat } from '@platform/device/is24HourTimeFormat';
import idleTimer from '@platform/idle-timer/idleTimer';
import { startOngoingNotification } from '@platform/notification/ongoingNotification';
import { askBeforeClosing } from '@platform/page/page';
import { stayAwakeWhileHidden } from '@platform/page/stayAwakeWhileHidden';
import { BrowserTonePlayer, type TonePlayer } from '@platform/sound/tones';

/** The platform services that a ride needs. Tests bind a scripted one. */
export class RidePlatform {
  static readonly singleton = true;

  readonly manufacturer = browserDeviceInfo.manufacturer;
  readonly appState: AppState = browserAppState;
  readonly idleTimer = idleTimer;
  /**
   * Created here, so each instance of this class has a tone player of its own.
   */
  readonly tones: TonePlayer = new BrowserTonePlayer();
  /**
   * Held uncalled, like the functions below: the power state is read when someone asks, not when
   * this object is built.
   */
  readonly readPowerState = readPowerState;
  readonly is24HourTimeFormat = is24HourTimeFormat;
  readonly startOngoingNotification = startOngoingNotification;
  readonly askBeforeClosing = askBeforeClosing;
  readonly stayAwakeWhileHidden = stayAwakeWhileHidden;
}
