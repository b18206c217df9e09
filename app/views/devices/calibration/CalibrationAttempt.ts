import { BasicModal, type BasicModalProps } from '@app/components/modal/BasicModal';
import type { ModalService } from '@app/components/modal/ModalService';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import type { CalibrationOutcome, Spindown, ZeroOffset } from '@app/devices/model/calibration';
import type { Device } from '@app/devices/model/Device';
import { action, makeObservable, reaction, when } from 'mobx';

/** A device that shows no sign of calibrating for this many milliseconds after the request has ignored it. */
export const START_LIMIT = 10_000;
/** A device may stop calibrating a moment before it tells the result. */
export const RESULT_GRACE = 2000;

/** Only for the device's `calibration`: the rider reads a shorter text. */
const FAILED = 'The calibration failed unexpectedly.';

export interface AttemptResult<Data extends ZeroOffset | Spindown> extends CalibrationOutcome<Data> {
  readonly hasTimedOut?: boolean;
}

/**
 * Asks a device to calibrate, and ends in one result whatever the device does. A refusal, a lost connection and silence
 * are failures. After a cancel there is no result. The device's `calibration` tells how it goes.
 */
export class CalibrationAttempt {
  private running: { readonly stop: () => void; readonly timeOut: () => void } | null = null;
  private limit: ReturnType<typeof setTimeout> | undefined;
  private modalProps: BasicModalProps | null = null;

  constructor(
    private readonly modal: ModalService,
    private readonly logger: ITaggedLogger,
  ) {
    makeObservable<this, 'stop'>(this, { start: action, stop: action });
  }

  get isUnderWay(): boolean {
    return this.running !== null;
  }

  /** Resolves when the request has been handed over. Never rejects. */
  async start<Data extends ZeroOffset | Spindown>(
    device: Device,
    readResult: () => CalibrationOutcome<Data> | null,
    onEnd: (result: AttemptResult<Data>) => void,
  ): Promise<void> {
    this.stop();
    const { calibration } = device;
    calibration?.isCalibratingChanged(true);
    calibration?.calibrationFailedChanged(false);
    const end = (result: AttemptResult<Data>) => {
      if (this.running !== running) return;
      this.stop();
      if (!result.successful) calibration?.calibrationFailedChanged(true, FAILED);
      onEnd(result);
    };
    // A trainer that still believes it is calibrating would not take its targets again.
    const giveUp = (hasTimedOut = false) => {
      if (this.running !== running) return;
      void this.cancel(device);
      calibration?.calibrationFailedChanged(true, FAILED);
      onEnd({ successful: false, hasTimedOut });
    };

    const earlierResult = readResult();
    let idleTimer = setTimeout(giveUp, START_LIMIT);
    let hasBegun = false;
    const watchers = [
      // The result is compared by hand, because this runs inside an action and a device may answer before that ends.
      reaction(readResult, (result) => result && result !== earlierResult && end(result), { fireImmediately: true }),
      reaction(
        () => device.isCalibrating || device.isCalibrationReady,
        (isBusy) => {
          hasBegun ||= isBusy;
          if (hasBegun) clearTimeout(idleTimer);
          if (hasBegun && !isBusy) idleTimer = setTimeout(giveUp, RESULT_GRACE);
        },
        { fireImmediately: true },
      ),
      when(() => !device.isConnected, giveUp),
    ];
    const running = {
      timeOut: () => giveUp(true),
      stop: () => {
        calibration?.isCalibratingChanged(false);
        clearTimeout(idleTimer);
        for (const stopWatching of watchers) stopWatching();
      },
    };
    this.running = running;

    try {
      await device.requestCalibration();
    } catch (failure) {
      this.logger.log(`Device ${device.id} refused to calibrate:`, failure);
      giveUp();
    }
  }

  /** Fails the attempt after this many milliseconds from now. Null lifts the limit. */
  limitTo(milliseconds: number | null): void {
    clearTimeout(this.limit);
    if (this.running && milliseconds !== null) this.limit = setTimeout(this.running.timeOut, milliseconds);
  }

  /** Stops watching for a result first, because some trainers answer a cancel with a failed one. Never rejects. */
  async cancel(device: Device): Promise<void> {
    this.stop();
    await device
      .cancelCalibration()
      .catch((failure: unknown) => this.logger.log(`Device ${device.id} did not take the cancel:`, failure));
  }

  showFailure({ hasTimedOut }: { readonly hasTimedOut?: boolean }, tryAgain: () => void, giveUp?: () => void): void {
    const reason = hasTimedOut ? tStr('Calibration attempt timed-out.') : tStr('Calibration Failed.');
    const dismiss = giveUp ?? this.modal.close;
    const props = {
      title: tStr('Calibration Failed'),
      message: `${reason} ${tStr('Would you like to try again?')}`,
      primaryLabel: tStr('Try Again'),
      onPrimary: () => {
        this.modal.close();
        tryAgain();
      },
      secondaryLabel: tStr('Cancel'),
      onSecondary: dismiss,
    };
    this.showModal(props, dismiss);
  }

  showModal(props: BasicModalProps, dismiss: () => void): void {
    this.modalProps = props;
    this.modal.open({ component: BasicModal, props, config: { onBack: dismiss, onPressOutside: dismiss } });
  }

  /** A question that the ride has asked meanwhile stays open. */
  closeModal(): void {
    if (this.modal.isOpen && this.modal.props === this.modalProps) this.modal.close();
  }

  private stop(): void {
    clearTimeout(this.limit);
    this.running?.stop();
    this.running = null;
  }
}
