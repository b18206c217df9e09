import type { BLEBehaviorFactory } from '../model/sides';
import { FitnessMachineBLEBehaviorFactory } from './fitness-machine/FitnessMachineBLEBehavior';
import { CyclingPowerBLEBehaviorFactory } from './sensors/CyclingPowerBLEBehavior';
import { HeartRateBLEBehaviorFactory } from './sensors/HeartRateBLEBehavior';
import { SpeedCadenceBLEBehaviorFactory } from './sensors/SpeedCadenceBLEBehavior';
import { WattbikeBLEBehaviorFactory } from './sensors/WattbikeBLEBehavior';

/** Factories are asked in this order, and the first behaviour of a device supplies its readings. */
export const BEHAVIOR_FACTORIES: readonly BLEBehaviorFactory[] = [
  FitnessMachineBLEBehaviorFactory,
  WattbikeBLEBehaviorFactory,
  CyclingPowerBLEBehaviorFactory,
  HeartRateBLEBehaviorFactory,
  SpeedCadenceBLEBehaviorFactory,
];
