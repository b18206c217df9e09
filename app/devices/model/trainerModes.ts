import { type StandardLevel, TrainerMode } from '@app/core/enumerations';

/** What a trainer is told to do. */
export type TrainerModeCommand =
  | { readonly mode: TrainerMode.Erg; readonly targetWatts: number }
  /** The scale is a fraction of the trainer's range of resistance. */
  | { readonly mode: TrainerMode.Resistance; readonly scale: number }
  | { readonly mode: TrainerMode.Standard; readonly level: StandardLevel };

/** The mode that suits a trainer when the rider sets the pace, as in a fitness test or a free ride. */
export interface TestMode {
  readonly Mode: TrainerMode;
  readonly Power?: number;
  readonly Scale?: number;
  readonly Level?: StandardLevel;
}

export class ErgMode implements TestMode {
  readonly Mode = TrainerMode.Erg;
  constructor(readonly Power: number) {}
}

export class ResistanceMode implements TestMode {
  readonly Mode = TrainerMode.Resistance;
  constructor(readonly Scale: number) {}
}

export class StandardMode implements TestMode {
  readonly Mode = TrainerMode.Standard;
  constructor(readonly Level: StandardLevel) {}
}
