/*
 * Decodes a trainer's data pages into power, cadence and speed, and sends it power or resistance
 * targets. Incoming pages pass through readingsOf, and a LatestReading for each value decides what
 * is shown. Outgoing targets share latestTarget, by which a waiting page can tell that it has been
 * overtaken or forgotten.
 */
import { TrainerMode } from '@app/core/enumerations';
import { makeObservable, observable } from 'mobx';
import type { TrainerModeCommand } from '../../../model/trainerModes';
import { basicResistancePage, targetPowerPage } from '../../fec/commandPages';
import type { Page } from '../../fec/fecMessage';
import {
  readBikeCadence,
  readBikePower,
  readCadence,
  readPower,
  readSpeed,
  SubPagesOfPage0x11ForFec as FecPage,
} from '../../fec/pageParsers';
import { DeviceType } from '../antPlusProfiles';
import { below, LatestReading, LIMITS, type PageContext, type PageHandler, type ReceivedPage } from './PageHandler';

/** Reads a trainer's speed, cadence and power, and sends it its targets. Observable. */
export class ANTFecPageHandler implements PageHandler {
  power: number | undefined = undefined;
  cadence: number | undefined = undefined;
  speed: number | undefined = undefined;

  /**
   * Kept apart because the values arrive on different pages: speed on 0x10, power and cadence on
   * 0x19 or 0x15.
   */
  private readonly latest = { power: new LatestReading(), cadence: new LatestReading(), speed: new LatestReading() };
  private latestTarget: Page | null = null;

  constructor(private readonly context: PageContext) {
    makeObservable(this, { power: observable, cadence: observable, speed: observable });
  }

  /**
   * Each page updates the three readings, with undefined for those it doesn't carry. A 0x10 page
   * passes a speed, but no power or cadence.
   */
  onANTMessageReceived(page: ReceivedPage): void {
    const { power, cadence, speed } = readingsOf(page);
    this.power = this.latest.power.update(page.time, power);
    this.cadence = this.latest.cadence.update(page.time, cadence);
    this.speed = this.latest.speed.update(page.time, speed);
  }

  /** Rejects when the trainer has missed the target. */
  async setTrainerMode(request: TrainerModeCommand): Promise<void> {
    const { connection, logger } = this.context;
    // Without a channel the request resolves unsent, and an earlier target stays the latest.
    if (connection.channelNumber === undefined) return;
    if (request.mode === TrainerMode.Erg) {
      logger.log('ANTFecPageHandler: setTrainerMode ERG', request.targetWatts);
      await this.sendTarget(targetPowerPage(request.targetWatts));
    } else if (request.mode === TrainerMode.Resistance) {
      // The scale is a fraction and the page counts in half percents: 0.333 * 200 = 66.6 rounds to
      // 67, which is 33.5 %.
      const halfPercent = Math.round(request.scale * 200);
      logger.log('ANTFecPageHandler: setTrainerMode Resistance', halfPercent);
      await this.sendTarget(basicResistancePage(halfPercent));
    } else {
      logger.log('ANTFecPageHandler: Standard Mode is not implemented.');
    }
  }

  /** A spindown ends when a target arrives. */
  forgetTarget(): void {
    this.latestTarget = null;
  }

  /** A newer target replaces one that still waits. */
  private async sendTarget(page: Page): Promise<void> {
    // Set before sending, so that the check of an earlier page that still waits turns true. Pages
    // are compared by reference, not by content.
    this.latestTarget = page;
    await this.context.connection.send(page, () => this.latestTarget !== page);
  }
}

function readingsOf({ deviceTypeId, pageNumber, bytes }: ReceivedPage): {
  readonly power?: number;
  readonly cadence?: number;
  readonly speed?: number;
} {
  // A trainer may also broadcast as a power meter, whose page 0x10 holds power, not speed. Without
  // this check it would be decoded as a trainer page.
  if (deviceTypeId !== DeviceType.FitnessEquipment_0x11) return {};
  if (pageNumber === FecPage.FecGeneralDataPage_0x10) return { speed: below(LIMITS.speed, readSpeed(bytes)) };
  if (pageNumber === FecPage.FecTrainerDataPage_0x19) return { power: readPower(bytes), cadence: readCadence(bytes) };
  if (pageNumber === FecPage.FecStationaryBikeDataPage_0x15)
    return { power: below(LIMITS.power, readBikePower(bytes)), cadence: readBikeCadence(bytes) };
  return {};
}
