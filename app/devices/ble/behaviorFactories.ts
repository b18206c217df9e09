import type { BLEBehaviorFactory } from '../model/sides';
import { offers } from './BaseBLEBehavior';
import { EliteBLEBehaviorFactory } from './elite/EliteBLEBehavior';
import { FitnessMachineBLEBehaviorFactory } from './fitness-machine/FitnessMachineBLEBehavior';
import { Services } from './gatt/services';
import { SmartControlBLEBehaviorFactory } from './kinetic/SmartControlBLEBehavior';
import { ZeZidoTwoBLEBehaviorFactory } from './kinetic/ZeZidoTwoBLEBehavior';
import { PowerBeamProBLEBehaviorFactory } from './powerbeam/PowerBeamProBLEBehavior';
import { CyclingPowerBLEBehaviorFactory } from './sensors/CyclingPowerBLEBehavior';
import { HeartRateBLEBehaviorFactory } from './sensors/HeartRateBLEBehavior';
import { SpeedCadenceBLEBehaviorFactory } from './sensors/SpeedCadenceBLEBehavior';
import { WattbikeBLEBehaviorFactory } from './sensors/WattbikeBLEBehavior';
import { TacxBLEBehaviorFactory } from './tacx/TacxBLEBehavior';
import { EmotionBLEBehaviorFactory, OneUpUsaBLEBehaviorFactory } from './wahoo/compatibleTrainers';
import { WahooKickrBLEBehaviorFactory } from './wahoo/WahooKickrBLEBehavior';

/** Factories are asked in this order, and the first behaviour of a device supplies its readings. */
export const BEHAVIOR_FACTORIES: readonly BLEBehaviorFactory[] = [
  WahooKickrBLEBehaviorFactory,
  FitnessMachineBLEBehaviorFactory,
  TacxBLEBehaviorFactory,
  EliteBLEBehaviorFactory,
  PowerBeamProBLEBehaviorFactory,
  EmotionBLEBehaviorFactory,
  WattbikeBLEBehaviorFactory,
  OneUpUsaBLEBehaviorFactory,
  unlessKinetic(CyclingPowerBLEBehaviorFactory),
  unlessKinetic(HeartRateBLEBehaviorFactory),
  unlessKinetic(SpeedCadenceBLEBehaviorFactory),
  ZeZidoTwoBLEBehaviorFactory,
  SmartControlBLEBehaviorFactory,
];

/**
 * A browser shows all services of a device, not only the advertised ones. A Kinetic trainer that also has a standard
 * service would be taken for a plain sensor, and never be driven or calibrated.
 */
function unlessKinetic(factory: BLEBehaviorFactory): BLEBehaviorFactory {
  const kinetic = [Services.KineticZeZido, Services.KineticSmartControl];
  return {
    ...factory,
    create: (device, loggers) =>
      kinetic.some((each) => offers(device, each)) ? null : factory.create(device, loggers),
  };
}
