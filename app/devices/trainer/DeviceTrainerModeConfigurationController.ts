import { StandardLevel, TrainerMode } from '@app/core/enumerations';
import { roundDecimal } from '@app/core/tools/numbers';
import { makeAutoObservable, reaction } from 'mobx';
import type { Device } from '../model/Device';
import type { SavedTrainerMode } from '../settings/deviceSettings';

const DEFAULT_SCALE = 0.33;
/** A slider that is dragged gives many values. The trainer gets the newest after this many milliseconds. */
const SLIDER_DELAY = 125;

/** How the rider wants one trainer to run: as a rule, and in test mode, where the rider sets the pace. Observable. */
export class DeviceTrainerModeConfigurationController {
  readonly minStandardLevel = 0;
  /** The first level that is too high. */
  readonly maxStandardLevel = 10;
  readonly minResistanceLevel = 0;
  readonly maxResistanceLevel = 1;

  userSelectedTrainerMode = TrainerMode.Erg;
  userSelectedTrainerTestMode: TrainerMode | null = null;
  userSelectedResistanceScale: number | null = null;
  userSelectedsStandardLevel: StandardLevel | null = null;
  throttledUserSelectedResistanceScale: number | null = null;
  throttledUserSelectedsStandardLevel: StandardLevel | null = null;

  constructor(
    public device: Device,
    private readonly isWorkoutInTestMode: () => boolean,
  ) {
    makeAutoObservable(this, {}, { deep: false });
    reaction(
      () => this.throttledUserSelectedResistanceScale,
      (scale) => scale !== null && (this.userSelectedResistanceScale = scale),
      { delay: SLIDER_DELAY },
    );
    reaction(
      () => this.throttledUserSelectedsStandardLevel,
      (level) => level !== null && (this.userSelectedsStandardLevel = level),
      { delay: SLIDER_DELAY },
    );
  }

  get inTestMode(): boolean {
    return this.isWorkoutInTestMode();
  }

  /** Where the rider sets the pace, ERG would hold them back. A trainer that has nothing else imitates a road instead. */
  get allowedTrainerModes(): readonly TrainerMode[] {
    const { supportedTrainerModes: modes } = this.device;
    if (!this.inTestMode) return modes;
    const others = modes.filter((mode) => mode !== TrainerMode.Erg);
    return others.length > 0 ? others : [TrainerMode.Standard];
  }

  /** Some bikes have resistance levels alone, and would get nothing in an ERG workout. */
  get trainerMode(): TrainerMode {
    const { allowedTrainerModes: modes, userSelectedTrainerMode: chosen } = this;
    const wanted = this.inTestMode ? [this.userSelectedTrainerTestMode, this.device.defaultTestMode.Mode] : [chosen];
    return wanted.find((mode) => mode !== null && modes.includes(mode)) ?? modes[0] ?? chosen;
  }

  get resistanceScale(): number {
    const { Mode, Scale } = this.device.defaultTestMode;
    return this.userSelectedResistanceScale ?? (Mode === TrainerMode.Resistance && Scale ? Scale : DEFAULT_SCALE);
  }

  get standardLevel(): StandardLevel {
    const { Mode, Level } = this.device.defaultTestMode;
    return this.userSelectedsStandardLevel ?? (Mode === TrainerMode.Standard ? Level : null) ?? StandardLevel.Three;
  }

  get throttledResistanceScale(): number {
    return this.throttledUserSelectedResistanceScale ?? this.resistanceScale;
  }

  get throttledStandardLevel(): StandardLevel {
    return this.throttledUserSelectedsStandardLevel ?? this.standardLevel;
  }

  /** What is chosen in test mode, where ERG is not on offer, holds for that alone. */
  useMode(mode: TrainerMode): void {
    if (!this.inTestMode) this.userSelectedTrainerMode = mode;
    this.userSelectedTrainerTestMode = mode;
  }

  useResistance(scale: number): void {
    this.useMode(TrainerMode.Resistance);
    if (this.isScale(scale)) this.userSelectedResistanceScale = roundDecimal(scale, 2);
  }

  useResistanceThrottled(scale: number): void {
    if (!this.isScale(scale)) return;
    this.useMode(TrainerMode.Resistance);
    this.throttledUserSelectedResistanceScale = roundDecimal(scale, 2);
  }

  useStandard(level: number): void {
    this.useMode(TrainerMode.Standard);
    if (this.isLevel(level)) this.userSelectedsStandardLevel = level;
  }

  useStandardThrottled(level: number): void {
    if (!this.isLevel(level)) return;
    this.useMode(TrainerMode.Standard);
    this.throttledUserSelectedsStandardLevel = level;
  }

  /** Without a saved row the configuration returns to its defaults. */
  applySavedDatabaseSettings(saved: SavedTrainerMode | null): void {
    this.userSelectedTrainerMode = saved?.trainerMode ?? TrainerMode.Erg;
    this.userSelectedTrainerTestMode = saved?.trainerMode ?? null;
    this.userSelectedResistanceScale = saved?.resistanceScale ?? null;
    this.userSelectedsStandardLevel = saved?.standardLevel ?? null;
    this.throttledUserSelectedResistanceScale = null;
    this.throttledUserSelectedsStandardLevel = null;
  }

  /** A trainer that was forgotten and found again is a new object under its old id. */
  useDevice(device: Device): void {
    this.device = device;
  }

  private isScale(scale: number): boolean {
    return scale >= this.minResistanceLevel && scale <= this.maxResistanceLevel;
  }

  private isLevel(level: number): boolean {
    return level >= this.minStandardLevel && level < this.maxStandardLevel;
  }
}
