import { TrainerMode } from '@app/core/enumerations';
import { makeObservable, observable } from 'mobx';
import { SILENCE_LIMIT } from '../../../model/CompositeDevice';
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
import { below, LIMITS, type PageContext, type PageHandler, type ReceivedPage } from './PageHandler';

/** Reads a trainer's speed, cadence and power, and sends it its targets. Observable. */
export class ANTFecPageHandler implements PageHandler {
  power: number | undefined = undefined;
  cadence: number | undefined = undefined;
  speed: number | undefined = undefined;

  private lastPageTime = 0;
  private latestTarget: Page | null = null;

  constructor(private readonly context: PageContext) {
    makeObservable(this, { power: observable, cadence: observable, speed: observable });
  }

  onANTMessageReceived({ deviceTypeId, pageNumber, bytes, time }: ReceivedPage): void {
    // The readings come on different pages. The first page after a silence must not bring the others' old values back.
    if (time - this.lastPageTime >= SILENCE_LIMIT) this.power = this.cadence = this.speed = undefined;
    if (deviceTypeId !== DeviceType.FitnessEquipment_0x11) return;
    this.lastPageTime = time;
    if (pageNumber === FecPage.FecGeneralDataPage_0x10) {
      this.speed = below(LIMITS.speed, readSpeed(bytes)) ?? this.speed;
    } else if (pageNumber === FecPage.FecTrainerDataPage_0x19) {
      this.power = readPower(bytes) ?? this.power;
      this.cadence = readCadence(bytes) ?? this.cadence;
    } else if (pageNumber === FecPage.FecStationaryBikeDataPage_0x15) {
      this.power = below(LIMITS.power, readBikePower(bytes)) ?? this.power;
      this.cadence = readBikeCadence(bytes) ?? this.cadence;
    }
  }

  setTrainerMode(request: TrainerModeCommand): void {
    const { connection, logger } = this.context;
    if (connection.channelNumber === undefined) return;
    if (request.mode === TrainerMode.Erg) {
      logger.log('ANTFecPageHandler: setTrainerMode ERG', request.targetWatts);
      this.sendTarget(targetPowerPage(request.targetWatts));
    } else if (request.mode === TrainerMode.Resistance) {
      const halfPercent = Math.round(request.scale * 200);
      logger.log('ANTFecPageHandler: setTrainerMode Resistance', halfPercent);
      this.sendTarget(basicResistancePage(halfPercent));
    } else {
      logger.log('ANTFecPageHandler: Standard Mode is not implemented.');
    }
  }

  /** A newer target replaces one that still waits. A failure needs no handling, because targets are repeated. */
  private sendTarget(page: Page): void {
    this.latestTarget = page;
    this.context.connection.send(page, () => this.latestTarget !== page).catch(() => {});
  }
}
