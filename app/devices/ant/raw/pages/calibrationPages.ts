// Calibration over ANT+ pages. A device without a channel is sent nothing.

import type { TimerHandle } from '@platform/timers/Timers';
import { CANCEL_CALIBRATION_PAGE, START_SPINDOWN_PAGE } from '../../fec/commandPages';
import { bigEndianWordAt, byteAt, type Page, wordAt } from '../../fec/fecMessage';
import {
  readCalibrationResponse,
  readCalibrationTargetSpeed,
  SPINDOWN_BIT,
  SubPagesOfPage0x11ForFec as FecPage,
  ZERO_OFFSET_BIT,
} from '../../fec/pageParsers';
import { DeviceType } from '../antPlusProfiles';
import type { PageContext, PageHandler, ReceivedPage } from './PageHandler';

/**
 * The request goes out under this page number and its answers come back under it; the second byte
 * tells them apart.
 */
const POWER_CALIBRATION_PAGE = 0x01;
/** Milliseconds. */
const ZERO_CALIBRATION_LIMIT = 10_000;

/** The second byte of a power meter's calibration page. */
enum CalibrationId {
  Ctf_0x10 = 0x10,
  TorqueMeterCapabilities_0x12 = 0x12,
  RawTorque_0x13 = 0x13,
  Fec_0x14 = 0x14,
  Request_0xAA = 0xaa,
  AutoZeroConfig_0xAB = 0xab,
  Success_0xAC = 0xac,
  Fail_0xAF = 0xaf,
  Kickr_0xF0 = 0xf0,
}

/** The third byte, when the second is `Ctf_0x10`. */
enum CtfDefinedId {
  Offset_0x01 = 0x01,
  Slope_0x02 = 0x02,
  Serial_0x03 = 0x03,
  Ack_0xAC = 0xac,
}

export class ANTPowerMeterCalibration implements PageHandler {
  private limit: TimerHandle | null = null;

  constructor(private readonly context: PageContext) {}

  /**
   * The outcome reaches the listener through an answering page or through the time limit. Without
   * a channel nothing is sent and no outcome follows.
   */
  async requestZeroCalibration(): Promise<void> {
    const { connection, timers, logger } = this.context;
    // An earlier request's limit would otherwise run out during this one and report it as failed.
    this.limit?.dispose();
    if (connection.channelNumber === undefined) return;
    // The limit starts before the send, so it also covers the time the request takes to go out,
    // and it still reports a failure if the send rejects.
    this.limit = timers.setTimeout('ANT zero calibration', ZERO_CALIBRATION_LIMIT, () =>
      this.end()?.onZeroCalibrationFailure(),
    );
    logger.log('ANTPowerMeterCalibration: Requesting zero calibration');
    await connection.send([POWER_CALIBRATION_PAGE, CalibrationId.Request_0xAA, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff]);
  }

  onANTMessageReceived({ deviceTypeId, pageNumber, bytes }: ReceivedPage): void {
    if (deviceTypeId !== DeviceType.BicyclePower_0x0B || pageNumber !== POWER_CALIBRATION_PAGE) return;
    const [, id, definedId] = bytes;
    if (id === CalibrationId.Fail_0xAF) this.end()?.onZeroCalibrationFailure();
    // The result fills the last two bytes, but the two kinds of answer differ in byte order: 500
    // is 0x01F4, which comes as F4 01 here and as 01 F4 under `Ctf_0x10`.
    if (id === CalibrationId.Success_0xAC) this.end()?.onZeroCalibrationSuccess(wordAt(bytes, 6));
    if (id === CalibrationId.Ctf_0x10 && definedId === CtfDefinedId.Offset_0x01) {
      this.end()?.onZeroCalibrationCTFZeroOffset(bigEndianWordAt(bytes, 6));
    }
  }

  /** Ends the time limit, and returns the listener that is to be told the outcome. */
  private end() {
    // The listener is looked up only now, so the one present at the time of the outcome is told,
    // not the one at the time of the request.
    this.limit?.dispose();
    return this.context.listener();
  }
}

export class ANTFecCalibration implements PageHandler {
  /**
   * Raised by the start command, and lowered by the cancel command or a response page. While it is
   * down, pending status pages are ignored.
   */
  private calibrationRequested = false;

  constructor(private readonly context: PageContext) {}

  requestSpindownCalibration(): Promise<void> {
    return this.command('ANTFecCalibration: Requesting spindown calibration', START_SPINDOWN_PAGE);
  }

  cancelSpindownCalibration(): Promise<void> {
    return this.command('ANTFecCalibration: Canceling spindown calibration', CANCEL_CALIBRATION_PAGE);
  }

  onANTMessageReceived({ deviceTypeId, pageNumber, bytes }: ReceivedPage): void {
    if (deviceTypeId !== DeviceType.FitnessEquipment_0x11) return;
    if (pageNumber === FecPage.FecCalibrationStatusPage_0x02) this.onProgress(bytes);
    if (pageNumber === FecPage.FecCalibrationRequestResponsePage_0x01) {
      this.calibrationRequested = false;
      this.context.listener()?.onSpindownCalibrationResponse(readCalibrationResponse(bytes));
    }
  }

  private onProgress(bytes: Page): void {
    const listener = this.context.listener();
    // Either bit alone counts as pending. A status with neither bit goes on to the listener even
    // when nothing was requested here.
    const isPending = (byteAt(bytes, 1) & (SPINDOWN_BIT | ZERO_OFFSET_BIT)) !== 0;
    // Another program may be calibrating the trainer.
    if (isPending && !this.calibrationRequested) return;
    if (isPending) listener?.onSpindownCalibrationInProgress(readCalibrationTargetSpeed(bytes));
    listener?.onSpindownCalibrationRequestFinished(isPending);
  }

  private async command(logLine: string, page: Page): Promise<void> {
    const { connection, logger } = this.context;
    if (connection.channelNumber === undefined) return;
    logger.log(logLine);
    // The comparison is by identity, so an equal copy of the start page would not raise the flag.
    // It is set before the send, so a status page that arrives while the send is awaited already
    // counts.
    this.calibrationRequested = page === START_SPINDOWN_PAGE;
    await connection.send(page);
  }
}
