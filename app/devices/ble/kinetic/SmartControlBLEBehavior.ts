/*
 * Turns the notifications of a Kinetic Smart Control into readings and calibration results, and
 * trainer mode commands into writes to its control point. A power packet goes through the
 * protocol's decoder into the readings of the base class and the two fields added here. A
 * configuration packet drives a small state machine that compares the reported spindown state with
 * the one before it. The base class starts a calibration, and its flag blocks mode commands
 * meanwhile.
 */
import { TrainerMode } from '@app/core/enumerations';
import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import { makeObservable, observable } from 'mobx';
import type { BLEBehaviorFactory, BLECharacteristic } from '../../model/sides';
import type { TrainerModeCommand } from '../../model/trainerModes';
import { offers } from '../BaseBLEBehavior';
import { Characteristics } from '../gatt/characteristics';
import { valueOf } from '../gatt/entries';
import { Services } from '../gatt/services';
import { KineticBehavior } from './KineticBehavior';
import {
  getSmartControlCalibrationStartData,
  processSmartControlConfig,
  processSmartControlPower,
  setERGMode,
  setResistanceMode,
  SmartControlSpindownState as State,
  type SmartControlConfigData,
  type SmartControlMode,
} from './smartControlProtocol';

const SPINDOWN_STATES: readonly (State | null)[] = [
  State.SpeedUp,
  State.SpeedUpDetected,
  State.StartCoasting,
  State.Coasting,
];

/** A trainer that can report only a spindown's success, never its failure. Observable. */
export class SmartControlBLEBehavior extends KineticBehavior {
  readonly supportedTrainerModes = [TrainerMode.Erg, TrainerMode.Resistance];
  readonly defaultErgPower = 60;
  targetResistance: number | null = null;
  controlMode: SmartControlMode | null = null;
  protected readonly controlPointEntry = Characteristics.KineticSmartControlControlPoint;
  protected readonly calibrationStartData = getSmartControlCalibrationStartData;
  private lastState: State | null = State.NotPerformed;

  constructor(logger: ITaggedLogger) {
    super(logger);
    makeObservable(this, { targetResistance: observable, controlMode: observable });
  }

  async setTrainerMode(command: TrainerModeCommand): Promise<void> {
    // A command that arrives during a spindown is dropped, not queued, so it has to be given again
    // afterwards.
    if (this.isCalibrating) return;
    this.logger.log(`Setting trainer mode. trainerMode: ${JSON.stringify(command)}`);
    if (command.mode === TrainerMode.Erg) await this.writeToControlPoint(setERGMode(command.targetWatts));
    if (command.mode === TrainerMode.Resistance) await this.writeToControlPoint(setResistanceMode(command.scale));
  }

  protected receive(characteristic: BLECharacteristic): void {
    const power = valueOf(characteristic, Characteristics.KineticSmartControlPowerCharacteristic);
    // The decoder does not use the System ID, but without one no reading is taken, just as
    // requestCalibration then refuses to start.
    if (power && this.systemId) {
      const data = processSmartControlPower(power);
      this.takeReadings(data);
      this.targetResistance = data.targetResistance;
      this.controlMode = data.mode;
    }
    const config = valueOf(characteristic, Characteristics.KineticSmartControlConfigCharacteristic);
    if (config) this.followCalibration(processSmartControlConfig(config));
  }

  private followCalibration({ calibrationState: state, spindownTime }: SmartControlConfigData): void {
    // Ready is set on entering SpeedUp from outside the listed states, so a step from
    // SpeedUpDetected back to SpeedUp does not count as a new start.
    if (state === State.SpeedUp && !SPINDOWN_STATES.includes(this.lastState)) this.isCalibrationReady = true;
    // The trainer goes on reporting its last spindown until the new one has begun.
    const isOfEarlierSpindown = this.isCalibrating && this.lastState === State.Complete;
    // In a second spindown the reports may run Complete, Complete, SpeedUp, Complete. The second
    // is skipped, because a calibration is on and the last state was Complete; the one after
    // SpeedUp finishes it.
    if (state === State.Complete && !isOfEarlierSpindown) this.finishCalibration(true, spindownTime ?? 0);
    this.lastState = state;
  }
}

export const SmartControlBLEBehaviorFactory: BLEBehaviorFactory = {
  needsMoreInfo: () => false,
  create: (device, loggers) =>
    offers(device, Services.KineticSmartControl)
      ? new SmartControlBLEBehavior(loggers.makeTaggedLogger('SmartControlBLEBehavior'))
      : null,
};
