/*
 * Turns trainer commands into FE-C pages on a queue, and received messages into observable
 * readings and calibration outcomes. The base class checks a mode command and hands it to the
 * protected hooks here, which build a page and pass it to the queue, where it gets its message
 * frame. Incoming pages run through `pageParsers` into `data`, and the two calibration pages and
 * the trainer data page have a further effect. The weight goes out when `init` of the base class
 * runs or when the trainer asks for it.
 */
import { TrainerMode } from '@app/core/enumerations';
import { action, makeObservable, observable, observableRef } from 'mobx';
import type { CalibrationOutcome, Spindown } from '../../model/calibration';
import type { UserConfiguration } from '../../model/sides';
import { basicResistancePage, BOTH_CALIBRATIONS_PAGE, targetPowerPage, userConfigurationPage } from './commandPages';
import { byteAt, DATATYPE_ACKNOWLEDGED, type Page, pageBytes } from './fecMessage';
import { type FecModeCommand, FEDeviceControllerBehavior } from './FEDeviceControllerBehavior';
import {
  KPH_PER_METRE_PER_SECOND,
  PAGE_0x19_USER_CONFIGURATION,
  pageParsers,
  type PageValue,
  readCalibrationResponse,
  readCalibrationTargetSpeed,
  SubPagesOfPage0x11ForFec as FecPage,
} from './pageParsers';
import type { TacxBLEANTPlusCommandQueue } from './TacxBLEANTPlusCommandQueue';

/** Speaks FE-C in whole messages, for a trainer that tunnels them through Bluetooth. Observable. */
export class ANTPlusMessageFEDeviceControllerBehavior extends FEDeviceControllerBehavior {
  /** The last value of each key of `pageParsers`. */
  readonly data = observable.map<string, PageValue>();
  result: CalibrationOutcome<Spindown> | null = null;
  /** Kilometres per hour. */
  spindownCalibrationReadySpeed: number | null = null;

  constructor(
    readonly commandQueue: TacxBLEANTPlusCommandQueue,
    userConfigurationStore: UserConfiguration,
    isTacx: boolean,
  ) {
    // `commandQueue` is assigned only after `super` returns, so the base constructor must not send
    // anything. The first weight page waits for `init`.
    super(userConfigurationStore, isTacx);
    makeObservable(this, {
      result: observableRef,
      spindownCalibrationReadySpeed: observable,
      cancelCalibration: action,
      onANTPlusMessageReceived: action,
    });
  }

  /** The last number that was read under a key of `pageParsers`. */
  reading(key: string): number | null {
    // A missing key, a text value and a field marked as having no value all give null, while a
    // reading of 0 stays 0.
    const value = this.data.get(key);
    return typeof value === 'number' ? value : null;
  }

  requestSetErgMode(watts: number): void {
    this.enqueue(targetPowerPage(watts));
  }

  requestSetResistanceMode(scale: number): void {
    // The scale from 0 to 1 becomes 0 to 200 half percent: 0.333 gives 66.6, which the page
    // builder cuts to 66.
    this.enqueue(basicResistancePage(scale * 200));
  }

  requestCalibration(): void {
    this.enqueue(BOTH_CALIBRATIONS_PAGE);
  }

  cancelCalibration(): void {
    this.result = { successful: false };
  }

  /** The caller has checked the message with `validate`. */
  onANTPlusMessageReceived(message: Uint8Array): void {
    const page = pageBytes(message);
    const pageNumber = byteAt(page, 0);
    // A page number without parsers stores nothing. A field without a value is stored as undefined
    // and so replaces its older reading. This loop has to come before the branches below, because
    // the user configuration flag is read back from `data` and must stem from this same page.
    for (const [key, extract] of Object.entries(pageParsers[pageNumber] ?? {})) this.data.set(key, extract(page));

    if (pageNumber === FecPage.FecCalibrationRequestResponsePage_0x01) {
      this.result = toOutcome(page);
    } else if (pageNumber === FecPage.FecCalibrationStatusPage_0x02) {
      const speed = readCalibrationTargetSpeed(page);
      // A page that names no target speed leaves the last known one in place.
      if (speed !== undefined) this.spindownCalibrationReadySpeed = speed * KPH_PER_METRE_PER_SECOND;
    } else if (pageNumber === FecPage.FecTrainerDataPage_0x19 && this.reading(PAGE_0x19_USER_CONFIGURATION)) {
      this.sendUserConfigPage();
    }
  }

  protected internalRequestSetTrainerMode(request: FecModeCommand): void {
    if (request.mode === TrainerMode.Erg) this.requestSetErgMode(request.targetWatts);
    else this.requestSetResistanceMode(request.scale);
  }

  protected internalRequestSetUserConfiguration(weight: number): void {
    this.enqueue(userConfigurationPage(weight));
  }

  private enqueue(content: Page): void {
    this.commandQueue.enqueue({ datatype: DATATYPE_ACKNOWLEDGED, content });
  }
}

function toOutcome(page: Page): CalibrationOutcome<Spindown> {
  const response = readCalibrationResponse(page);
  // Without a success bit the measured fields are dropped, so a failed outcome carries no data.
  if (!response.spinDownCalibrationSuccess) return { successful: false };
  const { temperature, zeroOffset: offset, spinDownTime: time } = response;
  return { successful: true, data: { temperature, offset, time, timestamp: Date.now() } };
}
